#pragma once
#include "foundation/ui/view.h"
#include "growth/zodiac/zodiac_service.h"
#include "uikit/line_between.h"

// Shows one star. On the page of all figures it shows whether the star is found and whether a thing is equipped on it; on the figure's own
// page also which thing.
class ZodiacSmallStar : public engine::Component {
public:
    void InitDataZodiacMain();  // shows the star as on the page of all figures
    void InitDataZodiacType();  // shows the star as on its figure's own page
    void Refresh() { _isOnFigurePage ? InitDataZodiacType() : InitDataZodiacMain(); }
    const PlayerStar* Star() const;

    int32_t starId = 0;
    // On the page of the star's figure, typeLook is shown instead of notOwn, owned and equipped.
    Ref<Object> notOwn, owned, equipped, typeLook, canEquipObj, lockIcon, notification, effectEquipped;
    Ref<Image> starRarity, equipItemImg;
    Ref<Text> lvTxt;
    Ref<Button> starBtn;
    DESCRIBE(ZodiacSmallStar, starId, notOwn, owned, equipped, typeLook, canEquipObj, lockIcon, notification, effectEquipped, starRarity,
        equipItemImg, lvTxt, starBtn)

protected:
    void Created() override;

private:
    void UpdateRedDot();
    bool _isOnFigurePage = false;  // true on the page of the star's own figure, false on the page of all figures
};

// The colours of a figure and of the lines between its stars, while none of the stars is found (notOwned), once one is found (owned), and
// once a thing is equipped on each of them (equipped).
class ZodiacLines : public engine::Component {
public:
    engine::Color notOwned, owned, equipped, figureNotOwned, figureOwned;
    Ref<LineBetween> thread;  // the line that is copied for each pair of connected stars
    Ref<Object> light;        // shown on a figure whose stars are all found
    DESCRIBE(ZodiacLines, notOwned, owned, equipped, figureNotOwned, figureOwned, thread, light)
};

// A figure with its stars and the lines between them. It is drawn small on the page of all figures, and large on a page of its own.
class ZodiacTypeElement : public engine::Component {
public:
    void Show(bool isOnItsPage);
    ZodiacSmallStar* GetStar(int starId) const;

    std::vector<engine::Vec2> threads;  // the stars that each thread connects, counted from 1: "1 2;2 3"
    std::vector<Ref<ZodiacSmallStar>> stars;
    Ref<ZodiacLines> lines;
    Ref<Image> zodiacImage;
    DESCRIBE(ZodiacTypeElement, threads, stars, lines, zodiacImage)

protected:
    void Created() override;

private:
    void LoadLines();  // colours the figure and the threads between its stars
    std::vector<Ref<LineBetween>> _starLines;
};
