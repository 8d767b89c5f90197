// One puppet on the stage: plays clips on four tracks and tells where every part is.
//
//   player.Play(1, "attack", false);
//   player.Advance(0.02f);
//   while (const auto happening = player.NextHappening()) ...   the hit, the end of the clip
//   for (const PuppetPart& part : player.Parts()) ...               draw sprites[part.sprite]
//
// A handler may play, stop or dress the puppet as it likes. Events of a clip that has been replaced are dropped.
// Nothing is allocated while it plays.
#pragma once
#include "engine/puppet/puppet_data.h"

#include <array>
#include <optional>

namespace engine {

// One sprite to be drawn, in units from the ground between the figure's feet, y up. It is placed by its pivot.
struct PuppetPart {
    int sprite = 0;  // in PuppetData::Sprites()
    Matrix matrix;
    Color color;
    bool glow = false;  // adds its light to what lies below
};

// An event of a clip, or the end of the clip.
struct PuppetHappening {
    enum Kind : uint8_t { Event, Completed } kind;
    int track;
    uint32_t entry;  // the id that Play or Queue returned
    std::string_view clip;
    std::string_view name;  // of the event; empty for Completed
};

class PuppetPlayer {
public:
    static constexpr int TrackCount = 4;
    static constexpr float DefaultMixSeconds = 0.1f;  // in which the pose of one clip changes into that of the next

    explicit PuppetPlayer(std::shared_ptr<const PuppetData> data = {});

    // Replaces the puppet by another one, which stands at rest in its first skin. Clips that were playing or queued are dropped.
    void SetData(std::shared_ptr<const PuppetData> data);
    const std::shared_ptr<const PuppetData>& Data() const { return _data; }

    // Plays a clip in place of what the track plays and what waits there, `speed` times as fast as it is written. The old pose
    // changes into the new one within `mix` seconds. Returns the id of this playing, as in PuppetHappening::entry; 0, and
    // nothing changes, when the puppet has no such clip.
    uint32_t Play(int track, std::string_view clip, bool loop, float mix = DefaultMixSeconds, float speed = 1);
    // Plays a clip next: `after` seconds from the start of the clip before it, or when 0 at that one's end (of its round, if it loops).
    uint32_t Queue(int track, std::string_view clip, bool loop, float after = 0, float mix = DefaultMixSeconds);
    // Fades out what the track plays, within `mix` seconds from now on.
    void Fade(int track, float mix = DefaultMixSeconds);
    // Fades out what the track plays from the moment at which Queue() would begin the next clip.
    void QueueFade(int track, float after = 0, float mix = DefaultMixSeconds);

    // The clip of the track; one that has ended keeps its last pose and counts until another takes its place.
    std::string_view PlayingClip(int track) const;
    bool IsPlaying(int track, std::string_view clip) const { return !clip.empty() && PlayingClip(track) == clip; }
    // The id that Play or Queue returned for the clip of the track.
    uint32_t Entry(int track) const { return _tracks[track].now.id; }
    bool IsDone(int track) const { return !_tracks[track].now.clip || _tracks[track].done; }

    // The factor of the figure's speed: 1 is normal, 2 twice as fast, 0 freezes the figure.
    void SetTimeScale(float scale) { _timeScale = scale; }
    float TimeScale() const { return _timeScale; }
    // Returns false, and keeps the old skin, when the puppet has none of this name.
    bool SetSkin(std::string_view name);
    // Puts the figure into the pose of its drawing, until the next step. What is played then begins at
    // once, without a transition from the old pose.
    void ShowRestPose();

    void Advance(float seconds);
    // Returns the events of the last step, one at each call, then null. Fetch them after every step: the next Advance() drops the rest.
    std::optional<PuppetHappening> NextHappening();
    // Whether NextHappening() has an event to return.
    bool HasHappenings() const { return _nextHappening < _happenings.size(); }

    // The parts of the figure in its present pose, from back to front. `blend` lies between the last two steps: 0 the one before, 1 the last one.
    // A figure that has not been drawn for some steps stops taking new poses, and only its clips run on; the next call catches up.
    std::span<const PuppetPart> Parts(float blend = 1);
    // Where a bone is, to hang things on it or to start a bullet there. If there is no such bone, where the whole figure is.
    Matrix Where(std::string_view bone);

private:
    using Values = std::vector<float>;  // a value for each property of each bone
    struct QueuedClip {
        uint32_t id = 0;
        const PuppetClip* clip = nullptr;
        bool loop = false;
        float mixSeconds = 0;
        float after = 0;  // seconds from the start of the clip before; 0: when that clip ends
        float speed = 1;
    };
    struct Track {
        QueuedClip now;
        std::vector<QueuedClip> queue;
        double time = 0, total = 0;  // seconds since the clip's present round began, and since the clip began
        size_t nextEvent = 0;
        double quietUntil = 0;  // the clip has no event, and does not end, before `time` reaches this
        bool done = false;
        float mixTime = 0, mixLength = 0;  // seconds of the fade from the clip before: those that are over, and all
        bool isOldPoseAdditive = false;    // whether the clip before was put on top of the lower tracks (PuppetClip::adds)
        Values from, fromCover;            // the pose before the clip, and how firmly the track held each value of it, 0 to 1
    };
    // A bone that hangs loosely.
    struct Swing {
        // lag: the degrees between the bone as it is drawn and the rotation that its clip gives; speed: how fast the lag changes, a second.
        // turn, joint: the bone's rotation without the lag, and the position of its joint, both in the last step.
        float lag = 0, speed = 0, turn = 0;
        Vec2 joint;
    };

    void Start(int track, const QueuedClip& act);
    void AdvanceQueue(int track, double seconds);  // plays the track on, and starts each queued clip when it is due
    void AdvanceClip(int track, double seconds);
    void DropEvents(int track);         // NextHappening() will not return the track's remaining events
    void KeepPose(Track& track) const;  // remembers the track's pose, from which the next clip's transition begins
    void Apply(const Track& track);
    void Put(int slot, float value, float cover, bool adds);
    void Pose(float seconds);
    void CatchUp();
    void Place(float seconds);

    // _lastData: the data before SetData(), kept until the next step, because the names in `_happenings` point into it.
    std::shared_ptr<const PuppetData> _data, _lastData;
    std::array<Track, TrackCount> _tracks;
    Values _rest, _pose;  // those of the figure at rest, and those that the clips give it now
    std::vector<Matrix> _boneMatrices;
    std::vector<float> _turn, _alpha;
    std::vector<Swing> _swings;                       // for each bone, how it swings if it hangs loosely
    std::vector<PuppetPart> _partsNow, _partsBefore;  // one for each part of the data, also those not seen
    std::vector<PuppetPart> _shownParts;              // the visible parts, as Parts() has last returned them
    std::vector<PuppetHappening> _happenings;         // what the clips have reported in the last step; NextHappening() returns it
    size_t _nextHappening = 0;
    uint32_t _lastEntryId = 0;  // the id that Play or Queue returned last
    int _skin = -1;
    float _timeScale = 1;
    bool _jumpsToPose = true;  // the next pose is taken at once, without a transition
    int _unseen = 0;           // steps since Parts() was last called
    bool _isBehind = false;    // the clips have moved on, but the figure's pose has not: see CatchUp()
};

}  // namespace engine
