#pragma once
// Published when the player has got copies of weapons, armour, skills or pets, also of things that he already owns.
enum class CopiesMessage { Earned };
