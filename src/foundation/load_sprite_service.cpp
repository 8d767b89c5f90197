#include "foundation/load_sprite_service.h"

#include <algorithm>
#include <map>

#include "engine/format.h"
#include "engine/log.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "foundation/sprite_lookup_data.h"

namespace {

struct SpriteFinder {
    const Utils::SpriteLookupData* table = Singleton::Of<LoadResourceService>().LoadCsv<Utils::SpriteLookupData>();
    // By the name of a lookup: the enum whose member the lookup takes. The member may also be given by its number.
    std::map<std::string, const engine::EnumInfo*, std::less<>> names;
    std::map<std::string, RarityEnum (*)(int), std::less<>> rarities;  // by kind of reward: tells how rare an id is
    RarityEnum (*rarityOfStar)(int) = nullptr;                         // tells the rarity of the zodiac star with this id

    const Sprite* Find(std::string_view name, std::vector<std::string> words) const {
        const auto* row = table ? table->FindLookup(name) : nullptr;
        if (!row) {
            engine::LogError("no row says which picture \"{}\" is", name);
            return nullptr;
        }
        if (const auto members = names.find(name); members != names.end() && !words.empty())
            if (const int id = std::atoi(words[0].c_str()); words[0] == std::to_string(id)) words[0] = members->second->NameOf(id);
        std::vector<engine::FormatArg> args(words.begin(), words.end());
        std::string sprite = engine::Format(row->sprite, args);
        if (row->lowerCase)
            std::transform(
                sprite.begin(), sprite.end(), sprite.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
        return LoadSpriteService::LoadSprite(sprite, row->atlas);
    }
};

SpriteFinder& State() { return Singleton::Of<SpriteFinder>(); }

}  // namespace

const Sprite* SpriteLookup::Find(std::initializer_list<std::string> words) const {
    // Other mastery nodes have a picture for each pair of effect and stat. The bonus to the plain attack concerns no stat, so it has only one.
    if (words.size() == 2 && *words.begin() == "normal_attack_damage_buff") return State().Find("mastery_attack", {*words.begin()});
    return State().Find(_name, words);
}

const Sprite* LoadSpriteService::LoadSprite(std::string_view name, std::string_view atlas) {
    return engine::Game::Current().GetAtlases().Find(atlas, name);
}
const Sprite* LoadSpriteService::LoadSprite(std::string_view name) { return LoadSprite(name, "standalone"); }
const Sprite* LoadSpriteService::LoadLeaderboardHolderRank(int position) {
    return State().Find("leaderboard_rank", {std::to_string(std::min(position, 4))});
}
void LoadSpriteService::SetStarRarity(RarityEnum (*rarityOfStar)(int)) { State().rarityOfStar = rarityOfStar; }
void LoadSpriteService::UseEnumNamesOf(const char* lookup, const engine::EnumInfo& names) { State().names[lookup] = &names; }

const Sprite* LoadSpriteService::LoadZodiacStar(int starId) {
    const auto ask = State().rarityOfStar;
    return LoadZodiacStarRarity(ask ? ask(starId) : RarityEnum::none);
}

const Sprite* LoadSpriteService::LoadIconOf(std::string_view resourceType, int id) {
    if (resourceType == "zodiac_star") return LoadZodiacStar(id);
    const SpriteFinder& state = State();
    const auto* row = state.table ? state.table->FindReward(resourceType) : nullptr;
    if (!row) return nullptr;
    return state.Find(row->lookup, {row->byKind ? std::string(resourceType) : std::to_string(id)});
}

// ---------------------------------------------------------------- rarity

static constexpr std::string_view kRarityColors[] = {"#dcebf5", "#58F33D", "#2ea4c5", "#c141d7", "#fff300", "#f3134f", "#02e8e7"};

std::string RarityService::GetColorHexCode(RarityEnum rarity) {
    const int number = static_cast<int>(rarity);
    return std::string(number >= 0 && number < static_cast<int>(std::size(kRarityColors)) ? kRarityColors[number] : "#ffffff");
}

engine::Color RarityService::GetColor(RarityEnum rarity) { return engine::Color::Parse(GetColorHexCode(rarity)).value_or(engine::Color()); }

RarityEnum RarityService::GetRarityOf(std::string_view resourceType, int resourceId) {
    const auto& known = State().rarities;
    const auto it = known.find(resourceType);
    return it == known.end() ? RarityEnum::none : it->second(resourceId);
}

void RarityService::RegisterKind(std::string_view resourceType, RarityEnum (*rarityOf)(int)) {
    State().rarities[std::string(resourceType)] = rarityOf;
}

RarityEnum RarityService::FromHeroRarity(std::string_view name) {
    return name == "A" ? RarityEnum::epic : name == "S" ? RarityEnum::legendary : name == "SS" ? RarityEnum::mythic : RarityEnum::none;
}
