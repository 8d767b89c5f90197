#include "uikit/stage_window.h"

#include "engine/camera.h"
#include "engine/game.h"
#include "engine/painter.h"

namespace {
// All StageWindows of a game that are enabled. StageWindow::Of returns the one that was enabled last.
struct EnabledStageWindows {
    std::vector<Ref<StageWindow>> windows;
};
}  // namespace

static float ScreenHeight(const engine::Component& on) { return on.GetGame().GetOptions().screen.y; }

StageWindow* StageWindow::Of(engine::Game& game) {
    const auto& windows = game.Of<EnabledStageWindows>().windows;
    return windows.empty() ? nullptr : windows.back().Get();
}

void StageWindow::Enabled() {
    GetGame().Of<EnabledStageWindows>().windows.emplace_back(this);
    _current = _to = WantedView();
    _moveProgress = 1;
    LateFrame(0);
}

void StageWindow::Disabled() {
    std::erase_if(GetGame().Of<EnabledStageWindows>().windows, [this](const Ref<StageWindow>& s) { return !s || s.Get() == this; });
    GetGame().Of<engine::WorldInBackground>().isOn = false;
}

float StageWindow::HeightShare() const { return std::clamp((ScreenHeight(*this) - shortHeight) / (fullHeight - shortHeight), 0.0f, 1.0f); }
bool StageWindow::HasOpenPage() const { return pages && pages->ActiveSheet(); }
const PageRoom* StageWindow::Page() const { return HasOpenPage() ? pages->ActiveSheet()->Get<PageRoom>() : nullptr; }
bool StageWindow::ShowsSkillSockets() const { return !Page() || !Page()->sockets; }

float StageWindow::HeightWithPage() const {
    const float height = ScreenHeight(*this), least = std::max(height * backHeightShare, backMinHeight);
    if (!Page() || Page()->most <= 0) return least;
    const float rest = height - pages->Owner().WorldRect().y - Page()->most;
    return std::clamp(rest + (ShowsSkillSockets() ? 0 : skills), least, std::max(least, height / 2));
}

float StageWindow::LowerEdge() const {
    if (!HasOpenPage()) return 0.5f;
    return 1 - (HeightWithPage() - (ShowsSkillSockets() ? 0 : skills)) / ScreenHeight(*this);
}

engine::Rect StageWindow::FreeArea() const {
    const engine::Vec2 screen = GetGame().GetOptions().screen;
    const float side = HasOpenPage() ? curtain : sides, above = HasOpenPage() ? backSigns : engine::Lerp(shortSigns, signs, HeightShare());
    return engine::Rect::FromCorners({side, LowerEdge() * screen.y}, screen - engine::Vec2{side, above});
}

StageWindow::View StageWindow::WantedView() const {
    const engine::Vec2 screen = GetGame().GetOptions().screen;
    if (!HasOpenPage())
        return {engine::Lerp(shortZoom, zoom, HeightShare()), {hero, 0.5f + engine::Lerp(shortGround, ground, HeightShare()) / screen.y}};
    const float stage = HeightWithPage(), smaller = std::min(zoom, (stage - skills - backCurtainAndSigns) / backFighterHeight);
    const float ahead = (backFoeDistance * engine::Object::kUnit * smaller + curtain) / screen.x;
    return {smaller, {std::max(hero, 1 - ahead), 1 - (stage - skills - backGround * smaller) / screen.y}};
}

void StageWindow::LateFrame(float seconds) {
    const View wanted = WantedView();
    if (wanted != _to) _from = _current, _to = wanted, _moveProgress = 0;
    _moveProgress = std::min(1.0f, _moveProgress + seconds / moveSeconds);
    const float way = _moveProgress * _moveProgress * (3 - 2 * _moveProgress);
    _current = _moveProgress < 1 ? View{engine::Lerp(_from.zoom, _to.zoom, way), engine::Lerp(_from.anchor, _to.anchor, way)} : _to;
    // When a page is closed, the stage's lower edge is down at once, while the camera still moves. There is no scenery below the ground, so
    // the ground has to reach that edge all the time.
    const float edge = LowerEdge();
    if (_moveProgress < 1) _current.anchor.y = std::min(_current.anchor.y, edge + (_to.anchor.y - edge) * _current.zoom / _to.zoom);
    if (auto* camera = engine::Camera::Of(GetGame())) camera->zoom = _current.zoom, camera->anchor = _current.anchor;
    GetGame().Of<engine::WorldInBackground>().isOn = HasOpenPage();
    if (HasOpenPage()) pages->Owner().SetAnchors(pages->Owner().AnchorMin(), {1, LowerEdge()});
}

// ---------------------------------------------------------------- what stands there

void OnStage::LateFrame(float) {
    if (!GetGame().IsPainted()) return;
    const auto* stage = StageWindow::Of(GetGame());
    if (!stage) return;
    Owner().SetAnchors({Owner().AnchorMin().x, stage->LowerEdge()}, Owner().AnchorMax());
    if (skills) skills->SetActive(stage->ShowsSkillSockets());
}

void StageSign::LateFrame(float) {
    if (!GetGame().IsPainted()) return;
    const auto* stage = StageWindow::Of(GetGame());
    if (!stage) return;
    const std::pair now{stage->HeightShare(), stage->HasOpenPage()};
    if (now == _seen) return;
    _seen = now;
    const auto [room, isBack] = now;
    const engine::Vec2 anchor = isBack && backAtTop ? engine::Vec2{_anchor.x, 1} : _anchor;
    Owner().SetAnchors(anchor, anchor);
    Owner().JumpTo(isBack ? back : _place + shortMove * (1 - room));
    Owner().SetScale(isBack ? backScale : engine::Lerp(shortScale, 1.0f, room));
}
