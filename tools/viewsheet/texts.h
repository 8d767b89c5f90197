#pragma once
#include "engine/object.h"

// Prints which texts of a view are cut, run over the edge of their box, lie on another text or are too small to read.
void PrintTextsWithLayoutFaults(engine::Object& view, const std::string& heading);
