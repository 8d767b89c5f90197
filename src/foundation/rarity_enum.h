#pragma once
#include "engine/describe.h"

ENUM(RarityEnum, none = -1, common, uncommon, rare, epic, legendary, mythic, exotic)
