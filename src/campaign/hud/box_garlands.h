#pragma once
#include "campaign/campaign_helper.h"
#include "engine/widgets.h"

// Shows the garlands (its child objects) on the rails of the theatre's boxes: another kind for each difficulty, none for the first.
class BoxGarlands : public engine::Component {
public:
    DESCRIBE(BoxGarlands)

protected:
    void Created() override;

private:
    void HangGarlands(CampaignDifficultLevel level);
    CampaignDifficultLevel _level = CampaignDifficultLevel::normal;
};
