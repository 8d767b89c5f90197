#pragma once
// The letter event. While it is open, dungeons also give letters. One of each letter buys a ticket, a ticket a draw from a box of prizes; a
// drawn prize is missing from the box until the next season.
#include "events/letters/event_letter_config_data.h"
#include "events/scheduled_event.h"

// How many of one letter the player has, or how often he has drawn one prize.
struct PlayerLetter {
    int32_t Id = 0, Quantity = 0;
    DESCRIBE(PlayerLetter, (Id, Key("id")), (Quantity, Key("QUANTITY")))
};

// What is saved of the event in which the player collects letters of the alphabet and draws prizes for complete sets.
struct PlayerEventLetterCollection : BasePlayerComponent {
    DateTime SeasonStartTime;
    int32_t Ticket = 0, NumberGacha = 0;                 // the tickets left, and the prizes drawn this season
    std::map<int32_t, PlayerLetter> Letters, ItemGacha;  // by id: the letters that the player has, and the prizes drawn this season
    bool FirstShowEvent = false;                         // whether the page has been opened this season
    PastSeasons Past;

    static int Count(const std::map<int32_t, PlayerLetter>& all, int id);
    static void Add(std::map<int32_t, PlayerLetter>& all, int id, int quantity);
    void OnNewSeason(DateTime time);
    DESCRIBE(PlayerEventLetterCollection, (SeasonStartTime, Key("season_start_time")), (Ticket, Key("ticket")),
        (NumberGacha, Key("number_gacha")), (Letters, Key("letters")), (ItemGacha, Key("item_gacha")), (FirstShowEvent, Key("first_show")),
        (Past, Key("left_seasons")))
};

class EventLetterService final : public ScheduledEvent<PlayerEventLetterCollection, EventLetter::Model::DataCsv::EventLetterConfigData> {
public:
    EventLetterService();
    void Initialize() override { SetUp<EventLetter::Model::DataCsv::EventLetterConfigData>(); }
    ShowNotificationType GetNotificationType() override;

    std::vector<ResourceItem> GetDropLetters();    // the letters found in one fight; nothing while the event is closed
    void OnGetLetter(const ResourceItem& letter);  // adds letters of the alphabet to those that the player has collected
    const std::vector<LetterConfig>& GetLetterConfigs() const { return Config().letters; }
    // How many of this letter of the alphabet the player has.
    int GetLetterQuantity(int id) { return PlayerEventLetterCollection::Count(UpToDateRecord().Letters, id); }
    int GetNumberCanExchange() { return CountCompleteSets(UpToDateRecord()); }  // complete sets of letters
    ResultCode ExchangeTicket();                                                // exchanges all complete sets of letters for tickets
    int GetTicket() { return UpToDateRecord().Ticket; }

    ResultCode GetItemGacha();  // draws a prize for one ticket
    const std::vector<ItemGachaConfig>& GetItemGachaConfigs() const { return Config().prizes; }
    int GetNumberLeft(const ItemGachaConfig& prize) { return CountLeft(UpToDateRecord(), prize); }
    int GetNumberLeft();
    int MaxNumberGacha() const { return Config().maxNumberGacha; }  // how many prizes the full box has
    void FirstShowEvent();                                          // notes that the player has opened the page this season

private:
    void MendRecord(PlayerEventLetterCollection& record) override;
    int CountCompleteSets(const PlayerEventLetterCollection& record) const;
    static int CountLeft(const PlayerEventLetterCollection& record, const ItemGachaConfig& prize);
};
