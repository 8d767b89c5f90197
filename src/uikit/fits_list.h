#pragma once
#include "engine/widgets.h"

// Makes a card as large as the list in it: the only thing there is stands large in the middle, few stand in one row, and what the
// screen has no room for scrolls from the top.
class FitsList : public engine::Component {
public:
    engine::Ref<engine::ScrollView> list;  // its content is a grid, its edges keep their distance from the card's
    std::vector<float> larger;             // how much larger the only thing is drawn, two are, three are…
    float leastWidth = 0;                  // how narrow the card may become for them; 0: not at all
    float least = 0;                       // how high the list stays when nothing is in it
    float most = 0;                        // how high the card may become; 0: as high as the screen allows
    float around = 300;                    // of the screen, free above and below the card together
    DESCRIBE(FitsList, list, (larger, Optional), leastWidth, least, most, around)

protected:
    void Created() override;
    void LateFrame(float seconds) override;

private:
    void Fit(size_t count);
    engine::Vec2 _full, _edges;  // the card as its template has it, and how much of that is not the list
    std::pair<size_t, float> _seen{SIZE_MAX, 0};
};
