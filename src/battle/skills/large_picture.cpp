#include "battle/skills/large_picture.h"

#include <algorithm>

#include "engine/game.h"

namespace {
// All LargePicture components that are switched on; they take turns at being visible.
struct LargePictures {
    std::vector<LargePicture*> waiting;  // the first one is visible, the others wait for their turn
};
}  // namespace

void LargePicture::Enabled() {
    auto& waiting = GetGame().Of<LargePictures>().waiting;
    if (!waiting.empty()) waiting.front()->Show(false);
    waiting.insert(waiting.begin(), this);
    _fadeTween.Stop();
    Owner().alpha = 1;
    _left = turn;
}

void LargePicture::Disabled() {
    auto& waiting = GetGame().Of<LargePictures>().waiting;
    const bool wasSeen = !waiting.empty() && waiting.front() == this;
    std::erase(waiting, this);
    if (wasSeen && !waiting.empty()) waiting.front()->Show(true);
}

void LargePicture::Frame(float seconds) {
    auto& waiting = GetGame().Of<LargePictures>().waiting;
    if (waiting.front() != this || (_left -= seconds) > 0 || waiting.size() < 2) return;
    Show(false);
    std::ranges::rotate(waiting, waiting.begin() + 1);
    waiting.front()->Show(true);
}

void LargePicture::Show(bool on) {
    _left = turn;
    _fadeTween = engine::FadeTo(Owner(), on ? 1.0f : 0.0f, engine::Scaled{fade});
}
