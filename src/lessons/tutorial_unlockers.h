#pragma once
#include "uikit/tutorial_service.h"

std::unique_ptr<TutorialUnlocker> MakeTutorialUnlocker(TutorialUnlockType type);
