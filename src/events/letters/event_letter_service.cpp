#include "events/letters/event_letter_service.h"

#include <algorithm>

#include "economy/resource_service.h"

using Record = PlayerEventLetterCollection;

void EventLetter::Model::DataCsv::EventLetterConfigData::Convert() {
    FillMap(itemGachaConfigs, prizes, &ItemGachaConfig::id);
    FillMap(letterConfigs, letters, &LetterConfig::id);
    if (!constants.empty()) constantConfig = constants.front();
    for (const ItemGachaConfig& prize : prizes) maxNumberGacha += prize.numberInPool;
}

int Record::Count(const std::map<int32_t, PlayerLetter>& all, int id) {
    const auto found = all.find(id);
    return found == all.end() ? 0 : found->second.Quantity;
}

void Record::Add(std::map<int32_t, PlayerLetter>& all, int id, int quantity) {
    all[id].Id = id;
    all[id].Quantity += quantity;
}

void Record::OnNewSeason(DateTime time) {
    SeasonStartTime = time;
    Ticket = NumberGacha = 0;
    Letters.clear();
    ItemGacha.clear();
    FirstShowEvent = false;
}

EventLetterService::EventLetterService() : ScheduledEvent(EventType::event_letter, "player_event_letter") {}

void EventLetterService::MendRecord(Record& record) {
    Mend(record.Ticket);
    for (auto* all : {&record.Letters, &record.ItemGacha}) {
        RekeyById(*all, &PlayerLetter::Id);
        for (auto& [id, held] : *all) Mend(held.Quantity);
    }
}

// ---------------------------------------------------------------- letters

std::vector<ResourceItem> EventLetterService::GetDropLetters() {
    const auto& letters = Config().letters;
    if (!IsOpen() || letters.empty()) return {};
    engine::Random& chance = engine::Game::Current().GetRandom();
    std::vector<ResourceItem> found;
    for (int left = chance.Range(Config().constantConfig.minDropNumberLetter, Config().constantConfig.maxDropNumberLetter + 1); left > 0;
         --left)
        found.emplace_back(ResourceType::event_letter_letter, chance.Pick(letters).id, 1);
    return ResourceService::CombineResources(found);
}

void EventLetterService::OnGetLetter(const ResourceItem& letter) {
    Record::Add(UpToDateRecord().Letters, letter.ResourceId, letter.ResourceBigNumber.GetValueInInteger());
    SavePlayerCollection();
    PushNotification();
}

int EventLetterService::CountCompleteSets(const Record& record) const {
    int words = Config().letters.empty() ? 0 : INT32_MAX;
    for (const LetterConfig& letter : Config().letters) words = std::min(words, Record::Count(record.Letters, letter.id));
    return std::max(words, 0);
}

ResultCode EventLetterService::ExchangeTicket() {
    Record& record = UpToDateRecord();
    const int words = CountCompleteSets(record);
    if (words <= 0) return LogicCode::NOT_ENOUGH_RESOURCES;
    record.Ticket += words;
    for (const LetterConfig& letter : Config().letters) record.Letters[letter.id].Quantity -= words;
    UIService::ShowReward({ResourceType::event_letter_ticket, 0, words});
    SavePlayerCollection();
    PushNotification();
    return LogicCode::SUCCESS;
}

void EventLetterService::FirstShowEvent() {
    if (std::exchange(UpToDateRecord().FirstShowEvent, true)) return;
    SavePlayerCollection();
    PushNotification();
}

ShowNotificationType EventLetterService::GetNotificationType() {
    const Record& record = GetRecord();
    return Dot(!IsOfThisSeason() || !record.FirstShowEvent || CountCompleteSets(record) > 0);
}

// ---------------------------------------------------------------- the box

// How many of a prize are left in the box. Not below 0, as the table may have been changed to fewer than the player has drawn.
int EventLetterService::CountLeft(const Record& record, const ItemGachaConfig& prize) {
    return std::max(prize.numberInPool - Record::Count(record.ItemGacha, prize.id), 0);
}

int EventLetterService::GetNumberLeft() {
    int left = 0;
    for (const ItemGachaConfig& prize : Config().prizes) left += GetNumberLeft(prize);
    return left;
}

ResultCode EventLetterService::GetItemGacha() {
    Record& record = UpToDateRecord();
    std::vector<float> left;
    for (const ItemGachaConfig& prize : Config().prizes)
        left.push_back(prize.rewards.empty() ? 0 : static_cast<float>(CountLeft(record, prize)));
    const int drawn = engine::Game::Current().GetRandom().PickByWeight(left);
    if (drawn < 0) return LogicCode::EVENT_LETTER_GET_ALL_ITEM_GACHA;
    if (record.Ticket <= 0) return LogicCode::NOT_ENOUGH_RESOURCES;
    const ItemGachaConfig& prize = Config().prizes[static_cast<size_t>(drawn)];
    const auto rewards = ResourceService::GetRewardConverted({prize.rewards.front().ToResourceItem()});
    --record.Ticket;
    ++record.NumberGacha;
    Record::Add(record.ItemGacha, prize.id, 1);
    ResourceService::AddAll(rewards, EarnSource::event_letter, "gacha");
    SavePlayerCollection();
    UIService::ShowRewards(rewards);
    Pub(this, MessageId::event_letter_on_gacha);
    return LogicCode::SUCCESS;
}
