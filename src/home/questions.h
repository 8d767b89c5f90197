#pragma once
// What the home screen's widgets ask of services above them. The subsystem that owns a service sets its answer in its Register:
//
//   Asked().maxCampaignStage = [] { return PlayerService::Of<CampaignService>().GetMaxStage(); };
//
// Until then the answer is "none".
#include <functional>
#include <optional>
#include <string>

#include "economy/resource_item.h"
#include "foundation/singleton.h"

struct HomeQuestions {
    std::function<std::optional<double>()> surpriseGiftSeconds;   // left of the surprise pack to offer; none: there is no such pack
    // how far the player has come
    std::function<int()> currentMainQuestId, maxCampaignStage, miniGameFloor, totalResearchLevel, traitDungeonLevel;
    std::function<std::string()> relicsDiscovered;                // "3/28"
    std::function<bool()> isAnyArtifactUnlocked;
    std::function<std::string(int stage)> stageLabel;             // "Whispering Wood 3-7"
    // a closer look at something
    std::function<void(ResourceType type, int id, bool previewHeroBp, bool previewHeroFlameBornPass)> showPreview;

    void ShowPreview(ResourceType type, int id, bool heroBp, bool heroFlameBornPass) const { if (showPreview) showPreview(type, id, heroBp, heroFlameBornPass); }
};

inline HomeQuestions& Asked() { return Singleton::Of<HomeQuestions>(); }
