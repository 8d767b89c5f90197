#pragma once
#include "social/mail/mail_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// One letter of the list: its title and text, its reward, and the button that takes it.
class MailItemViewUI : public engine::Component {
public:
    struct Data {
        // mailTitle and description: localization keys; mailIconName: a picture in "mail/".
        std::string mailTitle, mailIconName, description;
        MailType mailType = MailType::receive;
        Duration timeLeft;
        bool isQuestMail = false;  // always shows a countdown; other letters do so only in their last hour
        std::optional<ResourceItem> reward;
        // onReceiveMail: called when the player takes the letter's reward.
        std::function<void()> onViewAd, onReadMail, onReceiveMail, onExpired;
    };
    void SetData(Data data);

    Ref<Text> titleTxt, descriptionTxt, expireTxt;
    Ref<Image> icon;
    Ref<ModuleUiItemReward> rewardUI;
    Ref<BaseButtonUI> adBtn, receiveBtn, readBtn;  // readBtn: marks the letter as read
    Ref<TimeRemainUI> timeRemainUI;
    DESCRIBE(MailItemViewUI, titleTxt, descriptionTxt, expireTxt, icon, rewardUI, adBtn, receiveBtn, readBtn, timeRemainUI)
};

class ModalMailUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    void ShowMails();
    Task<> DoTutorial();       // begins the lesson: points at the button that takes all gifts
    void ShowCloseTutorial();  // ends the lesson by pointing at where a tap closes the page

    Ref<Object> emptyObj, offlineObj, tapToClose;
    Ref<Text> emptyTxt;
    Ref<ScrollView> scroll;
    Ref<MailItemViewUI> item;
    Ref<BaseButtonUI> deleteReadBtn, receiveAllBtn;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(ModalMailUI, emptyObj, offlineObj, tapToClose, emptyTxt, scroll, item, deleteReadBtn, receiveAllBtn, tutorialHand)

protected:
    void Created() override;

private:
    void Add(const PlayerMailData& mail, bool isQuestMail);
    void ShowResult(ResultCode result, bool endsTutorial = true);
    ReusedItems<MailItemViewUI> _items;
    bool _isTutorial = false;  // whether the lesson waits for the player to receive his letters
};
