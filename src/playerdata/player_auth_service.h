#pragma once
// The player's account as he sees it: id, name, and the gifts that come once.
#include "economy/big_number.h"
#include "foundation/result_code.h"
#include "playerdata/player_service.h"

struct PlayerAuthCollection : BasePlayerComponent {
    std::string PlayerName;
    bool IsGetSupportGift = false, IsRename = false;
    DESCRIBE(PlayerAuthCollection, (PlayerName, Key("name")), (IsGetSupportGift, Key("is_get_support_gift")), (IsRename, Key("is_rename")))
};

class PlayerAuthService final : public PlayerServiceOf<PlayerAuthCollection> {
public:
    PlayerAuthService() : PlayerServiceOf("player_auth") {}
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    std::string GetPlayerId() { return GetRecord().PlayerId; }
    std::string GetPlayerName() { return GetRecord().PlayerName; }
    bool IsGetSupportGift() { return GetRecord().IsGetSupportGift; }
    bool IsRename() { return GetRecord().IsRename; }
    void GetSupportGift() { GetRecord().IsGetSupportGift = true; }
    void OnRename(const BigNumber& price, const std::string& newName, const std::vector<std::string>& bannedWords, std::function<void(const ResultCode&)> callback) {}
};
