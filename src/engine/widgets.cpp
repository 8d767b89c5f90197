#include "engine/widgets.h"

#include "engine/clip_player.h"
#include "engine/camera.h"
#include "engine/game.h"
#include "engine/log.h"
#include "engine/particles.h"
#include "engine/physics.h"
#include "engine/templates.h"

namespace engine {

// ---------------------------------------------------------------- pictures

static const Sprite* FindSprite(const Component& asking, std::string_view path) {
    return path.empty() ? nullptr : asking.GetGame().GetAtlases().Find(path);
}

void Image::Created() {
    if (!sprite.empty()) _sprite = FindSprite(*this, sprite);
}

void Image::SetSprite(std::string_view path) {
    if (path == sprite && _sprite) return;
    sprite = path;
    _sprite = FindSprite(*this, path);
}

void Image::Draw(Canvas& canvas) {
    if (!_sprite) return;
    Rect area = Owner().LocalRect();
    // On an object without a size, as most objects of the world are, the sprite is drawn in its own size.
    if (area.IsEmpty() && Owner().SizeDelta() == Vec2()) {
        area = {-_sprite->pivot.x, -_sprite->pivot.y, _sprite->size.x, _sprite->size.y};
    } else if (keepShape && _sprite->size.x > 0 && _sprite->size.y > 0) {
        const float scale = std::min(area.w / _sprite->size.x, area.h / _sprite->size.y);
        const Vec2 size = _sprite->size * scale, low = area.Center() - size / 2;
        area = {low.x, low.y, size.x, size.y};
    }
    ImageStyle style;
    style.color = color;
    style.flip = flip ? Flip::Horizontal : Flip::None;
    style.fill = static_cast<FillMethod>(fill);
    style.amount = amount;
    style.fromEnd = fromEnd;
    style.borderScale = borderScale;
    if (!glow) return canvas.Draw(_sprite, area, style);
    canvas.Save();
    canvas.Glow(true);
    canvas.Draw(_sprite, area, style);
    canvas.Restore();
}

void Shade::Draw(Canvas& canvas) {
    if (shaded) canvas.FillRect(Owner().LocalRect(), color, upper);
    else canvas.FillRect(Owner().LocalRect(), color);
}

void Mask::Created() { _sprite = FindSprite(*this, shape); }

void Mask::Draw(Canvas& canvas) {
    if (_sprite) return canvas.BeginLayer(Owner().LocalRect(), {}, _sprite, inverted);
    canvas.Save();
    canvas.Clip(Owner().LocalRect());
}

void Mask::DrawAfterChildren(Canvas& canvas) { _sprite ? canvas.EndLayer() : canvas.Restore(); }

// ---------------------------------------------------------------- texts

void Text::Set(std::string_view value) {
    if (text != value) text = value;
    if (fit) Fit();
}

void Text::Enabled() {
    if (fit) Fit();
}

void Text::Update() { Update(Owner().Size()); }

void Text::Update(Vec2 box) {
    TextStyle style;
    style.size = _fittedSize > 0 ? _fittedSize : fontSize;
    style.smallest = _fittedSize > 0 ? 0 : smallest;
    style.color = color;
    style.outline = outline;
    style.outlineColor = outlineColor;
    style.lineSpacing = lineSpacing;
    style.wrap = wrap;
    style.maxLines = maxLines;
    style.markup = markup;
    const int place = static_cast<int>(align);
    style.align = static_cast<HorizontalAlign>(place % 3);
    style.verticalAlign = static_cast<VerticalAlign>(place / 3);
    _layout.Set(GetGame().GetFonts(), text, style, box);
}

Vec2 Text::Measure() {
    Update();
    return _layout.Size();
}

const TextLayout& Text::Layout() {
    Update();
    return _layout;
}

// A text that may shrink gets at most the width that its template gave it.
void Text::Fit() {
    const Vec2 now = Owner().Size();
    if (_maxWidth < 0) _maxWidth = now.x;
    _fittedSize = 0;
    Update({wrap ? now.x : _maxWidth, now.y});
    const Vec2 letters = _layout.Size();
    if (!wrap) _fittedSize = _layout.UsedFontSize();
    const Vec2 wanted = wrap ? Vec2{now.x, letters.y} : Vec2{letters.x, now.y};
    if ((wanted - now).Length() > 0.5f) Owner().SetSize(wanted);
}

void Text::Draw(Canvas& canvas) {
    if (text.empty()) return;
    Update();
    canvas.Draw(_layout, Owner().LocalRect().Low());
}

// ---------------------------------------------------------------- for the templates

void RegisterWidgets(Templates& templates) {
    templates.Register<Image>();
    templates.Register<ClipPlayer>();
    templates.Register<Shade>();
    templates.Register<Mask>();
    templates.Register<Text>();
    templates.Register<Touchable>();
    templates.Register<Button>();
    templates.Register<Toggle>();
    templates.Register<ToggleGroup>();
    templates.Register<Slider>();
    templates.Register<DropDown>();
    templates.Register<TextInput>();
    templates.Register<Row>();
    templates.Register<Column>();
    templates.Register<Grid>();
    templates.Register<ScrollView>();
    templates.Register<RecycledList>();
    templates.Register<PuppetView>();
    templates.Register<Particles>();
    templates.Register<Camera>();
    templates.Register<Backdrop>();
    templates.Register<ContactArea>();
    templates.Register<Body>();
}

}  // namespace engine
