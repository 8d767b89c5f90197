#pragma once
#include <functional>

#include "analytics/sources.h"
#include "economy/resource_item.h"
#include "playerdata/payment.h"

// Gives rewards to the player. The feature that keeps a kind of thing calls SetOwner once, in its Register function. From then on it gets every
// reward of that kind.
//
//   ResourceService::SetOwner(ResourceType::pet, [](const ResourceItem& pet) { PlayerService::Of<PetService>().OnEarn(...); });
//
// Chests and random rewards are opened first: whoever pays rewards calls GetRewardConverted once, and then grants and shows that list.
//
// A grant that needs an owner and has none is refused and logged as an error, and so is a chest that was never opened. Some kinds need no
// owner, such as the extras of a pass: the feature that sells them gives them out itself, and passes them here only to have them reported.
struct ResourceService {
    using Owner = std::function<void(const ResourceItem&)>;
    using PaymentAwareOwner = std::function<void(const ResourceItem&, const Payment&)>;  // gives out a reward, and is told how it was paid
    using Converter = std::function<std::vector<ResourceItem>(const ResourceItem&)>;  // returns what the player gets from a random reward
    static void SetOwner(ResourceType kind, Owner owner);  // sets the function that gives the player rewards of this kind
    // Sets the function that gives the player rewards of this kind, if that function has to know the payment, too.
    static void SetPaymentAwareOwner(ResourceType kind, PaymentAwareOwner owner);
    static void SetOwner(MoneyType money, Owner owner);  // for a money type that a feature keeps itself
    // Sets the function that turns rewards of a random kind, such as chests, into what the player gets from them.
    static void SetConverter(ResourceType kind, Converter converter);
    // Whether the reward exists and a feature has set an owner or a converter for its kind. Also true for the benefits of a pack, which need
    // neither: the feature that sells the pack gives them out itself.
    static bool CanGive(const ResourceItemCsv2& reward);
    // Whether a reward of this kind is an advantage that a pack or the membership brings, such as larger storage, and not a thing.
    static bool IsBenefitOfPack(ResourceType kind);

    static void Add(const ResourceItem& reward, EarnSource source, std::string_view sourceId,
        ResourceFromType from = ResourceFromType::normal, bool pushTracking = true);
    static void AddMoney(MoneyType money, const BigNumber& value, EarnSource source, std::string_view sourceId,
        ResourceFromType from = ResourceFromType::normal);
    static void AddAll(const std::vector<ResourceItem>& rewards, EarnSource source, std::string_view sourceId,
        ResourceFromType from = ResourceFromType::normal, const Payment& payment = {});

    // Adds up the amounts of the same thing. The result has the order in which the things first appear in `resources`.
    static std::vector<ResourceItem> CombineResources(const std::vector<ResourceItem>& resources);
    // Replaces each chest and random reward by what the player gets from it.
    static std::vector<ResourceItem> GetRewardConverted(const std::vector<ResourceItem>& rawRewards);
    static ResourceItem VerifyOneRandomItem(const ResourceItem& item, int quantity);  // draws an item; item.ResourceId is its rarity
    static bool IsGem(const ResourceItem& item);
    static std::vector<ResourceItem> GetCustomizeRewards(int groupId);  // the rewards of a group, of which the player picks one
};
