#pragma once
// Told when copies of weapons, armour, skills or pets have come, also of what the player has had before: for pages that count them.
enum class CopiesMessage { Earned };
