// Turns the text of a patch into a finished clip.
#pragma once
#include "patch.h"
#include "sound.h"

// Makes a short sound. Each line of the patch is a voice that begins at its own time.
Clip MakeEffect(const PatchReader& reader);

// A piece of music, when the patch begins with the word "music": instruments, sections of written bars,
// and the order in which they are played. It runs in a circle: what still rings at the end rings into the start.
Clip MakeMusic(const PatchReader& reader);
bool IsMusic(const PatchReader& reader);

Clip MakeClip(const PatchReader& reader);
