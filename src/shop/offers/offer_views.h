#pragma once
// The windows with offers that open by themselves outside the shop, at most once a day.
#include "shop/offers/segment_service.h"
#include "shop/packs/shop_pack_element.h"
#include "uikit/reused_items.h"

// Packs of the shop that are sold only for a while. The window closes when the last of them is over.
class ActivityBundleSuggest : public Activity {
public:
    std::vector<PackType> packTypes;
    Ref<Button> closeBtn;
    Ref<ShopPackElement> packElement;
    DESCRIBE(ActivityBundleSuggest, packTypes, closeBtn, packElement)
    Task<> Initialize(Args args) override;  // argument: true if the player asked for the window
    void OnClickClose();

protected:
    void Created() override;

private:
    void OnPackEndTime();  // closes the window once none of its packs is sold any more
    ReusedItems<ShopPackElement> _packs;
};

// One reward of a combo. Some rewards are chosen by the player, and a hero may be swapped for another.
class SegmentRewardUI : public ShopItemRewardUI {
public:
    // rewardHolder is shown for a reward that is settled, customizeHolder for one that the player has yet to choose.
    Ref<Object> rewardHolder, customizeHolder;
    Ref<BaseButtonUI> swapHeroBtn;  // lets the player choose another hero as this reward
    DESCRIBE(SegmentRewardUI, rewardHolder, customizeHolder, swapHeroBtn)
    void Show(const ::ResourceItem& item);
};

// One of the packs that a combo offer consists of: its title and its rewards.
class SegmentChildPackUI : public engine::Component {
public:
    float roomForWords = 0;  // by how much this view gets taller when its rewards have texts below them
    Ref<Text> titleText;
    Ref<Image> titleImage;  // a ribbon in the pack's colour behind the title; only shown for PackType::segment_combo
    Ref<SegmentRewardUI> reward;
    Ref<Object> battlePassDescription, lines;  // the text about a pass, and the row with the rewards
    DESCRIBE(SegmentChildPackUI, roomForWords, titleText, titleImage, reward, battlePassDescription, lines)
    void InitData(const ComboSegmentPackCsv& combo, SegmentChildPackType type);
    static void Choose(const std::string& productId, SegmentChildPackType type, int index);

protected:
    void Created() override;

private:
    void MakeRoom(float height);           // makes this view taller by `height`, for texts below the rewards
    engine::Vec2 _usualSize, _usualPlace;  // the size of this view and the place of `lines` without the room that MakeRoom adds
    ReusedItems<SegmentRewardUI> _segmentRewards;
};

// Shows a combo on a picture of its own, with its price beside the usual price of its parts.
class ShopBundleSegmentPack : public engine::Component {
public:
    Ref<Text> titleTxt, oldPrice;
    Ref<SegmentChildPackUI> childPack;  // copied for each part of the combo
    Ref<BaseButtonUI> purchaseBtn;
    DESCRIBE(ShopBundleSegmentPack, titleTxt, oldPrice, childPack, purchaseBtn)
    void InitData(const ComboSegmentPackCsv& combo);

protected:
    void Created() override { _childPacks.SetTemplate(*childPack); }

private:
    void OnClickedPurchase();
    const ComboSegmentPackCsv* _data = nullptr;
    ReusedItems<SegmentChildPackUI> _childPacks;
};

// The window that recommends combos to the player: several packs sold as one.
class ActivitySegmentSuggest : public Activity {
public:
    float edges = 0;  // units of the screen's height that the list leaves free
    Ref<Object> list, _content;
    Ref<Button> closeBtn;
    Ref<ShopBundleSegmentPack> pack;
    DESCRIBE(ActivitySegmentSuggest, edges, list, _content, closeBtn, pack)
    Task<> Initialize(Args args) override;  // argument: true if the player asked for the window

protected:
    void Created() override;
    void LateFrame(float seconds) override;

private:
    void ReloadData();
    std::vector<const ComboSegmentPackCsv*> _offered;  // what the window shows; a new recommendation at midnight waits until it opens again
    ReusedItems<ShopBundleSegmentPack> _packs;
};

// The button that opens the surprise pack; hidden while there is none.
class UISurpriseGiftBtn : public engine::Component {
public:
    Ref<BaseButtonUI> iconBtn;
    Ref<TimeRemainUI> timeRemainUi;
    DESCRIBE(UISurpriseGiftBtn, iconBtn, timeRemainUi)
    void LoadData();

protected:
    void Created() override;
    void Enabled() override { LoadData(); }
};
