#include "foundation/ui/view.h"

#include "engine/game.h"
#include "engine/painter.h"
#include "engine/sound.h"
#include "foundation/ui/navigator.h"

using engine::EaseType, engine::Lerp, engine::Unscaled, engine::Vec2;

void Args::ReportWrongKind(size_t index, std::string_view wanted) {
    engine::LogError("a view was opened without the {} that it reads in place {}", wanted, index);
}

// ---------------------------------------------------------------- paper

namespace {

// How a view moves when it appears and disappears.
struct Motion {
    float enterSeconds, leaveSeconds;
    EaseType enters;  // the ease with which a view appears; all disappear with QuadraticEaseIn
    // Puts the view where it is at a moment of the motion: `there` is 0 when it is gone, 1 in its place, above 1 while it overshoots.
    void (*place)(Object& o, float there, Vec2 home, Vec2 scale);
};

// Opens a view like a folded sheet of paper, with the fold across its middle.
void Unfold(Object& o, float there, Vec2, Vec2 scale) {
    const float open = std::max(0.04f, there);
    o.SetScale({scale.x * Lerp(0.88f, 1, std::min(1.f, there)), scale.y * open});
    o.alpha = std::clamp(there * 5, 0.f, 1.f);
}

// Fades a view in while `there` goes from 0 to 1.
void Fade(Object& o, float there, Vec2, Vec2) { o.alpha = std::clamp(there, 0.f, 1.f); }

// Moves a view up into its place while `there` goes from 0 to 1.
void Rise(Object& o, float there, Vec2 home, Vec2) {
    o.JumpTo(home + Vec2{0, -90 * (1 - there)});
    o.alpha = std::clamp(there * 2, 0.f, 1.f);
}

// Height of the fringe (see PageFringeOrnament) below a page that PaperMotion::Drop lets down from above.
constexpr float kPageFringeHeight = 60;
void Drop(Object& o, float there, Vec2 home, Vec2) {
    o.JumpTo(home + Vec2{0, (o.Size().y + kPageFringeHeight) * (1 - there)});
    o.alpha = 1;
}

// The motion of each PaperMotion.
const Motion kMotions[] = {
    {0, 0, EaseType::Linear, nullptr},  // Default
    {0, 0, EaseType::Linear, nullptr},  // None
    {0.16f, 0.14f, EaseType::QuadraticEaseOut, Fade}, {0.24f, 0.14f, EaseType::BackEaseOut, Unfold},
    {0.2f, 0.12f, EaseType::BackEaseOut, Rise}, {0.24f, 0.16f, EaseType::CubicEaseOut, Drop},
    {0, 0, EaseType::Linear, nullptr},  // Curtain: StageCurtain moves instead of the view
};

// Draws a batten with a fringe along the lower edge of a page while PaperMotion::Drop moves it, and cuts off what the page paints below
// that edge.
class PageFringeOrnament : public engine::Component {
public:
    DESCRIBE(PageFringeOrnament)

protected:
    void Draw(engine::Canvas& canvas) override {
        const engine::Rect page = Owner().LocalRect();
        const Vec2 window = canvas.Size();
        canvas.Save();
        canvas.Clip({page.x - window.x, page.y, page.w + 2 * window.x, page.h + window.y});
    }
    void DrawAfterChildren(engine::Canvas& canvas) override {
        canvas.Restore();
        const engine::Sprite* const hem = GetGame().GetAtlases().FindOrNone("ui", "hem");
        if (!hem) return;
        const engine::Matrix toHere = canvas.Current().Inverse();
        const float right = (toHere * Vec2{canvas.Size().x, 0}).x, low = Owner().LocalRect().y - hem->size.y;
        for (float x = (toHere * Vec2()).x; x < right; x += hem->size.x) {
            const engine::Quad length{hem, engine::Matrix::Move(Vec2{x, low} + hem->pivot)};
            canvas.Draw({&length, 1});
        }
    }
};

// The sound of a motion; empty for most, as the click of the button that opened the view is heard.
const char* SoundOf(PaperMotion motion) { return motion == PaperMotion::Drop ? "scenery" : ""; }

}  // namespace

Task<> View::PlayMotion(PaperMotion motion, bool entering, engine::Life& life) {
    const Ref<View> self = this;
    // The view may be closed while it still opens. Stop() ends that older motion, which sets the view's place and scale back.
    _motion.Stop();
    if (!self) co_return;
    Object& o = Owner();
    const Motion& m = kMotions[static_cast<int>(motion)];
    if (m.place && entering && o.alpha <= 0) {
        co_await engine::WaitForPictures(o, life);
        if (!self || _transitioning || !o.IsActive()) co_return;  // the view is closing already
    }
    if (m.place) {
        const Vec2 home = o.Position(), scale = o.Scale();
        // Puts the view back into its place when the motion ends, also if the motion is cancelled.
        struct MotionGuard {
            Ref<View> view;
            Vec2 home, scale;  // the view's place and scale, which are set again when the motion ends
            ~MotionGuard() {
                if (!view) return;
                view->_transitioning = false;
                view->_motion.Stop();
                view->Owner().JumpTo(home);
                view->Owner().SetScale(scale);
                if (auto* hem = view->Get<PageFringeOrnament>()) hem->SwitchOn(false);
            }
        } busy{self, home, scale};
        _transitioning = true;
        if (motion == PaperMotion::Drop)
            (Get<PageFringeOrnament>() ? Get<PageFringeOrnament>() : o.Add<PageFringeOrnament>())->SwitchOn(true);
        m.place(o, entering ? 0 : 1, home, scale);
        if (const std::string_view sound = SoundOf(motion); entering && !sound.empty()) GetGame().GetSound().PlayInterfaceSound(sound);
        _motion = engine::Animate(o, entering ? 0 : 1, entering ? 1 : 0, Unscaled{entering ? m.enterSeconds : m.leaveSeconds},
            [&o, &m, home, scale](float there) { m.place(o, there, home, scale); },
            {.ease = entering ? m.enters : EaseType::QuadraticEaseIn});
        co_await _motion.Wait(life);
    }
    if (self) Owner().alpha = entering ? 1 : 0;
}

// ---------------------------------------------------------------- touches

static bool IsPainted(const Object& o, const engine::Matrix& above, Vec2 point) {
    if (!o.ActiveSelf() || !o.blocksInput || o.alpha <= 0) return false;
    const engine::Matrix place = above * o.LocalPlace();
    const Vec2 local = place.Inverse() * point;
    const bool inside = o.LocalRect().Contains(local);
    if (inside) {
        if (const auto* image = o.Get<Image>(); image && image->GetSprite() && image->color.a > 0) return true;
        if (const auto* shade = o.Get<engine::Shade>(); shade && shade->color.a > 0) return true;
    } else if (o.Get<engine::Mask>() || o.Get<ScrollView>()) {
        return false;
    }
    for (const Object* child : o.Children())
        if (IsPainted(*child, place, point)) return true;
    return false;
}

bool View::Hits(Vec2 localPoint) const { return IsPainted(Owner(), Owner().LocalPlace().Inverse(), localPoint); }

void ModalBackdrop::SetUp(std::optional<float> alpha, std::optional<bool> closeWhenClicked) {
    _shade->color.a = alpha.value_or(_templateAlpha);
    _closesOnClick = closeWhenClicked.value_or(closeModalWhenClicked);
}

void ModalBackdrop::OnClick(const engine::PointerEvent&) {
    if (!_closesOnClick) return;
    if (auto* container = ModalContainer::Of(Owner())) container->Pop(true);
}
