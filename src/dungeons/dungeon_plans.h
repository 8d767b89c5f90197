#pragma once
void RegisterDungeonPlans();
