#include "uikit/line_between.h"

using engine::Matrix, engine::Rect, engine::Vec2;

void LineBetween::Draw(engine::Canvas& canvas) {
    const engine::Sprite* piece = GetSprite();
    if (!piece || piece->size.x <= 0 || !_from || !_to || !_from->IsActive() || !_to->IsActive()) return;
    const Matrix here = Owner().WorldPlace().Inverse();
    const Vec2 from = here * _from->WorldPlace().Origin(), way = here * _to->WorldPlace().Origin() - from;
    const float length = way.Length();
    if (!canvas.IsVisible(Rect::FromCorners({std::min(0.f, way.x), std::min(0.f, way.y)}, {std::max(0.f, way.x), std::max(0.f, way.y)}).Moved(from).Grown(piece->size.y / 2))) return;
    canvas.Save();
    canvas.Transform(Matrix::Place(from, std::atan2(way.y, way.x) * 57.29578f, {1, 1}));
    engine::ImageStyle style{.color = color, .fill = engine::FillMethod::Horizontal};
    for (float at = 0; at < length; at += piece->size.x) {
        style.amount = std::min(1.f, (length - at) / piece->size.x);  // the last one only as far as it goes
        canvas.Draw(piece, {at, -piece->size.y / 2, piece->size.x, piece->size.y}, style);
    }
    canvas.Restore();
}
