#include "uikit/notification_service.h"

#include "engine/object.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "foundation/questions.h"

using enum NotificationType;

// All places that can carry a red dot, each with the place above it, if there is one.
static constexpr NotificationService::Place kPlaces[] = {
    {hero},
    {hero_info, hero},
    {weapon, hero_info},
    {armor, hero_info},
    {hero_change, hero},
    {first_ad_bonus, hero_change, false},
    {mastery, hero},
    {mastery_normal, mastery},
    {mastery_ascension, mastery},
    {relic, hero},
    {trait, hero},
    {skill},
    {skill_slot_1, skill},
    {skill_slot_2, skill},
    {skill_slot_3, skill},
    {skill_slot_4, skill},
    {skill_slot_5, skill},
    {skill_slot_6, skill},
    {skill_enhance, skill},
    {pet},
    {pet_enhance, pet},
    {pet_slot_1, pet},
    {pet_slot_2, pet},
    {pet_slot_3, pet},
    {pet_slot_4, pet},
    {pet_slot_5, pet},
    {item_linking},
    {item_linking_weapon, item_linking},
    {item_linking_skill, item_linking},
    {item_linking_pet, item_linking},
    {shop},
    {shop_summon, shop},
    {shop_limited, shop},
    {events},
    {event_halloween_login_reward, events},
    {event_lunar_new_year, events},
    {event_login, events},
    {event_summon, events},
    {event_letter, events},
    {event_angry_giant, events},
    {event_new_year, events},
    {pass_noti},
    {flame_born_pass, pass_noti},
    {flame_born_pass_reward, flame_born_pass},
    {event_battle_pass, pass_noti},
    {event_battle_pass_reward, event_battle_pass},
    {event_battle_pass_quest, event_battle_pass, false},
    {expedition},
    {expedition_tower, expedition},
    {expedition_alchemy, expedition},
    {mine, expedition},
    {expedition_world_land, expedition},
    {world_land_idle_soul_max, expedition_world_land},
    {artifact_can_equip, expedition_world_land},
    {zodiac, expedition},
    {expand_notification},
    {seven_day_login, expand_notification},
    {mail, expand_notification},
    {leaderboard, expand_notification},
    {daily_quest},
    {roulette},
    {diary},
    {dungeon},
    {booster},
};

std::span<const NotificationService::Place> NotificationService::Places() { return kPlaces; }

namespace {
// Updates the red dots at the end of each frame, after the code that calls PushNotification has run.
class NotificationUpdater : public engine::Component {
protected:
    void LateFrame(float) override { Singleton::Of<NotificationService>().UpdateDots(); }
};
}  // namespace

NotificationService::NotificationService() {
    for (const Place& place : kPlaces) _nodes[static_cast<size_t>(place.type)].place = &place;
    for (const Place& place : kPlaces)
        if (Node* above = Find(place.parent); above && place.lightsParent)
            *std::find(above->below.begin(), above->below.end(), none) = place.type;
    for (const MessageId id :
        {MessageId::select_snapshot_finish, MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change})
        Sub(this, id, [this](const Message&) { MarkAllDotsForUpdate(); });
    Sub(this, MessageId::remove_ads_add_more, [this](const Message&) {
        if (Asked().hasRemovedAds()) MarkAllDotsForUpdate();
    });
}

NotificationService::Node* NotificationService::Find(NotificationType type) {
    const auto at = static_cast<size_t>(type);
    return at < _nodes.size() && _nodes[at].place ? &_nodes[at] : nullptr;
}

void NotificationService::SetTest(NotificationType type, Test test) {
    if (Node* node = Find(type)) node->test = std::move(test);
}

void NotificationService::PushNotification(NotificationType type) {
    for (Node* node = Find(type); node; node = Find(node->place->parent)) node->hasToBePublished = true, _hasAnyNodeToPublish = true;
    if (_hasAnyNodeToPublish) SingleBehaviour::Of<NotificationUpdater>(SingleBehaviour::Lifetime::EveryScenes);
}

void NotificationService::MarkAllDotsForUpdate() {
    for (const Place& place : kPlaces) PushNotification(place.type);
}

ShowNotificationType NotificationService::CheckCanShowNotification(NotificationType type) {
    const bool withoutAds = Asked().hasRemovedAds();
    const Node* node = Find(type);
    return node ? Check(*node, withoutAds) : ShowNotificationType::none;
}

ShowNotificationType NotificationService::Check(const Node& node, bool withoutAds) {
    const auto ad = withoutAds ? ShowNotificationType::dot : ShowNotificationType::ad;
    if (const auto own = node.test ? node.test() : ShowNotificationType::none; own != ShowNotificationType::none)
        return own == ShowNotificationType::ad ? ad : own;
    auto found = ShowNotificationType::none;
    for (const NotificationType below : node.below) {
        if (below == none) break;
        const auto state = Check(*Find(below), withoutAds);
        if (state == ShowNotificationType::dot) return state;
        if (state == ShowNotificationType::ad) found = ad;
    }
    return found;
}

void NotificationService::UpdateDots(NotificationType type) {
    Node* node = Find(type);
    if (!node || !std::exchange(node->hasToBePublished, false)) return;
    Pub(this, type, CheckCanShowNotification(type));
}

void NotificationService::UpdateDots() {
    if (!std::exchange(_hasAnyNodeToPublish, false)) return;
    for (const Place& place : kPlaces) UpdateDots(place.type);
}
