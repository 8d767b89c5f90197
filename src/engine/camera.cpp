#include "engine/camera.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/canvas.h"
#include "engine/draw/repaint.h"
#include "engine/game.h"
#include "engine/log.h"
#include "engine/scenery/background.h"

namespace engine {

// ---------------------------------------------------------------- the camera

struct Cameras {
    std::vector<Ref<Camera>> enabled;
};

Camera* Camera::Of(Game& game) {
    const auto& cameras = game.Of<Cameras>().enabled;
    return cameras.empty() ? nullptr : cameras.back().Get();
}

void Camera::Enabled() { GetGame().Of<Cameras>().enabled.emplace_back(this); }
void Camera::Disabled() {
    std::erase_if(GetGame().Of<Cameras>().enabled, [this](const Ref<Camera>& c) { return !c || c.Get() == this; });
}

void Camera::Follow(Object& target, Vec2 influence, float seconds, Vec2 offset) {
    StopFollowing(target);
    _targets.push_back({&target, influence, offset, seconds > 0 ? 0.f : 1.f, seconds > 0 ? 1 / seconds : 0});
}

void Camera::StopFollowing(Object& target) {
    std::erase_if(_targets, [&](const Target& t) { return !t.object || t.object.Get() == &target; });
}

// The middle of all targets. In a direction in which no target has influence the camera stays where it is.
bool Camera::FindWantedPosition(Vec2& position) const {
    Vec2 sum, weight;
    for (const Target& t : _targets) {
        if (!t.object || !t.object->IsActive()) continue;
        const Vec2 share = t.influence * t.weight;
        sum += (t.object->WorldPosition() + t.offset) * share;
        weight += share;
    }
    const Vec2 now = Owner().WorldPosition();
    const auto blend = [](float from, float total, float part) {
        return part <= 0 ? from : part < 1 ? from * (1 - part) + total : total / part;
    };
    position = {blend(now.x, sum.x, weight.x), blend(now.y, sum.y, weight.y)};
    return weight != Vec2();
}

void Camera::LateFrame(float seconds) {
    if (!GetGame().IsPainted()) return;
    for (Target& t : _targets)
        if (t.weightPerSecond > 0) t.weight = std::min(1.f, t.weight + t.weightPerSecond * seconds);
    Vec2 wanted;
    if (!FindWantedPosition(wanted)) return;
    if (smooth > 0) wanted = Lerp(Owner().WorldPosition(), wanted, 1 - std::exp(-seconds / smooth));
    Owner().SetWorldPosition(wanted, false);
}

void Camera::JumpTo(Vec2 position) { Owner().SetWorldPosition(position); }

void Camera::JumpToTargets() {
    for (Target& t : _targets) t.weight = 1;
    Vec2 wanted;
    if (FindWantedPosition(wanted)) JumpTo(wanted);
}

Matrix Camera::ViewMatrixAt(Vec2 position) const {
    const Vec2 place = GetGame().GetOptions().screen * anchor + shift;
    return Matrix::Place(place - position * (Object::kUnit * zoom), 0, {zoom, zoom});
}

Matrix Camera::ViewMatrix(float blend) const { return ViewMatrixAt(Owner().DrawnWorldPlace(blend).Origin()); }

Vec2 Camera::ToScreen(Vec2 world) const { return ViewMatrixAt(Owner().WorldPosition()) * (world * Object::kUnit); }
Vec2 Camera::ToWorld(Vec2 screen) const { return ViewMatrixAt(Owner().WorldPosition()).Inverse() * screen / Object::kUnit; }
Rect Camera::VisibleArea() const { return Rect::FromCorners(ToWorld({}), ToWorld(GetGame().GetOptions().screen)); }

// ---------------------------------------------------------------- scenery

void Backdrop::Created() {
    if (!background.empty()) Show(std::string(background));
}

static bool IsInInterface(const Component& c) { return c.Owner().GetRealm() == Realm::Interface; }

void Backdrop::Enabled() {
    if (!IsInInterface(*this)) GetGame().Of<Backdrops>().shown.emplace_back(this);
}
void Backdrop::Disabled() {
    std::erase_if(GetGame().Of<Backdrops>().shown, [this](const Ref<Backdrop>& b) { return !b || b.Get() == this; });
}

bool Backdrop::Show(std::string_view key) {
    try {
        Atlases& atlases = GetGame().GetAtlases();
        std::shared_ptr<BackgroundData> data;
        std::vector<const Sprite*> sprites;
        for (const std::string& file : BackgroundData::Files(GetGame().GetOptions().assets.string(), key)) {
            if (!std::filesystem::exists(file)) {
                LogWarning("there is no background \"{}\"", key);
                return false;
            }
            const std::vector<std::string> sheets = BackgroundData::ReadAtlasNames(file);
            const auto find = [&](std::string_view name) -> const Sprite* {
                for (const std::string& sheet : sheets)
                    if (const Sprite* const sprite = atlases.FindOrNone(sheet, name)) return sprite;
                return nullptr;
            };
            BackgroundData part = BackgroundData::Load(file, [&](std::string_view name) -> std::optional<BackgroundData::Box> {
                const Sprite* const s = find(name);
                if (!s) return {};
                return BackgroundData::Box{-s->pivot.x, -s->pivot.y, s->size.x - s->pivot.x, s->size.y - s->pivot.y};
            });
            for (const std::string& name : part.Names()) sprites.push_back(find(name));
            if (data) data->AddDressing(part);
            else data = std::make_shared<BackgroundData>(std::move(part));
        }
        _sprites = std::move(sprites);
        _data = std::move(data);
        background = key;
        return true;
    } catch (const std::exception& e) {
        LogError("{}", e.what());
        return false;
    }
}

static Color ToColor(BackgroundData::Colour c) { return {float(c.r) / 255, float(c.g) / 255, float(c.b) / 255, float(c.a) / 255}; }

Color Backdrop::Light() const { return _data ? ToColor(_data->Light()) : Color(); }
void Backdrop::Frame(float seconds) { _time += seconds; }
void Backdrop::Draw(Canvas& canvas) {
    Paint(canvas, false);
    canvas.GetRepaint().MarkPaintedAsStatic();
}
void Backdrop::DrawAfterChildren(Canvas& canvas) {
    if (IsInInterface(*this)) Paint(canvas, true);
}

void Backdrop::PaintFront(Canvas& canvas) {
    canvas.Save();
    canvas.Transform(Matrix::Move(Owner().WorldPosition() * Object::kUnit));
    Paint(canvas, true);
    canvas.Restore();
}

void Backdrop::Paint(Canvas& canvas, bool front) {
    if (!_data) return;
    // Where the left edge of the view lies in this object's coordinates. The canvas knows the camera's transform already.
    const Matrix toHere = canvas.Current().Inverse();
    const float left = (toHere * Vec2()).x, width = (toHere * Vec2{canvas.Size().x, 0}).x - left;
    const double scroll = IsInInterface(*this) ? 0 : double(left) + Owner().WorldPosition().x * Object::kUnit;
    const auto part = front ? BackgroundData::Part::inFrontOfFighters : BackgroundData::Part::behindFighters;
    _data->VisitSprites(part, scroll, width, _time, [&](const BackgroundData::PlacedSprite& p) {
        const Quad quad{_sprites[size_t(p.name)], Matrix::Place({left + p.x, p.y}, p.rotation, {p.scaleX, p.scaleY}), ToColor(p.colour)};
        canvas.Draw({&quad, 1});
    });
}

}  // namespace engine
