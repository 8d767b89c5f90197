#pragma once
#include "campaign/campaign_helper.h"
#include "engine/widgets.h"

// The pictures below hang from the rails of the boxes: another garland for each difficulty, none for the first.
class BoxGarlands : public engine::Component {
public:
    DESCRIBE(BoxGarlands)

protected:
    void Created() override;

private:
    void Hang(CampaignDifficultLevel level);
    CampaignDifficultLevel _level = CampaignDifficultLevel::normal;
};
