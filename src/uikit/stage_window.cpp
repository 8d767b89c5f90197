#include "uikit/stage_window.h"

#include "engine/camera.h"
#include "engine/game.h"

void StageWindow::Frame(float) {
    const float height = GetGame().GetOptions().screen.y;
    const float room = std::clamp((height - shortHeight) / (fullHeight - shortHeight), 0.0f, 1.0f);
    if (auto* camera = engine::Camera::Of(GetGame())) {
        camera->zoom = engine::Lerp(shortZoom, zoom, room);
        camera->anchor = {hero, 0.5f + engine::Lerp(shortGround, ground, room) / height};
    }
    if (height == _height) return;
    if (_height == 0) _signsAt = signs->Position().y;
    _height = height;
    signs->JumpTo({signs->Position().x, _signsAt + shortRise * (1 - room)});
}
