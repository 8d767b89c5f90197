#pragma once
void RegisterDungeonPlans();  // tells FightPlan how the fights of the dungeons and of the angry giant are made up
