#pragma once
#include "foundation/ui/view.h"
#include "growth/zodiac/zodiac_service.h"
#include "uikit/line_between.h"

// One star. On the cloth it says whether it is found and whether something lies on it; on its figure's own page, what.
class ZodiacSmallStar : public engine::Component {
public:
    void InitDataZodiacMain();
    void InitDataZodiacType();
    void Refresh() { _isTypeLook ? InitDataZodiacType() : InitDataZodiacMain(); }
    const PlayerStar* Star() const;

    int32_t starId = 0;
    Ref<Object> notOwn, owned, equipped, typeLook, canEquipObj, lockIcon, notification, effectEquipped;
    Ref<Image> starRarity, equipItemImg;
    Ref<Text> lvTxt;
    Ref<Button> starBtn;
    DESCRIBE(ZodiacSmallStar, starId, notOwn, owned, equipped, typeLook, canEquipObj, lockIcon, notification, effectEquipped, starRarity,
        equipItemImg, lvTxt, starBtn)

protected:
    void Created() override;

private:
    void ShowNotification();
    bool _isTypeLook = false;
};

// How threads and figures look, by how far the player has come.
class ZodiacLines : public engine::Component {
public:
    engine::Color notOwned, owned, equipped, figureNotOwned, figureOwned;
    Ref<LineBetween> thread;
    Ref<Object> light;  // on a figure whose stars are all found
    DESCRIBE(ZodiacLines, notOwned, owned, equipped, figureNotOwned, figureOwned, thread, light)
};

// A figure with its stars and threads. The same drawing is small on the cloth and large on its own page.
class ZodiacTypeElement : public engine::Component {
public:
    void Show(bool isOnItsPage);
    ZodiacSmallStar* GetStar(int starId) const;

    std::vector<engine::Vec2> threads;  // from which star to which: "1 2;2 3"
    std::vector<Ref<ZodiacSmallStar>> stars;
    Ref<ZodiacLines> lines;
    Ref<Image> zodiacImage;
    DESCRIBE(ZodiacTypeElement, threads, stars, lines, zodiacImage)

protected:
    void Created() override;

private:
    void LoadLines();
    std::vector<Ref<LineBetween>> _threads;
};
