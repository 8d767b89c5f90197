#pragma once
void RegisterDungeonPlans();  // registers the plans of the fights in the dungeons and against the angry giant
