#include "engine/puppet/puppet_player.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

namespace engine {
namespace {

std::shared_ptr<const PuppetData> Read(const std::map<std::string, std::string>& files) {
    return PuppetData::Load("doll.puppet", [&](const std::filesystem::path& file) { return files.at(file.string()); });
}

const char Figure[] = R"(sheet doll
bone body  all  0 10
bone head  body 0 60
bone tail  body -20 20 late 0.15
bone blade body 20 30 hidden
draw tail body head blade face@head=calm
skin plain
skin gold gold/ calm=mask
)";

std::shared_ptr<const PuppetData> Doll(const std::string& clips) { return Read({{"doll.puppet", Figure + clips}}); }

// Takes the events that have happened since the last call, e.g. "1 hit" or "1 attack ends".
std::vector<std::string> TakeEvents(PuppetPlayer& player) {
    std::vector<std::string> heard;
    while (const auto h = player.NextHappening())
        heard.push_back(
            h->kind == PuppetHappening::Event ? fmt::format("{} {}", h->track, h->name) : fmt::format("{} {} ends", h->track, h->clip));
    return heard;
}

PuppetPart Part(PuppetPlayer& player, std::string_view sprite) {
    for (const PuppetPart& part : player.Parts())
        if (player.Data()->Sprites()[part.sprite] == sprite) return part;
    return {.sprite = -1};
}

float DegreesOfBone(PuppetPlayer& player, std::string_view bone) {
    const Matrix m = player.Where(bone);
    return std::atan2(m.b, m.a) * 57.29578f;
}

using Lines = std::vector<std::string>;

TEST(Puppet, StandsAsItIsDrawn) {
    PuppetPlayer player(Doll(""));
    Lines seen;
    for (const PuppetPart& part : player.Parts())
        seen.push_back(fmt::format("{} {} {}", player.Data()->Sprites()[part.sprite], part.matrix.x, part.matrix.y));
    EXPECT_EQ(seen, (Lines{"tail -20 20", "body 0 10", "head 0 60", "calm 0 60"}));
}

TEST(Puppet, WhatHangsOnAFoldIsTurnedOverWithIt) {
    PuppetPlayer player(Doll("clip die 1\n1 body fold -1\n"));
    player.Play(1, "die", false);
    player.Advance(1);
    EXPECT_FLOAT_EQ(player.Where("head").y, -40);  // as far below the crease as it was above
    EXPECT_FLOAT_EQ(Part(player, "head").matrix.d, -1);
    EXPECT_FLOAT_EQ(Part(player, "head").matrix.a, 1);
}

TEST(Puppet, EveryEventIsHeardOnceWhateverTheStep) {
    const auto data = Doll("clip combo 0.5\n0.5 event d\n0 event a\n0.2 event b\n0.2 event c\n");
    for (const float step : {0.001f, 0.02f, 0.0333f, 0.1f, 0.5f, 3.f}) {
        PuppetPlayer once(data), round(data);
        const uint32_t entry = once.Play(1, "combo", false);
        round.Play(1, "combo", true);
        Lines heard;
        int rounds = 0;
        for (float time = 0; time < 2.99f; time += step) {
            once.Advance(step);
            while (const auto h = once.NextHappening()) {
                EXPECT_EQ(h->entry, entry);
                heard.emplace_back(h->kind == PuppetHappening::Event ? h->name : "end");
            }
            round.Advance(step);
            for (const std::string& line : TakeEvents(round)) rounds += line == "1 b";
        }
        EXPECT_EQ(heard, (Lines{"a", "b", "c", "d", "end"})) << step;
        EXPECT_EQ(rounds, 6) << step;
    }
}

TEST(Puppet, AReplacedClipFallsSilent) {
    PuppetPlayer player(Doll("clip attack 0.5\n0.1 event hit\n0.2 event again\nclip die 0.2\n0.2 event fall\n"));
    player.Play(1, "attack", false);
    player.Play(2, "attack", false);
    player.Advance(1);
    // The first hit kills: neither the second one nor the end of the attack may reach the listener.
    EXPECT_EQ(player.NextHappening()->name, "hit");
    const uint32_t die = player.Play(1, "die", false);
    EXPECT_EQ(TakeEvents(player), (Lines{"2 hit", "2 again", "2 attack ends"}));
    player.Advance(0.3f);
    EXPECT_EQ(TakeEvents(player), (Lines{"1 fall", "1 die ends"}));
    EXPECT_TRUE(player.IsPlaying(1, "die") && player.IsDone(1) && player.Entry(1) == die);
    EXPECT_EQ(player.Play(1, "dance", false), 0u);
    EXPECT_TRUE(player.IsPlaying(1, "die"));
}

TEST(Puppet, QueuedClipsFollowOnTheVeryMoment) {
    const auto data = Doll("clip hurt 0.3\n0.1 event ow\nclip idle 1 loop\n0.5 event breath\n");
    PuppetPlayer player(data);
    player.Play(1, "hurt", false);
    player.Queue(1, "idle", true);
    player.Advance(0.85f);  // the end of the first clip is blended with the second
    EXPECT_EQ(TakeEvents(player), (Lines{"1 ow", "1 hurt ends", "1 breath"}));
    EXPECT_TRUE(player.IsPlaying(1, "idle"));
    player.Queue(1, "hurt", false);  // a loop is left at the end of its round
    player.Advance(0.4f);
    EXPECT_TRUE(player.IsPlaying(1, "idle"));
    player.Advance(0.1f);
    EXPECT_TRUE(player.IsPlaying(1, "hurt"));

    player.Play(2, "hurt", false);
    player.QueueFade(2, 0.2f, 0.01f);
    player.Advance(0.25f);
    EXPECT_EQ(player.PlayingClip(2), "");
}

TEST(Puppet, LeadsOverFromTheOldPose) {
    PuppetPlayer player(Doll("clip up 1\n0 head 40\nclip down 1\n0 head -40\nclip still 1\n"));
    player.Play(1, "up", false);
    player.Advance(0.01f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 40, 0.01);  // the first clip has no earlier pose to blend from
    player.Play(1, "down", false, 0.2f);
    player.Advance(0.1f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 0, 0.01);
    player.Play(1, "still", false, 0.2f);  // interrupts the transition halfway: the new one starts from the pose reached
    player.Advance(0.05f);
    EXPECT_LT(std::abs(DegreesOfBone(player, "head")), 0.01);
    player.Play(1, "up", false, 0);
    player.Advance(0.01f);
    player.Fade(1, 0.2f);
    player.Advance(0.1f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 20, 0.01);
    player.Play(1, "up", false, 0);
    player.Advance(0.01f);
    player.ShowRestPose();
    EXPECT_EQ(DegreesOfBone(player, "head"), 0);
    // After ShowRestPose() no old pose is blended in: a fighter that is used again must not rise from its death.
    player.Play(1, "down", false, 0.2f);
    player.Advance(0.01f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), -40, 0.01);
}

TEST(Puppet, HigherTracksTakeOverOrAdd) {
    PuppetPlayer player(Doll("clip idle 1 loop\n0 head 10, body 5\nclip look 1\n0 head 30\nclip hurt 1 add\n0 head -4, head sx 1.5\n"));
    player.Play(1, "idle", true);
    player.Play(2, "hurt", false);
    player.Advance(0.1f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 11, 0.01);
    EXPECT_NEAR(Part(player, "head").matrix.a / player.Where("head").a, 1.5, 0.001);
    player.Play(2, "look", false, 0);
    player.Advance(0.1f);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 35, 0.01);
}

TEST(Puppet, LoopsMeetOverTheirEnd) {
    PuppetPlayer player(Doll("clip run 1 loop\n0.25 linear head 10\n0.75 linear head -10\nbody like head 0.5\nwave all y 4 times 2\n"));
    player.Play(1, "run", true);
    player.Advance(1e-4f);
    EXPECT_NEAR(DegreesOfBone(player, "head") - DegreesOfBone(player, "body"), 0, 0.1);
    player.Advance(0.125f);
    EXPECT_NEAR(DegreesOfBone(player, "body"), -5, 0.1);
    EXPECT_NEAR(DegreesOfBone(player, "head"), 0, 0.1);
    EXPECT_NEAR(player.Where("all").y, 4, 0.01);
    player.Advance(0.5f);
    EXPECT_NEAR(player.Where("all").y, 4, 0.01);
}

TEST(Puppet, SkinsAndSwapsChangeTheDrawings) {
    PuppetPlayer player(Doll("clip attack 1\n0.2 face = shout, blade alpha 1 step\n0.5 rest step\n"));
    player.Play(1, "attack", false);
    player.Advance(0.3f);
    EXPECT_GE(Part(player, "shout").sprite, 0);
    EXPECT_GE(Part(player, "blade").sprite, 0);
    EXPECT_FALSE(player.SetSkin("silver"));
    EXPECT_TRUE(player.SetSkin("gold"));
    EXPECT_GE(Part(player, "gold/shout").sprite, 0);
    player.Advance(0.3f);
    EXPECT_GE(Part(player, "mask").sprite, 0);
    EXPECT_EQ(Part(player, "gold/blade").sprite, -1);
}

TEST(Puppet, LateBonesSwingAfterAndSettle) {
    PuppetPlayer player(Doll("clip lean 5\n0 body 0\n0.1 linear body 40, all x 30\n"));
    player.Play(1, "lean", false);
    for (int i = 0; i < 5; ++i) player.Advance(0.02f);
    const float behind = DegreesOfBone(player, "tail");
    EXPECT_GT(behind, -60);
    EXPECT_LT(behind, 20);
    float furthest = 0;
    for (int i = 0; i < 150; ++i) {
        player.Advance(0.02f);
        player.Parts();  // asking for the parts makes the puppet move them
        furthest = std::max(furthest, DegreesOfBone(player, "tail"));
    }
    EXPECT_GT(furthest, 41);  // the tail swings beyond the 40 degrees at which it comes to rest
    EXPECT_NEAR(DegreesOfBone(player, "tail"), 40, 0.1);
}

// A puppet that is not painted only advances its clips. It still reports every event in time, and has the right pose when it is painted again.
TEST(Puppet, TakesItsPoseWhenSomebodyLooksAgain) {
    const auto data =
        Doll("clip lean 1\n0 body 0\n1 linear body 50, face = shout\nclip hop 2 loop\n0 all y 0\n1 linear all y 100, event up\n");
    PuppetPlayer watched(data), alone(data);
    Lines heard[2];
    for (int i = 0; i < 90; ++i) {
        int who = 0;
        for (PuppetPlayer* player : {&watched, &alone}) {
            if (i == 0) player->Play(0, "hop", true);
            if (i == 40) player->Play(1, "lean", false, 2);
            player->Advance(0.02f);
            for (const std::string& line : TakeEvents(*player)) heard[who].push_back(fmt::format("{} {}", i, line));
            ++who;
        }
        watched.Parts();
    }
    EXPECT_FALSE(heard[0].empty());
    EXPECT_EQ(heard[0], heard[1]);
    for (const std::string_view bone : {"head", "body"}) {
        EXPECT_FLOAT_EQ(alone.Where(bone).y, watched.Where(bone).y);
        EXPECT_FLOAT_EQ(DegreesOfBone(alone, bone), DegreesOfBone(watched, bone));
    }
    EXPECT_EQ(alone.Parts(0)[0].matrix.y, alone.Parts(1)[0].matrix.y);  // no blending from the pose in which it was last painted
}

TEST(Puppet, FreezesAndChangesItsFigureWhileListenersSpeak) {
    PuppetPlayer player(Doll("clip attack 0.5\n0.1 head 30, event hit\n0.2 event again\n"));
    player.Play(1, "attack", false);
    player.SetTimeScale(0);
    player.Advance(1);
    EXPECT_TRUE(TakeEvents(player).empty());
    player.SetTimeScale(2);
    player.Advance(0.125f);
    const auto hit = player.NextHappening();
    player.SetData(Read({{"doll.puppet", "sheet other\nbone only all 0 0\ndraw only\n"}}));
    EXPECT_EQ(hit->name, "hit");
    EXPECT_TRUE(TakeEvents(player).empty());
    EXPECT_EQ(player.PlayingClip(1), "");
    player.Advance(0.1f);
    EXPECT_EQ(player.Parts().size(), 1u);
    player.SetData(nullptr);
    player.Advance(0.1f);
    EXPECT_TRUE(player.Parts().empty());
}

TEST(Puppet, BlendsTheLastTwoSteps) {
    PuppetPlayer player(Doll("clip run 1 loop\n0 linear all x 0\n0.5 linear all x 50\n"));
    player.Play(1, "run", true);
    player.Advance(0.1f);
    player.Advance(0.1f);
    EXPECT_NEAR(player.Parts(0.5f)[1].matrix.x, 15, 0.001);
}

TEST(Puppet, WhatItHasItselfCountsMoreThanWhatItIncludes) {
    const auto data = Read({{"doll.puppet", "include biped.moves\nsheet doll\nbone body all 0 10\ndraw body\nclip run 1 loop\n0 body 1\n"},
        {"biped.moves", "clip run 2 loop\n0 body 2\nclip idle 3 loop\n0 wing 4, body 5, face = shut\n"}});
    EXPECT_EQ(data->FindClip("run")->length, 1);
    EXPECT_EQ(data->FindClip("idle")->channels.size(), 1u);
}

TEST(Puppet, ErrorsNameFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"bone wing arm 0 0", "doll.puppet:9: \"wing\" hangs on \"arm\""},
        {"bone body all 0 0", "doll.puppet:9: there is another \"body\" in line 2"},
        {"dance", "doll.puppet:9: what is \"dance\"?"},
        {"draw ear", "doll.puppet:9: there is no bone \"ear\""},
        {"clip run", "doll.puppet:9: the clip's length is missing"},
        {"clip run 1\n0.5 head 3\n1.4 head 2", "doll.puppet:11: 1.4 s lies outside the clip"},
        {"clip run 1\n0.5 head 3\n0.5 head 2", "doll.puppet:11: this moves twice at the same time"},
        {"clip run 1\n0.5 head 3 body 4", "doll.puppet:10: a comma is missing before \"body\""},
        {"clip run 1\n0.5 hat 3", "doll.puppet:10: there is no bone \"hat\""},
        {"clip run 1\n0.5 head z 3", "doll.puppet:10: a bone has no \"z\""},
        {"clip run 1\nwave head 3", "doll.puppet:10: only a loop has waves"},
        {"clip run 1\n0 all squash 0", "doll.puppet:10: nothing can be squashed to 0"},
        {"tint head red", "doll.puppet:9: \"red\" is no colour"},
        {"include doll.puppet", "does a file include itself?"},
    };
    for (const auto& [line, expected] : cases) {
        try {
            Doll(line);
            ADD_FAILURE() << line << " is accepted";
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(expected), std::string::npos) << error.what();
        }
    }
}

// Every puppet of the game can be read, and its sheet has all that it shows.
TEST(Puppet, AllPuppetsFindTheirDrawings) {
    const std::filesystem::path assets = SOURCE_DIR "/assets";
    for (const auto& entry : std::filesystem::directory_iterator(assets / "puppets")) {
        if (entry.path().extension() != ".puppet") continue;
        std::shared_ptr<const PuppetData> data;
        ASSERT_NO_THROW(data = PuppetData::Load(entry.path())) << entry.path();
        std::set<std::string> drawn;
        const auto folder = assets / "art" / data->Sheet();
        ASSERT_TRUE(std::filesystem::is_directory(folder)) << entry.path() << ": no sheet " << data->Sheet();
        for (const auto& sheet : std::filesystem::directory_iterator(folder)) {
            if (sheet.path().extension() != ".svg") continue;
            std::ostringstream text;
            text << std::ifstream(sheet.path()).rdbuf();
            const std::string svg = text.str();
            Lines variants, names;
            static const std::regex variant("<variant name=\"([^\"]+)\""), sprite("data-sprite=\"([^\"]+)\"");
            for (std::sregex_iterator i(svg.begin(), svg.end(), variant), end; i != end; ++i) variants.push_back((*i)[1].str() + "/");
            for (std::sregex_iterator i(svg.begin(), svg.end(), sprite), end; i != end; ++i) names.push_back((*i)[1]);
            if (variants.empty()) variants.emplace_back();
            for (const std::string& v : variants)
                for (const std::string& name : names) drawn.insert(v + name);
        }
        for (const std::string& name : data->NeededSprites())
            EXPECT_TRUE(drawn.contains(name)) << entry.path() << ": no drawing \"" << name << "\" in " << folder;
    }
}

// The attack clips of all pets have the same length and hit at the same moment. A pet with an earlier hit would strike more often.
TEST(Puppet, EveryPetStrikesInTheSameTime) {
    for (int id = 1; id <= 21; ++id) {
        const auto data =
            PuppetData::Load(std::filesystem::path(SOURCE_DIR "/assets/puppets") / ("spine_pet_" + std::to_string(id) + ".puppet"));
        const PuppetClip* const attack = data->FindClip("attack");
        ASSERT_TRUE(attack && data->FindClip("idle") && data->FindClip("run")) << id;
        EXPECT_FLOAT_EQ(attack->length, 0.35f) << id;
        ASSERT_EQ(attack->events.size(), 1u) << id;
        EXPECT_FLOAT_EQ(attack->events[0].time, 0.15f) << id;
    }
}

// A dying foe folds up. Seen from the edge it would be a dotted line, so it has to be invisible by then.
TEST(Puppet, NoFoeIsLeftOnTheFloorAsALine) {
    for (const auto& entry : std::filesystem::directory_iterator(SOURCE_DIR "/assets/puppets")) {
        if (!entry.path().filename().string().starts_with("character_spine_e")) continue;
        PuppetPlayer player(PuppetData::Load(entry.path()));
        ASSERT_TRUE(player.Play(0, "die", false, 0)) << entry.path();
        const auto seen = [&player] {
            float most = 0;
            for (const PuppetPart& part : player.Parts(1)) most = std::max(most, part.color.a);
            return most;
        };
        for (float thin = 1; !player.IsDone(0); player.Advance(1 / 60.0f)) {
            thin = player.Where("all").d;
            if (thin < 0.25f) EXPECT_LT(seen(), 0.4f) << entry.path().filename() << " is folded to " << thin;
        }
        EXPECT_EQ(seen(), 0) << entry.path().filename();
    }
}

}  // namespace
}  // namespace engine
