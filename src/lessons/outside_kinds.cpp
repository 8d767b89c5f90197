#include "lessons/lesson_kinds.h"

void AddOutsideKinds(LessonKinds&) {}
