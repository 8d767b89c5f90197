#include <algorithm>

#include "engine/game.h"
#include "engine/log.h"
#include "engine/widgets.h"

namespace engine {

const LoadedPuppet* LoadedPuppets::Find(std::string_view key) {
    if (const auto it = _puppets.find(key); it != _puppets.end()) return it->second.get();
    auto& figure = _puppets[std::string(key)];  // stays null if the file is missing or broken, so that it is not read again
    const Game& game = Game::Current();
    const auto file = game.GetOptions().assets / "puppets" / (std::string(key) + ".puppet");
    if (!std::filesystem::exists(file)) {
        LogWarning("there is no puppet \"{}\"", key);
        return nullptr;
    }
    try {
        auto made = std::make_unique<LoadedPuppet>();
        made->data = PuppetData::Load(file);
        figure = std::move(made);
    } catch (const std::exception& e) {
        LogError("{}", e.what());
        return nullptr;
    }
    const auto needed = figure->data->NeededSprites();  // all but the sprites that every skin replaces, which are in no atlas
    for (const std::string& name : figure->data->Sprites())
        figure->sprites.push_back(
            std::ranges::find(needed, name) == needed.end() ? nullptr : Game::Current().GetAtlases().Find(figure->data->Sheet(), name));
    return figure.get();
}

void PuppetView::Created() {
    if (!puppet.empty()) SetPuppet(std::string(puppet));
}

void PuppetView::Enabled() {
    if (first.empty()) return;
    _player.ShowRestPose();
    _player.Play(0, first, false, 0);
    if (!clip.empty()) _player.Queue(0, clip, true);
    _player.Advance(0);  // sets the first pose, as the puppet may be drawn before its next step
}

bool PuppetView::SetPuppet(std::string_view key) {
    const LoadedPuppet* figure = GetGame().Of<LoadedPuppets>().Find(key);
    if (!figure) return false;
    if (figure == _figure) return true;
    std::string running[PuppetPlayer::TrackCount];
    for (int i = 0; i < PuppetPlayer::TrackCount; ++i)
        if (!_player.IsDone(i)) running[i] = _player.PlayingClip(i);
    puppet = key;
    _figure = figure;
    _player.SetData(figure->data);
    if (!skin.empty()) _player.SetSkin(skin);
    if (running[0].empty()) running[0] = clip;
    for (int i = 0; i < PuppetPlayer::TrackCount; ++i) {
        const PuppetClip* next = running[i].empty() ? nullptr : figure->data->FindClip(running[i]);
        if (next) _player.Play(i, next->name, next->loops || running[i] == clip);
    }
    return true;
}

void PuppetView::Frame(float seconds) {
    _player.Advance(seconds);
    if (!_player.HasHappenings()) return;
    const Ref<PuppetView> self = this;
    while (const auto happening = _player.NextHappening()) {
        if (const auto heard = onHappening) heard(*happening);
        if (!self || !Owner().IsActive()) return;
    }
}

void PuppetView::Draw(Canvas& canvas) {
    if (!_figure) return;
    const float blend = Owner().GetRealm() == Realm::World ? GetGame().TickFraction() : 1;
    _quads.clear();
    for (const PuppetPart& part : _player.Parts(blend))
        if (part.sprite >= 0 && _figure->sprites[static_cast<size_t>(part.sprite)])
            _quads.push_back({_figure->sprites[static_cast<size_t>(part.sprite)], Matrix::Scale({scale, scale}) * part.matrix,
                part.color * color, part.glow});
    canvas.Draw(_quads);
}

}  // namespace engine
