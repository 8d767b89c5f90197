#include "uikit/fits_list.h"

#include <algorithm>

#include "engine/game.h"

void FitsList::Created() {
    _templateSize = Owner().Size();
    _edges = _templateSize - list->Owner().Size();
}

static size_t CountShownChildren(const engine::Object& in) {
    const auto children = in.Children();
    return static_cast<size_t>(std::ranges::count_if(children, [](const auto* o) { return o->ActiveSelf(); }));
}

FitsList::Sizes FitsList::Measure() const {
    return {CountShownChildren(*list->_content), list->_content->Size().y, GetGame().GetOptions().screen.y};
}

void FitsList::LateFrame(float seconds) {
    _age += seconds;
    if (Measure() == _lastSizes) return;
    Fit(Measure());
    _lastSizes = Measure();
}

void FitsList::Fit(const Sizes& now) {
    auto* layout = list->_content->Get<engine::Layout>();
    if (!layout) return;
    const bool isNew = now.screen != _lastSizes.screen || _age < 0.3f;
    const float scale = now.count > 0 && now.count <= larger.size() ? larger[now.count - 1] : 1;
    if (const auto* grid = dynamic_cast<engine::Grid*>(layout); grid && leastWidth > 0) {
        const float row = static_cast<float>(now.count) * (grid->cell.x + grid->gap.x) * scale;
        Owner().SetSize({std::clamp(row + _edges.x, leastWidth, _templateSize.x), Owner().Size().y});
    }
    const float width = list->Owner().Size().x;
    list->_content->SetScale(scale);
    list->_content->SetSize({width / scale, list->_content->Size().y});
    layout->Arrange();
    float wanted = std::max(list->_content->Size().y * scale, least) + _edges.y;
    wanted = std::min(wanted, most > 0 ? most : now.screen - around);
    Owner().SetSize({Owner().Size().x, isNew ? wanted : std::max(wanted, Owner().Size().y)});
    if (isNew) list->SetNormalized({0, 1});
}

void ShinesAlone::LateFrame(float) {
    if (_usualScale == 0) _usualScale = line->Scale().x;
    const bool isOnly = CountShownChildren(*line) == 1;
    line->SetScale(isOnly ? _usualScale * larger : _usualScale);
    if (alone) alone->SetActive(isOnly);
    if (together) together->SetActive(!isOnly);
}
