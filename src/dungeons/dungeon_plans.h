#pragma once
void MakeDungeonPlans();
