#pragma once
// A short play in a view. Its template says who stands on the stage and, below "_cues", what happens when:
//
//   <PuppetScene length="9">
//     <PuppetView name="hero" puppet="character_spine_101" clip="idle" pos="-900 0"/>
//     <object name="_cues">
//       <SceneCue at="0"   actor="hero" clip="run" loop="true" moves="true" to="-180 0" seconds="1.4"/>
//       <SceneCue at="1.4" actor="hero" clip="idle" loop="true"/>
#include "engine/tween.h"
#include "engine/widgets.h"

// Something that happens in a PuppetScene at a given moment: an actor moves, plays a clip, appears or leaves, or a sound is heard.
class SceneCue : public engine::Component {
public:
    float at = 0;       // seconds from the start
    std::string actor;  // the name of an object of the scene
    std::string clip;   // the actor plays this clip on track 0; empty: the last clip goes on
    bool loop = false;
    bool moves = false;  // the actor moves to `to` within `seconds`, in an arc if `height` is above 0
    engine::Vec2 to;     // the position at which the actor's move ends
    float seconds = 0, height = 0;
    engine::EaseType ease = engine::EaseType::Linear;
    float zoom = 0;                     // the scale to which the actor grows or shrinks within `seconds`; 0: it keeps its size
    bool shows = false, hides = false;  // the actor fades in or out within `seconds`; at once if `moves` is set
    std::string sound;                  // the name of a sound clip; {0} in it is replaced by PuppetScene::voice
    DESCRIBE(SceneCue, at, actor, clip, loop, moves, to, seconds, height, ease, zoom, shows, hides, sound)

    void Play(engine::Object& scene, const std::string& voice);
};

// Plays a short scene with puppets, which its template describes: from the start each time the scene appears, and over and over while it is shown.
class PuppetScene : public engine::Component {
public:
    float length = 8;
    std::string voice;  // replaces {0} in the sounds of the cues, such as hero_1; if empty, those sounds are not played
    std::vector<engine::Ref<SceneCue>> _cues;
    DESCRIBE(PuppetScene, length, voice, _cues)

protected:
    void Created() override;
    void Enabled() override;
    void Frame(float seconds) override;

private:
    // How an actor looks and where it stands when the play begins.
    struct ActorStart {
        engine::Ref<engine::Object> actor;
        engine::Vec2 position, scale;
        float alpha;
        std::string clip;
    };
    void Begin();
    std::vector<ActorStart> _actorStarts;  // how each actor looks and where it stands at the beginning
    std::vector<SceneCue*> _cuesByTime;
    size_t _nextCue = 0;
    float _time = 0;
};
