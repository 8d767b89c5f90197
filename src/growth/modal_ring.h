#pragma once
#include "engine/templates.h"
#include "foundation/sound/audio_utility.h"
#include "growth/ring_service.h"
#include "uikit/popups.h"
#include "uikit/small_widgets.h"

// Shows one ring: in the list of the ring page, or as the selected one.
class RingItemElement : public engine::Component {
public:
    void InitData(int64_t ringId);
    void ShowRing(const PlayerRing& ring);
    void ReloadData();  // shows the ring's present state; hides this object if the player no longer has the ring
    int64_t RingId = -1;

    Ref<Image> holderRarity, icon;  // holderRarity: the frame, which shows the rarity
    Ref<Text> starTxt, levelTxt;
    Ref<Object> equippedObj, selectedObj;
    Ref<Button> selectBtn;
    DESCRIBE(RingItemElement, holderRarity, icon, starTxt, levelTxt, equippedObj, selectedObj, selectBtn)

protected:
    void Created() override;
};

// Shows one effect of a ring, with a picture that says where it comes from: the ring itself, or a door of the ring dungeon.
class RingOptionElement : public engine::Component {
public:
    // own: the ring, for its own effect; null for an effect that comes from a door of the ring dungeon.
    void InitData(const EffectData& effect, const PlayerRing* own);
    Ref<Text> effectTxt;
    Ref<Image> ownImg, doorImg;  // shown for the ring's own effect, and for one from a door of the ring dungeon
    DESCRIBE(RingOptionElement, effectTxt, ownImg, doorImg)
};

// The page of the rings: a drawer with all of them, and the selected one in detail, with the buttons for it.
class ModalRing : public Modal {
public:
    Task<> Initialize(Args args) override;

    Ref<RingItemElement> sample, detail;  // sample: copied for each ring; detail: shows the selected ring
    Ref<RingOptionElement> optionSample;  // copied for each effect of the ring
    Ref<Text> ownedCountTxt;              // how many rings the player has in all, and the limit: "3/30"
    Ref<Text> ringNameTxt, ringRarityTxt, attackTxt, healthTxt;
    Ref<Object> ringObj;  // shown while a ring is selected; else noRingSelected is
    Ref<Text> noRingSelected;
    Ref<Object> tray, hollows;  // tray: the scrolled content of the drawer; hollows: its rows
    Ref<SpentButtonUI> dismantleBtn, enhanceBtn;
    Ref<BaseButtonUI> equipBtn, unEquipBtn, cheatRingBtn;
    DESCRIBE(ModalRing, sample, detail, optionSample, ownedCountTxt, ringNameTxt, ringRarityTxt, attackTxt, healthTxt, ringObj,
        noRingSelected, tray, hollows, dismantleBtn, enhanceBtn, equipBtn, unEquipBtn, cheatRingBtn)

protected:
    void Created() override;

private:
    void LoadAllRings();
    void FitDrawer();  // makes the drawer in which the rings lie as high as its rows
    void ShowData(int64_t ringId);
    void LoadDustAndButton(const PlayerRing* ring);  // shows the buttons that fit the ring, and how much dust they cost or bring
    void OnClickDismantle();
    void CheatRing();  // for developers: adds a ring of random rarity
    void ShowResult(
        ResultCode result, AudioClipName sound);  // shows what a button has done: an error message, or the new state with this sound
    std::vector<Ref<RingItemElement>> _rings;
    std::vector<Ref<RingOptionElement>> _options;
    int64_t _selectedRingId = -1;
    float _fullTrayHeight = 0, _fullPageHeight = 0;  // the heights of the drawer and of the page when all rows of the drawer are shown
};

// Asks the player before a ring is dismantled, and shows how much dust it gives.
class RingModalConfirmDismental : public ModalPopUpConfirm {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> amountTxt;
    DESCRIBE(RingModalConfirmDismental, amountTxt)
};
