#include "uikit/modal_select_customize_reward.h"

#include "economy_test.h"

extern const ModalType modal_select_customize_reward;

class RewardChoice : public EconomyTest {
protected:
    void SetUp() override { ScreenNavigatorLauncher::Launch(); }
    void Open(const std::vector<ResourceItem>& pool) {
        const SelectRewardData data{pool, [this](const ResourceItem& item) { _chosen.push_back(item.GetKeyCheckSame()); }};
        UIService::OpenModalAsync(modal_select_customize_reward, {data}).Forget();
        _game.Play(1);
    }
    // All components of class T in the open modal.
    template <class T>
    std::vector<T*> All() {
        std::vector<T*> found;
        _game.Find("modal_select_customize_reward")->GetAllBelow<T>(found, false);
        return found;
    }
    std::vector<std::string> _chosen;
};

TEST_F(RewardChoice, StandsInABlockForEachKindAndIsGivenOnce) {
    Open({{ResourceType::gear_weapon, 1, 1}, {ResourceType::money, 1, 300}, {ResourceType::gear_weapon, 2, 1}});
    ASSERT_EQ(All<ContentByResource>().size(), 2u);
    EXPECT_EQ(All<ContentByResource>()[0]->title->Get(), "Weapons");
    const auto tiles = All<CustomizeRewardSelectItem>();
    ASSERT_EQ(tiles.size(), 3u);
    const auto& confirm = _game.Find<ModalSelectCustomizeReward>("modal_select_customize_reward")->confirmBtn;
    EXPECT_FALSE(confirm->IsInteractable());

    tiles[0]->itemReward->OnClickedPreviewBtn();
    tiles[1]->itemReward->OnClickedPreviewBtn();
    EXPECT_FALSE(tiles[0]->selectedObj->IsActive());
    EXPECT_TRUE(tiles[1]->selectedObj->IsActive());
    confirm->onClick();
    confirm->onClick();
    _game.Play(1);
    EXPECT_EQ(_chosen, std::vector<std::string>{"gear_weapon_2"});
    EXPECT_FALSE(_game.IsShown("modal_select_customize_reward"));
}

TEST_F(RewardChoice, ClosingItChoosesNothing) {
    Open({{ResourceType::money, 1, 300}});
    All<CustomizeRewardSelectItem>()[0]->OnClickSelect();
    _game.Back();
    _game.Play(1);
    EXPECT_TRUE(_chosen.empty());
}
