#pragma once
// Plays one feature for the simulated player. Each feature has a class of its own in players/, which registers itself. They run in the order of
// their files' names:
//
//   class PetPlayer : public FeaturePlayer {
//       Task<> ClaimAndPlay() override { … }
//       void SpendAndEquip() override { … }
//   };
//   const RegisterFeaturePlayer<PetPlayer> pets;
//
// There is no screen: these classes call the services, as the views do, and buy nothing that a locked feature sells.
#include <functional>
#include <memory>
#include <vector>

#include "engine/game.h"
#include "foundation/singleton.h"
#include "playcurve/person.h"
#include "uikit/notification_service.h"

// Base of the classes that each play one feature for the simulated player.
class FeaturePlayer {
public:
    virtual ~FeaturePlayer() = default;

    // The kind of player that is simulated.
    inline static const Person* person = nullptr;
    // Runs when the player opens the game, some times a day, before the campaign goes on: claims what has waited and plays what is limited to a few
    // times a day.
    virtual engine::Task<> ClaimAndPlay() { co_return; }
    // Runs after every wave: buys what is worth most to the player, equips the best and claims what is done.
    virtual void SpendAndEquip() {}
    // How far the player has come in this feature, for the line that is printed each day. Empty: prints nothing.
    virtual std::string DescribeProgress() { return {}; }
    // Runs after every thirty days. Returns a sentence for each goal of the game's balance that the feature has missed in that time.
    virtual std::vector<std::string> FindMissedMonthlyGoals() { return {}; }

    using Maker = std::function<std::unique_ptr<FeaturePlayer>()>;
    static std::vector<Maker>& All() {
        static std::vector<Maker> all;
        return all;
    }

protected:
    // How hard the hero strikes, whatever his health is. Tells more than his power, which counts health as much as attack: most fights
    // against a boss are lost because time runs out.
    static double Strength();
    // Switches the device's network on for as long as this object lives; the rest is played offline.
    struct OnlineScope {
        // Whether the simulated device is online.
        bool& network = static_cast<engine::SimulatedDevice&>(engine::Game::Current().GetDevice()).network;
        OnlineScope() { network = true; }
        ~OnlineScope() { network = false; }
    };
    // Puts the first owned thing that can go there into each socket with a red dot.
    template <class Things>
    static void FillSockets(Things& things, NotificationType firstSlotRedDot, int slots) {
        for (int slot = 0; slot < slots; ++slot) {
            if (Singleton::Of<NotificationService>().CheckCanShowNotification(
                    static_cast<NotificationType>(static_cast<int>(firstSlotRedDot) + slot)) != ShowNotificationType::dot)
                continue;
            for (const int id : things.Ladder().GetOwned())
                if (things.TryQuickEquip(id).IsSuccess()) break;
        }
    }
    // Plays on until the condition holds. False if it doesn't within so many seconds of game time.
    static engine::Task<bool> Until(std::function<bool()> holds, double seconds) {
        engine::Game& game = engine::Game::Current();
        for (const double end = game.ScaledNow() + seconds; !holds();) {
            if (game.ScaledNow() > end) co_return false;
            co_await engine::NextFrame(game.Forever());
        }
        co_return true;
    }
};

template <class Player>
struct RegisterFeaturePlayer {
    RegisterFeaturePlayer() {
        FeaturePlayer::All().push_back([] { return std::make_unique<Player>(); });
    }
};
