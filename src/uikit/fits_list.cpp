#include "uikit/fits_list.h"

#include <algorithm>

#include "engine/game.h"

void FitsList::Created() {
    _full = Owner().Size();
    _edges = _full - list->Owner().Size();
}

void FitsList::LateFrame(float) {
    const auto children = list->_content->Children();
    const std::pair now{static_cast<size_t>(std::ranges::count_if(children, [](const auto* o) { return o->ActiveSelf(); })),
        GetGame().GetOptions().screen.y};
    if (now == _seen) return;
    _seen = now;
    Fit(now.first);
}

void FitsList::Fit(size_t count) {
    auto* grid = list->_content->Get<engine::Grid>();
    if (!grid) return;
    const float scale = count > 0 && count <= larger.size() ? larger[count - 1] : 1;
    if (leastWidth > 0) {
        const float row = static_cast<float>(count) * (grid->cell.x + grid->gap.x) * scale;
        Owner().SetSize({std::clamp(row + _edges.x, leastWidth, _full.x), Owner().Size().y});
    }
    const float width = list->Owner().Size().x;
    list->_content->SetScale(scale);
    list->_content->SetSize({width / scale, list->_content->Size().y});
    grid->Arrange();
    const float wanted = std::max(list->_content->Size().y * scale, least) + _edges.y;
    Owner().SetSize({Owner().Size().x, std::min(wanted, most > 0 ? most : GetGame().GetOptions().screen.y - around)});
    list->SetNormalized({0, 1});
}
