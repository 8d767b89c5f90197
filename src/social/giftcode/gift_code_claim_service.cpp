#include "social/giftcode/gift_code_claim_service.h"

#include <cmath>

#include "campaign/campaign_helper.h"
#include "campaign/campaign_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/utility_game.h"
#include "outside/local_settings.h"
#include "playerdata/player_auth_service.h"
#include "shop/purchases/iap_service.h"
#include "start/account/login_service.h"

bool GiftCodeMessage::IsSound() const {
    if (CampaignStageReward != 0 && !CampaignHelper::IsStage(CampaignStageReward)) return false;
    for (const GiftCodeItem& item : Rewards) {
        const std::string_view kind = engine::EnumName(static_cast<ResourceType>(item.resourceType));
        const bool isThere = static_cast<ResourceType>(item.resourceType) != ResourceType::money ||
                             !engine::EnumName(static_cast<MoneyType>(item.resourceId)).empty();
        if (kind.empty() || !isThere || !std::isfinite(item.resourceValue) || item.resourceValue <= 0) return false;
        if (!ResourceService::CanGive({static_cast<ResourceType>(item.resourceType), item.resourceId, 1})) return false;
    }
    return true;
}

GiftCodeClaimService::GiftCodeClaimService() {
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<GiftCode::GiftCodeConfigData>();
    if (!table.giftCodeApi.empty()) _giftCodeConfig = table.giftCodeApi.back();
    const outside::Settings settings = outside::ReadSettings("gift_server.txt");
    for (const engine::Field& field : GiftCode::GiftCodeAPICsv::Describe().Fields())
        if (const auto set = settings.find(field.name); set != settings.end())
            engine::ParseText(field.type(), field.access(&_giftCodeConfig), set->second);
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
    if (!_giftCodeService)
        _giftCodeService.emplace(GiftCodeClient::GiftCodeOption{_giftCodeConfig.apiHost, _giftCodeConfig.apiPort,
            _giftCodeConfig.apiVersion, _giftCodeConfig.gameId, _giftCodeConfig.apiSecretKey});
    PlayerAuthService& player = PlayerService::Of<PlayerAuthService>();
    if (player.GetPlayerId().empty()) co_await Singleton::Of<LoginService>().Login(AuthMethod::LOGIN_GUEST);
    GiftCodeClient::GiftCodeOutbound request(GetDefaultAuthProvider(), player.GetPlayerId());
    request.Code = giftCode;
    _giftCodeService->ClaimGiftCode(std::move(request),
        [giftCode](int code, const std::string& data) { Singleton::Of<GiftCodeClaimService>().OnClaimGiftCode(code, data, giftCode); });
    co_return LogicCode::SUCCESS;
}

void GiftCodeClaimService::OnClaimGiftCode(int logicCode, const std::string& giftCodeData, const std::string& giftCode) {
    if (logicCode != 0)
        return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("gift_code_error_" + std::to_string(logicCode)));
    engine::Value data;
    GiftCodeMessage message;
    bool isReadable = engine::ParseJson(giftCodeData, data) && data.IsMap();
    if (isReadable) engine::LoadValue(message, data, engine::Store::Cloud, [&](const std::string&) { isReadable = false; });
    if (!isReadable || !message.IsSound()) {
        LogHelper::LogWarning("a gift code pays what cannot be read: " + giftCodeData);
        return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::GIFT_CODE_REWARD_IS_EMPTY));
    }
    AddGiftCodeReward(message, giftCode);
}

void GiftCodeClaimService::AddGiftCodeReward(const GiftCodeMessage& rewardData, const std::string& giftCode) {
    if (rewardData.CampaignStageReward != 0) PlayerService::Of<CampaignService>().CheatState(rewardData.CampaignStageReward);
    if (const auto rewards = ResourceService::GetRewardConverted(rewardData.GetRewards()); !rewards.empty()) {
        ResourceService::AddAll(rewards, EarnSource::gift_code, giftCode);
        UIService::ShowRewards(rewards, true, false, false);
    }
    if (!rewardData.IAPPack.empty()) Singleton::Of<IAPService>().GiftCodeIAPPack(rewardData.IAPPack);
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(false);  // the server gives it only once
}

// ---------------------------------------------------------------- where it is typed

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
