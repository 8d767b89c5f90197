#include "social/giftcode/gift_code_claim_service.h"

#include <algorithm>
#include <cmath>

#include "campaign/campaign_helper.h"
#include "campaign/campaign_service.h"
#include "economy/resource_service.h"
#include "engine/saved_tree.h"
#include "events/event_service.h"
#include "foundation/file_trouble.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/utility_game.h"
#include "outside/local_settings.h"
#include "playerdata/player_auth_service.h"
#include "shop/purchases/iap_service.h"
#include "start/account/login_service.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

// Whether the game can give out this item. Adds to `draws` how many things are drawn for it one by one.
static bool CanGiveItem(const GiftCodeItem& item, double& draws) {
    const ResourceItemCsv2 one{static_cast<ResourceType>(item.resourceType), item.resourceId, 1};
    if (engine::EnumName(one.resourceType).empty() || !std::isfinite(item.resourceValue) || item.resourceValue < 1) return false;
    // All rewards but money are counted with GetValueInInteger(), which loses the billions.
    if (one.resourceType != ResourceType::money && item.resourceValue >= 1e9) return false;
    if (!ResourceService::CanGive(one) || ResourceService::IsBenefitOfPack(one.resourceType)) return false;
    const auto given = ResourceService::GetRewardConverted({one.ToResourceItem()});
    if (given.empty()) return false;
    if (given.front().ResourceType != one.resourceType)
        for (const ResourceItem& drawn : given) draws += item.resourceValue * drawn.ResourceBigNumber.GetValueInDouble();
    return true;
}

std::optional<GiftCodeMessage> GiftCodeMessage::Read(const std::string& data, std::string* wrong) {
    engine::Value tree;
    GiftCodeMessage message;
    std::string first;
    const auto find = [&first](const std::string& what) {
        if (first.empty()) first = what;
    };
    if (!engine::ParseJson(data, tree) || !tree.IsMap()) find(data);
    engine::LoadValue(message, tree, engine::Store::Cloud, find);
    if (message.CampaignStageReward != 0 && !CampaignHelper::IsStage(message.CampaignStageReward)) find("campaign");
    constexpr double kMaxDraws = 100'000;  // for all items of a gift together: a billion draws would freeze the game
    double draws = 0;
    for (const GiftCodeItem& item : message.Rewards)
        if (!CanGiveItem(item, draws) || draws > kMaxDraws) find(engine::WriteJson(engine::ToValue(item, engine::Store::Cloud)));
    if (first.empty()) return message;
    LogHelper::LogWarning("a gift code pays what cannot be read: " + data);
    if (wrong) *wrong = first;
    return std::nullopt;
}

// Checks what a line of gift_codes.txt pays. Returns the first thing in it that the game does not know; empty if there is none.
static std::string FindMistake(const std::string& pays) {
    std::string wrong;
    const auto message = GiftCodeMessage::Read(pays, &wrong);
    if (!message) return wrong;
    if (!message->HasPack()) return message->IAPPack;
    engine::Value tree;
    engine::ParseJson(pays, tree);
    const auto unknown = engine::UnknownNames(engine::TypeOf<GiftCodeMessage>(), tree);
    return unknown.empty() ? std::string() : unknown.front();
}

bool GiftCodeMessage::HasPack() const {
    const IAPProductCsv* product = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(IAPPack);
    return IAPPack.empty() || (product && IAPConfirmService::CanGrant(product->gameProductType));
}

bool GiftCodeMessage::HasLetterEventRewards() const {
    return std::ranges::any_of(
        Rewards, [](const GiftCodeItem& item) { return item.resourceType == static_cast<int>(ResourceType::event_letter_letter); });
}

GiftCodeClaimService::GiftCodeClaimService() {
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<GiftCode::GiftCodeConfigData>();
    if (!table.giftCodeApi.empty()) _giftCodeConfig = table.giftCodeApi.back();
    const auto set = [](GiftCode::GiftCodeAPICsv& config, const std::string& key, const std::string& value) {
        const engine::Field* field = GiftCode::GiftCodeAPICsv::Describe().Find(key);
        return !field ? key : engine::ParseText(field->type(), field->access(&config), value) ? std::string() : value;
    };
    outside::SetLineCheck("gift_server.txt", [set](const std::string& key, const std::string& value) {
        GiftCode::GiftCodeAPICsv tried;
        return key == "apiPort" && !outside::IsNumber(value, 1, 65535) ? value : set(tried, key, value);
    });
    outside::SetLineCheck("gift_codes.txt", [](const std::string&, const std::string& pays) { return FindMistake(pays); });
    for (const auto& [key, value] : outside::ReadSettings("gift_server.txt")) set(_giftCodeConfig, key, value);
}

Task<ResultCode> GiftCodeClaimService::ClaimGiftCode(std::string giftCode) {
    if (giftCode.empty()) co_return LogicCode::GIFT_CODE_IS_EMPTY;
    if (giftCode == _giftCodeConfig.cheatGiftCode) {
        PlayerService::ChangeCheatStatus();
        LogHelper::LoadReporter().Forget();
        UIService::ShowToastNotification(PlayerService::IsCheating() ? "Cheat ACTIVE" : "Cheat NOT ACTIVE");
        co_return LogicCode::SUCCESS;
    }
    if (giftCode == _giftCodeConfig.turnOffUiGiftCode) {
        Pub(this, MessageId::turn_off_hub_ui);
        co_return LogicCode::SUCCESS;
    }
    if (!UtilityGame::CheckInternetConnection()) co_return LogicCode::NEED_CONNECT_INTERNET;
    std::string player = PlayerService::Of<PlayerAuthService>().GetPlayerId();
    if (player.empty()) {  // the player began without a network and is not signed in yet
        co_await Singleton::Of<LoginService>().Login(AuthMethod::LOGIN_GUEST);
        player = PlayerSaveLoadService::CurrentPlayerId();
    }
    const auto& open = Packs().GiftClaims();
    if (const auto known = std::ranges::find(open, giftCode, &GiftClaim::Code); known != open.end())
        co_return Send(*known, true), LogicCode::SUCCESS;
    GiftCodeClient::GiftCodeOutbound request(GetDefaultAuthProvider(), player);
    request.Code = giftCode;
    const GiftClaim claim{giftCode, request.Token, request.CreateTime};
    Server().CheckGiftCode(std::move(request),
        [claim](int code, const std::string& data) { Singleton::Of<GiftCodeClaimService>().OnCheckGiftCode(code, data, claim); });
    co_return LogicCode::SUCCESS;
}

GiftCodeClient::GiftCodeService& GiftCodeClaimService::Server() {
    if (!_giftCodeService)
        _giftCodeService.emplace(GiftCodeClient::GiftCodeOption{_giftCodeConfig.apiHost, _giftCodeConfig.apiPort,
            _giftCodeConfig.apiVersion, _giftCodeConfig.gameId, _giftCodeConfig.apiSecretKey});
    return *_giftCodeService;
}

// Claims the code if the player can take what it pays. Some servers can't tell that beforehand: then the code is claimed without this check.
void GiftCodeClaimService::OnCheckGiftCode(int logicCode, const std::string& giftCodeData, const GiftClaim& claim) {
    if (logicCode == static_cast<int>(GiftCodeClient::LogicCode::FEATURE_NOT_IMPLEMENTED)) logicCode = 0;
    if (logicCode != 0) return OnClaimGiftCode(logicCode, giftCodeData, claim.Code);
    if (!giftCodeData.empty()) {
        const auto message = GiftCodeMessage::Read(giftCodeData);
        if (!message || !message->HasPack()) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::GIFT_CODE_REWARD_IS_EMPTY));
        // Letters given between two seasons would be lost when the next one begins: the code stays unused until then.
        if (message->HasLetterEventRewards() && !EventService::IsEventOpen(EventType::event_letter))
            return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::EVENT_NOT_ACTIVE));
    }
    auto& open = Packs().GiftClaims();
    if (std::ranges::find(open, claim.Code, &GiftClaim::Code) != open.end()) return;  // the button was tapped twice
    open.push_back(claim);
    Packs().SavePlayerCollection();
    if (!ShopService::SaveToDiskNow() && !PlayerService::IsCheating()) {
        std::erase_if(open, [&](const GiftClaim& one) { return one.Code == claim.Code; });
        return UIService::ShowToastNotification(GetSaveTroubleText());
    }
    Send(claim, true);
}

void GiftCodeClaimService::Send(const GiftClaim& claim, bool isAsked) {
    GiftCodeClient::GiftCodeOutbound request(GetDefaultAuthProvider(), claim.Player);
    request.Code = claim.Code;
    request.CreateTime = claim.CreateTime;
    Server().ClaimGiftCode(std::move(request), [claim, isAsked](int code, const std::string& data) {
        using enum GiftCodeClient::LogicCode;
        const bool isAnswered = code != static_cast<int>(FAIL) && code != static_cast<int>(SERVER_ERROR);
        if (isAnswered && std::erase_if(Packs().GiftClaims(), [&](const GiftClaim& one) { return one.Code == claim.Code; }) == 0)
            return;  // an answer to an earlier request has closed this claim already
        if (code == 0) Packs().ReceivedGifts().push_back(claim.Code);
        if (isAnswered) Packs().SavePlayerCollection();
        if (isAsked || code == 0) Singleton::Of<GiftCodeClaimService>().OnClaimGiftCode(code, data, claim.Code);
    });
}

void GiftCodeClaimService::FinishClaims() {
    for (const GiftClaim& claim : Packs().GiftClaims()) Send(claim, false);
}

void GiftCodeClaimService::OnClaimGiftCode(int logicCode, const std::string& giftCodeData, const std::string& giftCode) {
    if (logicCode != 0)
        return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("gift_code_error_" + std::to_string(logicCode)));
    if (const auto message = GiftCodeMessage::Read(giftCodeData)) AddGiftCodeReward(*message, giftCode);
    else UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::GIFT_CODE_REWARD_IS_EMPTY));
}

void GiftCodeClaimService::AddGiftCodeReward(const GiftCodeMessage& rewardData, const std::string& giftCode) {
    if (rewardData.CampaignStageReward != 0) PlayerService::Of<CampaignService>().CheatState(rewardData.CampaignStageReward);
    auto rewards = ResourceService::GetRewardConverted(rewardData.GetRewards());
    for (ResourceItem& item : rewards)  // the hero of the hero pack has no id if the player owns all heroes of that pack
        if (item.ResourceType == ResourceType::hero && item.ResourceId <= 0) item = Packs().GetGemsInsteadOfHero();
    // Adds up equal rewards, because the game would stand still while it opens a page with a row for each of a thousand pets.
    rewards = ResourceService::CombineResources(rewards);
    if (!rewards.empty()) {
        ResourceService::AddAll(rewards, EarnSource::gift_code, giftCode);
        UIService::ShowRewards(rewards);
    }
    if (!rewardData.IAPPack.empty()) Singleton::Of<IAPService>().GiftCodeIAPPack(rewardData.IAPPack);
    ShopService::SaveToDiskNow();  // the server gives each gift only once
}

// ---------------------------------------------------------------- where a code is typed

Task<> ModalGiftCode::Initialize(Args) {
    inputField->Set("");
    claimBtn->onClick = [this] { Claim().Forget(); };
    return {};
}

Task<> ModalGiftCode::Claim() {
    std::string code = inputField->Get();
    if (code.empty()) co_return;
    const size_t from = code.find_first_not_of(" \t\r\n"), to = code.find_last_not_of(" \t\r\n");
    code = from == code.npos ? "" : code.substr(from, to - from + 1);
    for (char& c : code)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    const Ref<ModalGiftCode> self = this;
    const ResultCode result = co_await Singleton::Of<GiftCodeClaimService>().ClaimGiftCode(code);
    if (!result.IsSuccess()) co_return UIService::ShowLogicCodePopup(result.LogicCode);
    if (self) inputField->Set("");
}
