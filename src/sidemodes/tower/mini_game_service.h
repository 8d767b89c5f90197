#pragma once
#include "economy/money_type.h"
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/view.h"
#include "playerdata/player_service.h"
#include "sidemodes/tower/player_mini_game.h"
#include "uikit/ad_limit.h"

// The rewards of an automatic run (AutoOpen) or of a single floor.
struct AutoRewardData {
    int oldFloor = 0, currentFloor = 0;
    std::vector<ResourceItem> rewards;
    Action onClose;
};

// The fly tower: floor upon floor of 36 patches of fog. Under them lie things, and somewhere the chest; a player who has opened it may
// climb. Tools clear the fog: a torch one patch, a magic wand a row and a column, a light sphere all around. Taps, the script of the first
// floors and automatic runs take the same four steps: Clear, ClaimAllRewardsOpened, ClaimChestReward, UnlockNewRoom. Both claims return
// what was granted, ready to be shown.
class MiniGameService final : public PlayerServiceOf<PlayerMiniGameCollection>, public IUpdateRealTime {
public:
    MiniGameService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    const MiniGame::MiniGameConfigData& Config() const { return *_data; }

    // ---- the floor
    int GetFloor() { return GetRecord().NewFloor; }
    MiniGameRoomType GetCurrentRoomType() { return GetRecord().RoomType; }
    const PlayerMiniGameWeb* GetWeb(Array2DIndex index) { return GetRecord().MiniGameWebs.Find(index.ToString()); }  // a patch of fog
    // Whether the patch of fog at this place has been cleared.
    bool IsOpenWeb(Array2DIndex index) {
        const auto* web = GetWeb(index);
        return web && web->IsOpened;
    }
    const std::vector<Array2DIndex>& GetIndexesOwnChest() { return GetRecord().Chest.WebsOwnChest; }  // the cells on which the chest lies
    // The patches of fog that the player has cleared in all.
    int GetNumberDestroyFog() { return GetRecord().NumberDestroyFog; }
    // Whether the player is on one of the first floors, which follow the tutorial's script.
    bool IsOnScriptedFloor() { return GetRecord().CanPlayTutorial && GetFloor() <= MiniGameConstant::LEVEL_TUTORIAL; }
    bool IsShowTutorial() { return GetRecord().IsShowTutorial; }  // whether the player has seen the instructions
    void SetShowTutorial();                                       // notes that the player has seen the instructions
    void SetLevelMiniGame(int level);                             // for developers: changes the floor

    // ---- clearing
    static constexpr MoneyType TOOLS[] = {MoneyType::mini_game_torch, MoneyType::mini_game_magic_wand, MoneyType::mini_game_light_sphere};
    bool IsEnoughMoney(MoneyType tool);  // whether the player has one of this tool
    // The patches that a tool reaches when it is used on `from`, cleared or not.
    static std::vector<Array2DIndex> Reach(MoneyType tool, Array2DIndex from);
    bool CanClear(const std::vector<Array2DIndex>& indexes);  // whether fog lies on any of these patches
    // A tool that finds nothing to clear is not used up. `pubEvent` false: the caller publishes the number of cleared patches itself.
    ResultCode Clear(MoneyType tool, Array2DIndex from, std::vector<Array2DIndex>& cleared, bool pubEvent = true);
    bool CanClaimRewards();  // whether a reward on a patch without fog, or the uncovered chest, waits to be claimed
    std::vector<ResourceItem> ClaimAllRewardsOpened();   // gives the rewards that lie on patches without fog, and returns them
    static ResourceItem WithBonus(ResourceItem reward);  // adds the player's bonus if the reward is ore

    // ---- the chest and the gate that stands in its place afterwards
    bool IsUnLockChest();  // whether all fog over the chest has been cleared
    bool IsClaimedRewardChest() { return !GetIndexesOwnChest().empty() && GetRecord().Chest.IsClaimedRewardChest; }
    RarityEnum GetChestGrade() { return GetRecord().Chest.ChestGrade; }
    RarityEnum GetChestStartGrade();               // the grade before the first turn of the key
    const std::deque<bool>& GenerateRandomBool();  // whether each turn of the key makes the chest better; drawn once for each chest
    std::vector<ResourceItem> ClaimChestReward();
    // Everything granted on this floor since the game was started.
    const std::vector<ResourceItem>& ClaimedRewards() const { return _claimedRewards; }
    bool UnlockNewRoom();  // climbs to the next floor; false while the gate is closed

    // ---- torches. They come back with time, up to a limit
    int GetMaxKey();                     // the number of torches up to which new ones come with time
    Duration GetKeyRegenTime();          // how long a new torch takes
    bool IsRegenKey();                   // whether time will bring the player another torch: he has fewer than GetMaxKey()
    Duration GetRemainTimeToRegenKey();  // until the next torch comes
    void CheckRegenKey();                // adds the torches that have come back with time
    AdLimit TorchAds() { return {_data->maxNumberWatchAdsTorch, GetRecord().NumberOfWatchAd}; }
    bool CanWatchAd() { return !TorchAds().IsUsedUp(); }
    int GetTorchAdReward() const { return _data->torchAdRewards; }
    // Shows an ad and pays torches for it. The callback is told whether the player has watched the ad.
    void HandleOnWatchAds(std::function<void(bool)> callback);

    // ---- automatic runs: one torch after the other, floor after floor, until no torch is left, StopAutoMode is called or `life` ends.
    // Rewards are granted and counted at once.
    engine::Task<AutoRewardData> AutoOpen(
        engine::Life& life, std::function<void(const std::vector<Array2DIndex>&)> onOpened, Action onUnlockNewRoom);
    void StopAutoMode() { _canAutoMode = false; }

    // ---- prizes for floors
    // The last prize that has been reached (or the first of all, if none has been), and the next one.
    std::pair<ProgressReward, ProgressReward> GetMileStone();
    bool IsClaimedProgressReward(int floor) { return GetRecord().ProgressRewardsClaimed >= floor; }
    bool CanClaimProgressReward(int floor) { return floor <= GetFloor() && !IsClaimedProgressReward(floor); }
    std::vector<ResourceItem> ClaimProgressRewards(int floor);  // also claims the unclaimed prizes of lower floors

    bool GetNotification();

private:
    void OnNewDay() override { TorchAds().BeginDay(); }
    void FillNewRecord(PlayerMiniGameCollection& record) override;
    void MendRecord(PlayerMiniGameCollection& record) override;
    // Whether the saved floor can be played on. False if a part of it is missing or wrong, such as its chest: then it has to be made anew.
    bool CanBePlayed(const PlayerMiniGameCollection& record) const;
    void GenerateFloor(PlayerMiniGameCollection& record, int floor);
    std::vector<Array2DIndex> CalculateWebsOwnChest(int chestSize);  // picks a random place for the chest; returns the patches over it
    // Puts what the next step of a tutorial floor's script names, a reward or the chest, under the patch of fog that is being cleared.
    void ApplyScriptStep(PlayerMiniGameWeb& web);
    std::string GetFloorIdForAnalytics();  // for reports: the floor's number, plus 1000 times the number of the room's type
    std::vector<ResourceItem> Grant(const std::vector<ResourceItem>& found);
    void CheckRegisterUpdateTime();
    void PushNotification();  // updates the red dot of the tower
    std::optional<Array2DIndex> NextPatchToOpen();
    static std::vector<ResourceItem> SortRewards(std::vector<ResourceItem> rewards);

    struct Run;
    const MiniGame::MiniGameConfigData* _data = nullptr;
    std::vector<ResourceItem> _claimedRewards;       // on the present floor
    float _deltaTime = 0;                            // seconds since CheckRegenKey was last called
    bool _isRegister = false, _canAutoMode = false;  // whether UpdateRealTime is being called, and whether an automatic run goes on
};
