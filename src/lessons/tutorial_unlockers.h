#pragma once
#include "uikit/tutorial_service.h"

// Makes the object that watches a condition of this type for a lesson. Null for an unknown type.
std::unique_ptr<TutorialUnlocker> MakeTutorialUnlocker(TutorialUnlockType type);
