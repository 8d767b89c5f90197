#pragma once
// Says what a reward is when the player taps it: with a sentence, or for weapons, armour, skills, pets and heroes with the page of
// the thing itself.
#include "economy/resource_item.h"
#include "foundation/ui/ui_service.h"

// Shows what a reward is when the player taps it.
struct PreviewService {
    // Opens the preview of a reward. A hero has one only if a bool says which pass offers him: the battle pass or the flame-born pass.
    static void ShowPreview(ResourceType resourceType, int resourceId, bool previewHeroBp = false, bool previewHeroFlameBornPass = false);
    static void ShowHero(int heroId);  // opens the page with the short scene of this hero
    // What a tap on this reward does. Empty if there is nothing to show: its cell is no button then.
    static Action MakePreviewAction(const ResourceItem& item, bool previewHeroBp = false, bool previewHeroFlameBornPass = false);
    static void ShowPreview(const std::string& content, const engine::Sprite* picture = nullptr);  // shows this text
    static void ShowItemPreview(const std::string& key, const engine::Sprite* picture = nullptr);  // shows the translated text
};

class ActivityPreviewItem : public Activity {
public:
    Ref<Text> previewDetail;
    Ref<Image> picture;
    Ref<Object> inTheLight;  // the picture and all around it: hidden when there is no picture
    Ref<engine::Button> closeBtn;
    DESCRIBE(ActivityPreviewItem, previewDetail, picture, inTheLight, closeBtn)
    Task<> Initialize(Args args) override;

protected:
    void Created() override;
};
