#pragma once
// The gift codes that players type in. The game itself handles two codes: one switches developer mode, one hides the home screen's menus. For
// all others the operators' server says what they pay.
#include "economy/resource_item.h"
#include "foundation/result_code.h"
#include "foundation/ui/ui_service.h"
#include "shop/packs/shop_service.h"
#include "social/giftcode/gift_code_client.h"
#include "uikit/buttons.h"

namespace GiftCode {

struct GiftCodeAPICsv {
    std::string apiHost;
    int32_t apiPort = 0, apiVersion = 0;
    std::string apiSecretKey;
    int32_t gameId = 0;
    // The code that switches developer mode on or off, and the one that hides the buttons of the home screen. Empty: there is none.
    std::string cheatGiftCode, turnOffUiGiftCode;
    DESCRIBE(GiftCodeAPICsv, apiHost, apiPort, apiVersion, apiSecretKey, gameId, cheatGiftCode, turnOffUiGiftCode)
};

// The settings of the gift server. Of several rows the last one counts. The operators may replace any of its values in gift_server.txt, and
// secrets stand only there.
struct GiftCodeConfigData {
    std::vector<GiftCodeAPICsv> giftCodeApi;
    DESCRIBE(GiftCodeConfigData, giftCodeApi)
};

}  // namespace GiftCode

struct GiftCodeItem {
    int32_t resourceType = 0, resourceId = 0;
    double resourceValue = 0;  // how many
    ResourceItem ToResourceItem() const {
        return {static_cast<ResourceType>(resourceType), resourceId, BigNumber(UnitType::normal, resourceValue)};
    }
    DESCRIBE(GiftCodeItem, (resourceType, Key("type")), (resourceId, Key("id")), (resourceValue, Key("number")))
};

// What an accepted code pays.
struct GiftCodeMessage {
    int32_t CampaignStageReward = 0;  // the campaign stage to which the player is moved; 0: none
    std::string IAPPack;              // id of a product sold for money that the code gives for free; empty: none
    std::vector<GiftCodeItem> Rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(Rewards); }
    // None if `data` cannot be read or pays something that the game does not have. `wrong` gets the first such thing.
    static std::optional<GiftCodeMessage> Read(const std::string& data, std::string* wrong = nullptr);
    bool HasLetterEventRewards() const;
    bool HasPack() const;  // whether IAPPack can be given out; true if it is empty
    DESCRIBE(GiftCodeMessage, (CampaignStageReward, Key("campaign")), (IAPPack, Key("iap_pack")), (Rewards, Key("items")))
};

// Claims gift codes. First the server is asked what a code pays, then it is told to mark the code as used. From then on until the gift is
// saved the claim stays open in the player's record, and is sent again at the next start.
class GiftCodeClaimService {
public:
    GiftCodeClaimService();
    // Success: the code was handled or is on its way. What the server says comes later, as a toast or as rewards.
    Task<ResultCode> ClaimGiftCode(std::string giftCode);
    void FinishClaims();  // sends the open claims again
    // Handles the server's answer: gives the player the gift in `giftCodeData` if `logicCode` is 0, and else shows the error.
    void OnClaimGiftCode(int logicCode, const std::string& giftCodeData, const std::string& giftCode);
    void AddGiftCodeReward(const GiftCodeMessage& rewardData, const std::string& giftCode);  // gives the player the code's gifts
    static GiftCodeClient::AuthProvider GetDefaultAuthProvider() { return GiftCodeClient::AuthProvider::ANDROID_DEVICE; }

private:
    GiftCodeClient::GiftCodeService& Server();
    // Called with the server's answer to the question what a code pays. Claims the code if the player can take that.
    void OnCheckGiftCode(int logicCode, const std::string& giftCodeData, const GiftClaim& claim);
    void Send(const GiftClaim& claim, bool isAsked);
    GiftCode::GiftCodeAPICsv _giftCodeConfig;
    std::optional<GiftCodeClient::GiftCodeService> _giftCodeService;
};

class ModalGiftCode : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<engine::TextInput> inputField;
    Ref<BaseButtonUI> claimBtn;
    DESCRIBE(ModalGiftCode, inputField, claimBtn)

private:
    Task<> Claim();
};
