#pragma once
// Asks the operators' server about a gift code. Knows only the player's id, the code and the server's answer, and nothing else of the game.
#include <functional>
#include <string>

#include "engine/task.h"

namespace GiftCodeClient {

ENUM(AuthProvider, FACEBOOK, APPLE, GOOGLE, WINDOWS_DEVICE = 10, MAC_DEVICE, LINUX_DEVICE, ANDROID_DEVICE = 20, IOS_DEVICE = 30, WEB = 40)

// What the server answers. The client itself says only FAIL, INVALID_INPUT_DATA and, for a server that cannot check,
// FEATURE_NOT_IMPLEMENTED.
ENUM(LogicCode, SUCCESS, FAIL, SERVER_ERROR, FEATURE_NOT_IMPLEMENTED, PLAYER_NOT_FOUND, INVALID_INPUT_DATA, NOT_ENOUGH_RESOURCES,
    INVALID_API_VERSION = 20, INVALID_API_SECRET, INVALID_INBOUND_HASH, PERMISSION_NOT_GRANTED = 30, GAME_NOT_FOUND = 40, GAME_NAME_INVALID,
    GROUP_NAME_INVALID, GIFT_CODE_NOT_FOUND = 50, GIFT_CODE_IS_ALREADY_USED, GIFT_CODE_IS_EXPIRED, ALREADY_CLAIMED_OTHER_FROM_SAME_GROUP,
    AUTH_TOKEN_INVALID = 60, SORT_TAG_INVALID = 70, PAGE_INVALID, SEARCH_QUERY_INVALID, SEARCH_TYPE_INVALID, GIFT_CODE_LENGTH_INVALID = 80,
    GIFT_CODE_NUMBER_CREATE_INVALID, GIFT_CODE_GEN_TYPE_INVALID, GIFT_CODE_NUMBER_USAGE_INVALID, GIFT_CODE_PREFIX_INVALID,
    GIFT_CODE_INVALID)

// The paths on the gift server that check a code and claim it.
struct Route {
    static constexpr const char *CHECK_ROUTE = "giftcode/check", *CLAIM_ROUTE = "giftcode/claim";
};

// The gift server's address, and the version, game and secret that requests to it use.
struct GiftCodeOption {
    std::string Host;
    int32_t Port = 0, ApiVersion = 0, GameId = 0;
    std::string SecretKey;
};

struct GiftCodeOutbound {  // a request to the gift server
    AuthProvider Provider = AuthProvider::ANDROID_DEVICE;
    std::string Token, Code;
    int64_t CreateTime;  // by the device's clock, in Unix seconds

    // token: the player's id.
    GiftCodeOutbound(AuthProvider provider, std::string token);
    bool IsValid() const { return !Token.empty() && !Code.empty(); }
    std::string GetSignature(int gameId);  // Code is without blanks and in capitals afterwards
    std::string CreateHash(const std::string& secret, int gameId);
};

// Sends gift codes to the gift server, to check them or to claim what they pay.
class GiftCodeService {
public:
    // Called once for each request, never inside the call that sends it. `data` is what an accepted code pays, as the server wrote it.
    using Callback = std::function<void(int code, const std::string& data)>;
    explicit GiftCodeService(GiftCodeOption option);
    void CheckGiftCode(GiftCodeOutbound outbound, Callback callback) { Send(checkUri, std::move(outbound), std::move(callback)).Forget(); }
    void ClaimGiftCode(GiftCodeOutbound outbound, Callback callback) { Send(claimUri, std::move(outbound), std::move(callback)).Forget(); }

private:
    engine::Task<> Send(std::string uri, GiftCodeOutbound outbound, Callback callback);
    GiftCodeOption _option;
    std::string checkUri, claimUri;
};

}  // namespace GiftCodeClient
