#pragma once
// Views of rewards: the cell of one reward, lists of cells, a list that stays until the player closes it, and a short one that fades away by
// itself.
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"
#include "foundation/ui/ui_service.h"
#include "uikit/purse.h"

// A special card inside the cell of a reward, as skills and heroes have. The feature that owns them implements it.
class RewardCard {
public:
    virtual ~RewardCard() = default;
    virtual void ShowReward(int resourceId) = 0;
};

// The cell of one reward: its frame, icon and amount.
class ModuleUiItemReward : public engine::Component {
public:
    Ref<Image> holderImage, icon, iconType;  // iconType: marks a weapon or an armour
    Ref<Text> valueTxt;
    Ref<RewardCard> skillElement, heroItem;
    Ref<engine::Button> onClickPreviewBtn;
    DESCRIBE(ModuleUiItemReward, (holderImage, Optional), icon, (iconType, Optional), (valueTxt, Optional), (skillElement, Optional),
        (heroItem, Optional), (onClickPreviewBtn, Optional))

    virtual void InitData(const ::ResourceItem& resourceItem, bool isShowPreview = false, bool previewHeroBp = false,
        bool previewHeroFlameBornPass = false, bool showAllValues = false);
    void SetOnClick(Action onClick) { _onClickItem = std::move(onClick); }
    // Whether a tap on the cell opens a preview of the reward.
    void SetPreview(bool value) { _isShowPreview = value; }
    virtual void OnClickedPreviewBtn();  // a tap on the cell: runs the action of SetOnClick, then opens the preview if it is on
    const ::ResourceItem& ResourceItem() const { return _item; }

protected:
    void Created() override;
    virtual void LoadValue();
    virtual void LoadHolderImage();  // shows the frame for this kind of reward
    virtual void LoadHolderRarity(RarityEnum rarity);
    virtual void LoadIconType();  // shows the small icon that stands for the reward's type, if there is one
    ::ResourceItem _item;
    bool _showAllValues = false;  // whether the amount is written in full instead of in short, such as 12.5A

private:
    // Whether a tap opens a preview, and whether that is the one of the season's pass (Bp) or of the flame's pass.
    bool _isShowPreview = false, _previewHeroBp = false, _previewHeroFlameBornPass = false;
    Action _onClickItem;
    std::string _usualHolderSprite;  // the frame around a reward that has no frame of its own
};

// The amount as a cell shows it: in full for gems and with showAllValues, otherwise in short; "∞" for -1, nothing for a lasting advantage.
std::string RewardAmountText(const ResourceItem& item, bool showAllValues);

// Shows rewards in a list of cells, which are filled anew each time. They are copies of itemRewardSample, which stays hidden.
class ModuleShowItemRewards : public engine::Component {
public:
    Ref<ModuleUiItemReward> itemRewardSample;  // hidden; copied for each reward
    Ref<Object> contentRect;
    DESCRIBE(ModuleShowItemRewards, itemRewardSample, contentRect)
    void InitData(const std::vector<ResourceItem>& rewards, bool isShowPreview = false, bool showAllValues = false);
    void ClearItems();
    const std::vector<Ref<ModuleUiItemReward>>& Items() const { return items; }

private:
    std::vector<Ref<ModuleUiItemReward>> items;
};

// Shows rewards as a list until the player closes it; also used as a preview of rewards that can be got. Arguments: the rewards, and
// optionally a text that says why the player gets them.
class ModalShowRewardUI : public Modal {
public:
    Ref<ModuleShowItemRewards> moduleShowItemRewards;
    Ref<ScrollView> scrollRect;
    Ref<Text> why;                 // says why the player gets the rewards
    int32_t rewardThreshold = 20;  // the list can be scrolled when it has more rewards than this
    bool isPreview = false;
    DESCRIBE(ModalShowRewardUI, moduleShowItemRewards, scrollRect, (why, Optional), rewardThreshold, isPreview)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    Task<> WillPopExit(Args args) override;
    void DidPopExit(Args args) override;

private:
    std::unique_ptr<MoneyHiddenFromCounters> _moneyHiddenFromCounters;  // keeps the new money off the counters until it flies there
    double _since = 0;                                                  // when the list began to unfold, in seconds of unscaled game time
};

class ActivityShowRewardUI : public Activity {
public:
    Ref<ModuleShowItemRewards> moduleShowItemRewards;
    Ref<ScrollView> scrollRect;
    DESCRIBE(ActivityShowRewardUI, moduleShowItemRewards, scrollRect)
    Task<> Initialize(Args args) override;
    Task<> WillHide(Args args) override;
    void DidHide(Args args) override;
    void OnClick(const engine::PointerEvent& e) override;  // a tap anywhere closes it

private:
    std::unique_ptr<MoneyHiddenFromCounters> _moneyHiddenFromCounters;
};

class ModalShowRewardRouletteUI : public Modal {
public:
    Ref<ModuleUiItemReward> _rewardUi;
    DESCRIBE(ModalShowRewardRouletteUI, _rewardUi)
    Task<> Initialize(Args args) override;
};

// The reward beside a quest.
class QuestRewardUI : public engine::Component {
public:
    engine::Color _nomalColor{1, 235 / 255.f, 4 / 255.f, 1}, _canReceiveColor;  // colours of the amount
    std::string _spriteCanClaim, _spriteNormal;
    Ref<Image> _holder, _icon;  // _holder: the frame around the icon
    Ref<Text> _quantity;
    Ref<engine::Button> _onClickPreviewBtn;
    DESCRIBE(QuestRewardUI, _nomalColor, _canReceiveColor, _spriteCanClaim, _spriteNormal, _holder, _icon, _quantity,
        (_onClickPreviewBtn, Optional))
    void SetData(const ResourceItem& reward, bool canReceive);
    void UpdateData(bool canReceive);

protected:
    void Created() override;

private:
    ResourceItem _resourceItem;
};

// A short list of rewards. It appears, stays a moment, rises and fades.
class ShortItemReward : public engine::Component {
public:
    float timeShow = 1, timeFadeIn = 0.25f, timeFadeOut = 1, endValueY = 300;
    Ref<ModuleShowItemRewards> showItemRewards;
    DESCRIBE(ShortItemReward, timeShow, timeFadeIn, timeFadeOut, endValueY, showItemRewards)
    void InitData(const std::vector<ResourceItem>& resourceItem);

protected:
    void Disabled() override { _moneyHiddenFromCounters.reset(); }

private:
    Task<> FadeOut();
    std::unique_ptr<MoneyHiddenFromCounters> _moneyHiddenFromCounters;
};

// Announces rewards that the player has just got, in a short list that fades by itself (ShortItemReward).
class ActivityToastShortReward : public Activity {
public:
    Ref<ShortItemReward> _sample;
    DESCRIBE(ActivityToastShortReward, _sample)
    Task<> Initialize(Args args) override;
    void ShowReward(const std::vector<ResourceItem>& resourceItem);
};
