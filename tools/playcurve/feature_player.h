#pragma once
// What the sensible player does with one feature: a file in players/. It takes part by itself, after those that stand before it in
// the alphabet:
//
//   class PetPlayer : public FeaturePlayer {
//       Task<> Return() override { … }
//       void Spend() override { … }
//   };
//   const RegisterFeaturePlayer<PetPlayer> pets;
//
// There is no screen: he asks the services, as the views do, and buys nothing that a locked feature sells.
#include <functional>
#include <memory>
#include <vector>

#include "engine/game.h"
#include "foundation/singleton.h"
#include "playcurve/person.h"
#include "uikit/notification_service.h"

class FeaturePlayer {
public:
    virtual ~FeaturePlayer() = default;
    inline static const Person* who = nullptr;
    // He has just come back, some times a day: claims what waited and plays what can be played a few times a day. The campaign goes
    // on when he is through.
    virtual engine::Task<> Return() { co_return; }
    // After every wave: buys what is worth most to him, wears the best, claims what is done.
    virtual void Spend() {}
    // How far he has come with it, for the day's line. Empty: nothing to tell.
    virtual std::string Tell() { return {}; }
    // After every thirty days: what of its promises is broken.
    virtual std::vector<std::string> EndMonth() { return {}; }

    using Maker = std::function<std::unique_ptr<FeaturePlayer>()>;
    static std::vector<Maker>& All() {
        static std::vector<Maker> all;
        return all;
    }

protected:
    // How hard he strikes. Power counts health as much as attack, but most bosses beat him by the clock: so attack is what he looks for and
    // what the plan counts.
    static double Strength();
    // Switches the device's network on for as long as this object lives; the rest is played offline.
    struct Online {
        bool& network = static_cast<engine::SimulatedDevice&>(engine::Game::Current().GetDevice()).network;
        Online() { network = true; }
        ~Online() { network = false; }
    };
    // Puts the first owned thing that can go there into each socket with a red dot.
    template <class Things>
    static void FillSockets(Things& things, NotificationType firstSlot, int slots) {
        for (int slot = 0; slot < slots; ++slot) {
            if (Singleton::Of<NotificationService>().CheckCanShowNotification(
                    static_cast<NotificationType>(static_cast<int>(firstSlot) + slot)) != ShowNotificationType::dot)
                continue;
            for (const int id : things.Owned().GetOwned())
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
