#include "engine/painter.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/game.h"
#include "engine/log.h"

namespace engine {

void Painter::Paint(Game& game) {
    game.Use();
    _blend = game.Blend();
    const Camera* const camera = Camera::Of(game);
    _canvas.Save();
    _canvas.Transform(camera ? camera->Eye(_blend) : Matrix::Move(_canvas.Size() / 2));
    Paint(game.World(), false);
    for (const Ref<Backdrop>& backdrop : game.Of<Backdrops>().shown) backdrop->PaintFront(_canvas);
    _canvas.Restore();
    Paint(game.Interface(), true);
    for (const std::string& problem : _canvas.TakeProblems()) LogError("{}", problem);
}

void Painter::Paint(Object& o, bool inPanel) {
    if (!o.IsActive() || o.alpha <= 0 || o.tint.a <= 0) return;
    Matrix place = o.DrawnPlace(_blend);
    if (!inPanel) {
        place.x *= Object::kUnit;
        place.y *= Object::kUnit;
        if (o.IsPanel()) {
            inPanel = true;
            place.a *= Object::kUnit, place.b *= Object::kUnit, place.c *= Object::kUnit, place.d *= Object::kUnit;
        }
    }
    _canvas.Save();
    // A view that fades does so as one picture; in a small thing nobody sees what shines through.
    const Vec2 size = o.Size(), screen = _canvas.Size();
    const bool isLayer = o.alpha < 1 && !o.Children().empty() && size.x * size.y * 4 > screen.x * screen.y;
    if (isLayer) _canvas.BeginFade(o.tint.WithAlpha(o.tint.a * o.alpha));
    else if (o.alpha < 1 || o.tint != Color()) _canvas.Tint(o.tint.WithAlpha(o.tint.a * o.alpha));
    if (o.greyed) _canvas.Grey(true);
    _canvas.Transform(place);

    const auto components = o.Components();
    for (const auto& c : components)
        if (c->_enabled && c->Class().hooks & ComponentClass::kDraw) c->Draw(_canvas);
    PaintChildren(o, inPanel);
    for (size_t i = components.size(); i-- > 0;)
        if (components[i]->_enabled && components[i]->Class().hooks & ComponentClass::kDraw) components[i]->DrawAfter(_canvas);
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
