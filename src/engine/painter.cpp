#include "engine/painter.h"

#include <algorithm>
#include <utility>

#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/pictures.h"
#include "engine/draw/repaint.h"
#include "engine/game.h"
#include "engine/log.h"
#include "engine/widgets.h"

namespace engine {

// The frontmost Shade that covers the whole window with at least this alpha. Its parents cover the window too, so only few objects have to
// be looked at.
Object* Painter::FindShadeCoveringWindow(Object& o, float least) const {
    constexpr float slack = 1;
    const Rect area = o.WorldRect(), screen{0, 0, _canvas.Size().x, _canvas.Size().y};
    if (!o.IsActive() || o.alpha < 1 || o.tint.a < 1 || o.Rotation() != 0 || o.Get<Mask>()) return nullptr;
    if (area.x > slack || area.y > slack || area.Right() < screen.w - slack || area.Top() < screen.h - slack) return nullptr;
    Object* cover = nullptr;
    int order = 0;
    for (Object* const child : o.Children()) {
        if (cover && child->order < order) continue;
        if (Object* const found = FindShadeCoveringWindow(*child, least)) cover = found, order = child->order;
    }
    if (cover) return cover;
    const Shade* const shade = o.Get<Shade>();
    return shade && shade->_enabled && shade->color.a >= least && (!shade->shaded || shade->upper.a >= least) ? &o : nullptr;
}

namespace {
// What was painted last, and when.
struct Painted {
    int64_t frame = -1;             // the last frame that was painted
    double belowDimPaintedAt = -1;  // Game::UnscaledNow when what lies below a dimmed page was last painted
};
// The views whose pictures have to be loaded, and whether any picture was missing in the last painted frame.
struct LoadingViews {
    // awaitedViews: somebody waits for their pictures. viewsKeptLoaded: their pictures are kept in memory while they are hidden.
    std::vector<Ref<Object>> awaitedViews, viewsKeptLoaded;
    int64_t painted = -10;  // the last painted frame
    bool isWhole = true;    // whether no picture and no letter was missing in the last painted frame
};
constexpr double kMaxPictureWait = 0.5;  // seconds to wait for pictures: then the view is shown without them
}  // namespace

// What lies below a dimmed page is painted only some times a second: in between, the kept picture of it is shown.
void Painter::PaintBelow(Game& game, Object& dim) {
    constexpr double kFresh = 0.045;  // seconds for which the kept picture is shown before a new one is painted
    const Color color = dim.Get<Shade>()->color;
    const auto what = int64_t(dim.InstanceId()) << 32 | int64_t(color.a * 255) << 24 | int64_t(color.r * 255) << 16 |
                      int64_t(color.g * 255) << 8 | int64_t(color.b * 255);
    double& painted = game.Of<Painted>().belowDimPaintedAt;
    _dimmingShade = &dim;
    if (!_isRepeated && game.UnscaledNow() - painted < kFresh && _canvas.GetRepaint().PaintKeptPicture(what)) {
        _cover = &dim;
        _showsKeptPicture = true;
        return;
    }
    painted = game.UnscaledNow();
    _canvas.GetRepaint().BeginKeptPicture(what);
}

void Painter::Paint(Game& game) {
    game.MakeCurrent();
    const int missing = Pictures::MissingCount();
    _tickFraction = game.TickFraction();
    _cover = FindShadeCoveringWindow(game.Interface(), 1);
    _dimmingShade = nullptr;
    _showsKeptPicture = false;
    _isRepeated = std::exchange(game.Of<Painted>().frame, game.FrameNumber()) == game.FrameNumber();
    Object* const last = FindShadeCoveringWindow(game.Interface(), 0.4f);
    constexpr double kAnswers = 5;  // seconds after a touch in which the interface may still be moving
    const bool isCalm = !game.GetInput().IsTouched() && game.UnscaledNow() - game.GetInput().LastTouch() > kAnswers;
    const bool isAside = !_isRepeated && (last || game.Of<WorldInBackground>().isOn);
    if (last != _cover) PaintBelow(game, *last);
    if (!_cover) {
        const Camera* const camera = Camera::Of(game);
        _canvas.Save();
        _canvas.Transform(camera ? camera->ViewMatrix(_tickFraction) : Matrix::Move(_canvas.Size() / 2));
        Paint(game.World(), false);
        for (const Ref<Backdrop>& backdrop : game.Of<Backdrops>().shown) backdrop->PaintFront(_canvas);
        _canvas.Restore();
        if (isAside) _canvas.GetRepaint().AllowRepaintDelay();
    }
    Paint(game.Interface(), true);
    if (isAside && isCalm) _canvas.GetRepaint().AllowRepaintDelay();
    _dimmingShade = nullptr;
    game.Of<LoadingViews>().isWhole = Pictures::MissingCount() == missing;
    PreloadViews(game);
    for (const std::string& problem : _canvas.TakeProblems()) LogError("{}", problem);
}

void KeepPicturesLoaded(Object& view) { Game::Current().Of<LoadingViews>().viewsKeptLoaded.emplace_back(&view); }

Task<> WaitForAllPictures(Life& life) {
    const Game& game = Game::Current();
    const auto& loading = Game::Current().Of<LoadingViews>();
    if (game.FrameNumber() > loading.painted + 1) co_return;
    const double latest = game.SecondsUnpaused() + kMaxPictureWait;
    co_await Frames(2, life);  // a view that has just appeared is first painted in the next frame
    while (!loading.isWhole && game.SecondsUnpaused() < latest) co_await Frames(1, life);
}

Task<> WaitForPictures(Object& view, Life& life) {
    const Game& game = Game::Current();
    auto& loading = Game::Current().Of<LoadingViews>();
    if (game.FrameNumber() > loading.painted + 1) co_return;
    loading.awaitedViews.emplace_back(&view);
    const Object* const waits = &view;
    const auto isAwaited = [&] {
        return std::ranges::any_of(loading.awaitedViews, [&](const Ref<Object>& o) { return o.Get() == waits; });
    };
    for (const double latest = game.SecondsUnpaused() + kMaxPictureWait; isAwaited() && game.SecondsUnpaused() < latest;)
        co_await Frames(1, life);
    std::erase_if(loading.awaitedViews, [&](const Ref<Object>& o) { return o.Get() == waits; });
}

// Paints views that are still invisible, with everything clipped away, so that the pictures that they need begin to load.
void Painter::PreloadViews(Game& game) {
    auto& loading = game.Of<LoadingViews>();
    loading.painted = game.FrameNumber();
    const auto isThere = [this](const Ref<Object>& o) {
        if (!o) return true;
        const int seen = std::exchange(Pictures::MissingCount(), 0), holes = Pictures::BlankPlaceCount();
        const float alpha = std::exchange(o->alpha, 1.f);
        _canvas.Save();
        _canvas.Clip({});
        if (o->Parent()) _canvas.Transform(o->Parent()->DrawnWorldPlace(_tickFraction));
        Paint(*o, true);
        _canvas.Restore();
        o->alpha = alpha;
        Pictures::BlankPlaceCount() = holes;
        return std::exchange(Pictures::MissingCount(), seen) == 0;
    };
    std::erase_if(loading.awaitedViews, isThere);
    for (const Ref<Object>& o : loading.viewsKeptLoaded)
        if (o && o->alpha <= 0) isThere(o);
}

void Painter::Paint(Object& o, bool inPanel) {
    if (!o.IsActive() || o.alpha <= 0 || o.tint.a <= 0) return;
    if (_cover == &o) _cover = nullptr;
    else if (_cover && !_cover->IsPartOf(o)) return;
    Matrix place = o.DrawnPlace(_tickFraction);
    if (!inPanel) {
        place.x *= Object::kUnit;
        place.y *= Object::kUnit;
        if (o.IsPanel()) {
            inPanel = true;
            place.a *= Object::kUnit, place.b *= Object::kUnit, place.c *= Object::kUnit, place.d *= Object::kUnit;
        }
    }
    _canvas.Save();
    // A large view fades as one picture. Small objects fade part by part: nobody sees what shines through them.
    const Vec2 size = o.Size(), screen = _canvas.Size();
    const bool isLayer = o.alpha < 1 && !o.Children().empty() && size.x * size.y * 4 > screen.x * screen.y;
    if (isLayer) _canvas.BeginFade(o.tint.WithAlpha(o.tint.a * o.alpha));
    else if (o.alpha < 1 || o.tint != Color()) _canvas.Tint(o.tint.WithAlpha(o.tint.a * o.alpha));
    if (o.greyed) _canvas.Grey(true);
    _canvas.Transform(place);

    const auto components = o.Components();
    for (const auto& c : components)
        if (c->_enabled && c->Class().hooks & ComponentClass::kDraw && !(_showsKeptPicture && _dimmingShade == &o)) c->Draw(_canvas);
    if (_dimmingShade == &o && !_showsKeptPicture) _canvas.GetRepaint().EndKeptPicture();
    PaintChildren(o, inPanel);
    for (size_t i = components.size(); i-- > 0;)
        if (components[i]->_enabled && components[i]->Class().hooks & ComponentClass::kDraw) components[i]->DrawAfterChildren(_canvas);
    if (isLayer) _canvas.EndLayer();
    _canvas.Restore();
}

void Painter::PaintChildren(Object& o, bool inPanel) {
    const auto children = o.Children();
    const auto isLower = [](const Object* a, const Object* b) { return a->order < b->order; };
    if (std::is_sorted(children.begin(), children.end(), isLower)) {
        for (Object* const child : children) Paint(*child, inPanel);
        return;
    }
    const size_t first = _sorted.size();
    for (Object* const child : children) {
        if (!child->IsActive()) continue;
        const auto place = std::upper_bound(_sorted.begin() + std::ptrdiff_t(first), _sorted.end(), child, isLower);
        _sorted.insert(place, child);
    }
    const size_t end = _sorted.size();
    for (size_t i = first; i < end; ++i) Paint(*_sorted[i], inPanel);
    _sorted.resize(first);
}

}  // namespace engine
