#pragma once
// The tree of red dots. Each place that can carry one has its line here; the feature that knows whether something waits there gives
// the place a test, in its Register:
//
//   Singleton::Of<NotificationService>().SetTest(
//       NotificationType::skill_enhance, [] { return Dot(PlayerService::Of<SkillService>().CanEnhanceAll()); });
//
// and calls PushNotification whenever the data behind the test has changed. A place whose own test finds nothing, or that has none, shows the
// dot of the places below it. A push only marks the place and those above it; the tests run once, at the end of the frame, or when UpdateDots is
// called before.
#include <array>
#include <functional>
#include <span>

#include "engine/describe.h"

ENUM(NotificationType, none, daily_quest, weapon, armor, hero_info, hero, skill, pet, roulette, diary, event_battle_pass,
    event_battle_pass_reward, event_battle_pass_quest, item_linking, item_linking_weapon, item_linking_skill, item_linking_pet, expedition,
    expedition_tower, expedition_alchemy, dungeon, hero_change, skill_slot_1, skill_slot_2, skill_slot_3, skill_slot_4, skill_slot_5,
    skill_slot_6, skill_enhance, pet_enhance, pet_slot_1, pet_slot_2, pet_slot_3, pet_slot_4, pet_slot_5, booster, shop, shop_summon,
    shop_limited, mail, mastery, mastery_normal, mastery_ascension, event_halloween_login_reward, events, mine,
    world_land_idle_soul_max = 47, expedition_world_land, zodiac, event_new_year, event_lunar_new_year, first_ad_bonus,
    enhance_hero_notification, event_login, artifact_can_equip, event_summon, event_letter, leaderboard, event_angry_giant, relic, trait,
    tavern, tavern_contract, flame_born_pass, flame_born_pass_reward, pass_noti, seven_day_login, expand_notification)

ENUM(ShowNotificationType, none, dot, ad)  // ad: the player has to watch an ad to get what the dot announces

inline ShowNotificationType Dot(bool isWaiting) { return isWaiting ? ShowNotificationType::dot : ShowNotificationType::none; }

// Decides which places of the interface show a red dot, and publishes the changes.
class NotificationService {
public:
    using Test = std::function<ShowNotificationType()>;  // returns which dot, if any, a place has to show now
    struct Place {
        NotificationType type = NotificationType::none, parent = NotificationType::none;
        bool lightsParent = true;  // false: its own dot never lights the place above it
    };
    static std::span<const Place> Places();  // all places that can carry a red dot

    NotificationService();
    void SetTest(NotificationType type, Test test);  // sets the function that tells which dot the place has to show
    void PushNotification(NotificationType type);    // has the dot of this place, and of those above it, worked out anew
    ShowNotificationType CheckCanShowNotification(NotificationType type);  // which dot the place has to show now
    // Publishes the state of one dot, or of all dots. Leaves out dots that PushNotification has not marked since they were last published.
    void UpdateDots(NotificationType type);
    void UpdateDots();

private:
    struct Node {
        const Place* place = nullptr;
        Test test;  // tells which dot the place needs; empty: the place only shows the dots of the places below it
        std::array<NotificationType, 8> below{};  // the places whose dots this place shows, too
        bool hasToBePublished = false;            // whether the next UpdateDots() publishes the state of the dot
    };
    Node* Find(NotificationType type);
    ShowNotificationType Check(const Node& node, bool withoutAds);
    void MarkAllDotsForUpdate();
    std::array<Node, 69> _nodes;        // by NotificationType
    bool _hasAnyNodeToPublish = false;  // whether hasToBePublished is set in any node
};
