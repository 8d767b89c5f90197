#pragma once
// What the rest of the game does while it starts, besides its services (those stand in player_service.h). A subsystem adds its
// steps in its Register; those of one moment run in the order in which they were added, and each is waited for. From Playing on,
// the steps of a moment start all at once, and nothing waits for them.
//
//   StartGame::At(StartMoment::Play, [] { return Singleton::Of<GameplayModeController>().InitializeActive(); });
#include <functional>

#include "engine/task.h"

// The moments of the start, in their order; only Done may come before Play, and doesn't wait for Online. Each comment says when the moment comes
// and, after the colon, what runs then. Steps before PlayerLoaded must not use the features' services, as the player's records are not loaded yet.
enum class StartMoment {
    ThirdParty,    // the loading screen has appeared: ads, attribution and the like
    PlayerLoaded,  // the player's records are loaded, his services not yet created: the warning about damaged saves
    Services,      // the player's records are loaded; the steps run while his services are being created
    MainMenu,      // the main menu is open: the player's settings for sound and sleep mode take effect
    Play,          // the campaign begins: behind the loading screen, or after the opening story
    Playing,       // the campaign has run for ten frames: the store starts to report purchases, the day's views are queued
    Online,        // the internet can be reached, perhaps long after Playing, and the player has an account
    Done,          // the loading screen has gone, the player plays or is told the story: the tutorials begin
};

// Collects the steps that the features run while the game starts, and runs them at their StartMoment.
struct StartGame {
    using Step = std::function<engine::Task<>()>;
    static void At(StartMoment moment, Step step);
    static engine::Task<> Run(StartMoment moment);
    static void Begin(StartMoment moment);  // starts all steps at once, without waiting; the error of one that fails is logged
    // Starts the campaign: runs the steps of StartMoment::Play and waits for them. Those of Playing and Online follow by themselves.
    static engine::Task<> Play();

    // The opening story (activity_story) plays instead of the campaign while `played` returns false. An empty function counts as true.
    static void SetStoryPlayedCheck(std::function<bool()> played);
    static bool IsPlayStory();  // whether the opening story has been played already

    static bool& HasFailed();  // whether the start has stopped at an error, and the player is asked to try again
};
