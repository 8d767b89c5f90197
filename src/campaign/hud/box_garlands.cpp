#include "campaign/hud/box_garlands.h"

#include "campaign/campaign_service.h"

void BoxGarlands::Created() {
    Sub(this, MessageId::campaign_wave_change, [this](const Message&) {
        HangGarlands(CampaignHelper::GetDifficultLevel(PlayerService::Of<CampaignService>().GetCurrentStage()));
    });
}

void BoxGarlands::HangGarlands(CampaignDifficultLevel level) {
    if (std::exchange(_level, level) == level) return;
    for (Object* garland : Owner().Children()) {
        garland->SetActive(level != CampaignDifficultLevel::normal);
        if (garland->ActiveSelf()) garland->Get<engine::Image>()->SetSprite("dressing/rail_" + std::string(engine::EnumName(level)));
    }
}
