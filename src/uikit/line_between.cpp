#include "uikit/line_between.h"

using engine::Matrix, engine::Rect, engine::Vec2;

void LineBetween::Created() {
    Image::Created();
    _sag = slack;
}

void LineBetween::SetTaut(bool isTight) {
    constexpr float kSeconds = 0.4f;
    const float to = isTight ? 0 : slack;
    if (_sag != to) _tightening = engine::Animate(Owner(), _sag, to, engine::Unscaled{kSeconds}, [this](float now) { _sag = now; });
}

void LineBetween::Draw(engine::Canvas& canvas) {
    const engine::Sprite* piece = GetSprite();
    if (!piece || piece->size.x <= 0 || !_from || !_to || !_from->IsActive() || !_to->IsActive()) return;
    const Matrix here = Owner().WorldPlace().Inverse();
    const Vec2 from = here * _from->WorldPlace().Origin(), way = here * _to->WorldPlace().Origin() - from;
    const float length = way.Length(), step = _sag > 0 ? piece->size.x / links : piece->size.x;
    const Rect around =
        Rect::FromCorners({std::min(0.f, way.x), std::min(0.f, way.y) - _sag}, {std::max(0.f, way.x), std::max(0.f, way.y)});
    // Out of sight, one piece is drawn all the same: this loads its picture before the line scrolls into view or the page opens.
    if (!canvas.IsVisible(around.Moved(from).Grown(piece->size.y / 2))) return canvas.Draw(piece, from);
    const auto point = [&](float at) {
        const float share = at / length;
        return from + way * share - Vec2{0, _sag * 4 * share * (1 - share)};
    };
    engine::ImageStyle style{.color = color, .fill = engine::FillMethod::Horizontal};
    for (float at = 0; at < length; at += step) {
        const Vec2 begin = point(at), along = point(std::min(at + step, length)) - begin;
        style.amount = std::min(1.f, along.Length() / piece->size.x);  // the last piece is cut off at the end of the line
        canvas.Save();
        canvas.Transform(Matrix::Place(begin, std::atan2(along.y, along.x) * 57.29578f, {1, 1}));
        canvas.Draw(piece, {0, -piece->size.y / 2, piece->size.x, piece->size.y}, style);
        canvas.Restore();
    }
}
