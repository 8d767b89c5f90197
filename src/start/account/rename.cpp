// The parts of PlayerAuthService that cost or give money: renaming the player, and the gift from the support.
#include <algorithm>

#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_auth_service.h"

// Gives the player the gems for his first visit to the support's web page.
void PlayerAuthService::GetSupportGift() {
    GetRecord().IsGetSupportGift = true;
    const ResourceItem reward{MoneyType::gem, BigNumber(UnitType::normal, 500)};
    ResourceService::Add(reward, EarnSource::support, "1");
    SavePlayerCollection();
    UIService::ShowReward(reward);
}

// The length of a name as phones' keyboards count it: a letter beyond the first 65536 of Unicode counts as two.
static int LengthInUtf16(std::string_view text) {
    int length = 0;
    for (const char c : text) length += (c & 0xc0) != 0x80 ? (c & 0xf8) == 0xf0 ? 2 : 1 : 0;
    return length;
}

// Whether the name has nothing but blanks, of any script.
static bool IsBlank(std::string_view name) {
    static constexpr std::string_view kBlanks[] = {" ", "\t", "\r", "\n", "\u00a0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003",
        "\u2004", "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200a", "\u200b", "\u2028", "\u2029", "\u202f", "\u205f", "\u3000"};
    while (!name.empty()) {
        const auto* blank =
            std::find_if(std::begin(kBlanks), std::end(kBlanks), [name](std::string_view b) { return name.starts_with(b); });
        if (blank == std::end(kBlanks)) return false;
        name.remove_prefix(blank->size());
    }
    return true;
}

static bool IsNameValid(const std::string& name) {
    const int length = LengthInUtf16(name);
    return length >= 4 && length <= 12 && !IsBlank(name);
}

static std::string LowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    return text;
}

// Makes a text show as it was typed: an empty tag behind each < keeps that from beginning a tag of its own.
static std::string WithoutMarkup(std::string text) {
    constexpr std::string_view nothing = "<b></b>";
    for (size_t at = 0; (at = text.find('<', at)) != text.npos; at += 1 + nothing.size()) text.insert(at + 1, nothing);
    return text;
}

// Asks the player to confirm the new name, then takes the gems and saves that name.
void PlayerAuthService::OnRename(
    const BigNumber& price, std::string newName, const std::vector<std::string>& bannedWords, Callback callback) {
    const auto refuse = [&callback](LogicCode code) {
        if (callback) callback(code);
    };
    if (!IsNameValid(newName)) return refuse(LogicCode::NAME_IS_INVALID);
    const std::string lower = LowerCase(newName);
    for (const std::string& word : bannedWords)
        if (!word.empty() && lower.find(word) != lower.npos) return refuse(LogicCode::NAME_CONTAIN_BANNED_WORD);
    if (!PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gem, price)) return refuse(LogicCode::NOT_ENOUGH_RESOURCES);
    const std::string question = WithoutMarkup(newName) + "\n\n " + LocalizeService::GetLocalizedString("confirm_rename");
    UIService::OpenModalPopupConfirm([this, price, newName, callback] { ConfirmRename(price, newName, callback); }, question,
        LocalizeService::GetLocalizedString("ok"), LocalizeService::GetLocalizedString("cancel"))
        .Forget();
}

// Takes the gems and saves the new name, which the player has confirmed.
void PlayerAuthService::ConfirmRename(const BigNumber& price, const std::string& newName, const Callback& callback) {
    auto& money = PlayerService::Of<MoneyService>();
    const bool paid = money.IsHaveEnoughMoney(MoneyType::gem, price);  // the gems may have been spent meanwhile
    if (paid) {
        money.SubMoney(MoneyType::gem, price, SpendSource::rename, "rename");
        GetRecord().PlayerName = newName;
        GetRecord().IsRename = true;
        SavePlayerCollection();
    }
    if (callback) callback(paid ? LogicCode::SUCCESS : LogicCode::NOT_ENOUGH_RESOURCES);
    if (paid) Pub(this, MessageId::on_rename);
}
