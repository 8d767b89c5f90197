#include <set>

#include "bonuses.h"
#include "economy/pet_type.h"
#include "engine/puppet/puppet_data.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "heroes/pets/pet_config_data.h"
#include "support/game_test.h"

TEST(Assets, EveryPetHasItsPicturesAndItsTime) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& pets = Pet::PetConfigData::Load();
    std::set<std::string> names;
    for (const int id : pets.GetAllPetId()) {
        SCOPED_TRACE(id);
        EXPECT_TRUE(LoadSpriteService::LoadPetIcon(id));
        ExpectEveryBonusCounts(EffectSource::PET, "pet " + std::to_string(id), pets.GetPetOwnedEffect(id, 1));
        EXPECT_TRUE(game.Game().GetTemplates().Has("pet_" + std::to_string(id))) << "how it goes and what it shoots: assets/objects";
        names.insert(LocalizeService::GetLocalizedString("pet_name_" + std::to_string(id)));
        const auto puppet = Singleton::Of<LoadResourceService>().LoadPetDataAsset(id);
        ASSERT_TRUE(puppet);
        EXPECT_TRUE(puppet->FindClip("idle") && puppet->FindClip("run") && puppet->FindBone("muzzle") >= 0);
        const engine::PuppetClip* attack = puppet->FindClip("attack");
        ASSERT_TRUE(attack && attack->events.size() == 1);
        EXPECT_FLOAT_EQ(attack->events[0].time, 0.15f) << "no drawing makes a pet stronger";
        EXPECT_FLOAT_EQ(attack->length, 0.35f);
    }
    EXPECT_EQ(names.size(), pets.GetAllPetId().size()) << "two have one name";
    for (const auto& type : engine::EnumMembers<PetType>())
        if (type.value != 0) EXPECT_GE(pets.GetPetIdByType(static_cast<PetType>(type.value)).size(), 3u) << type.name;
}
