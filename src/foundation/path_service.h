#pragma once
#include <string>

// Names of sprites that several views ask for.
struct PathService {
    // The icon of a kind of gear; the default one is shown where no piece of that kind is worn.
    static std::string GetWeaponIconType(bool getIconDefault) { return getIconDefault ? "weapon_icon_type_default" : "weapon_icon_type"; }
    static std::string GetArmorIconType(bool getIconDefault) { return getIconDefault ? "armor_icon_type_default" : "armor_icon_type"; }
    // The picture that marks the place of the hero's ring. `getIconDefault`: for a hero who wears none.
    static std::string GetRingIconType(bool getIconDefault) { return getIconDefault ? "ring_icon_type_default" : "ring_icon_type"; }
    // The icon that marks a reward as a weapon or an armour; empty for any other reward.
    template <class ResourceType>
    static std::string GetItemIconType(ResourceType resourceType) {
        return resourceType == ResourceType::gear_weapon  ? GetWeaponIconType(false)
               : resourceType == ResourceType::gear_armor ? GetArmorIconType(false)
                                                          : "";
    }

    static std::string GetSkillIconSquarePath(int id) { return "skill_icon_square_" + std::to_string(id); }
    static std::string GetSkillIconCircle(int id) { return "skill_icon_circle_" + std::to_string(id); }
    // The frame of a limited pack's title.
    static std::string GetShopLimitedHolderTitle(int id) { return "shop_limited_holder_title_" + std::to_string(id); }
    // the cover of a pack in the limited shop
    static std::string GetShopLimitedHolderItem(int id) { return "shop_limited_holder_item_" + std::to_string(id); }
    static std::string GetGemIconName(int id) { return "gem_icon_pack_" + std::to_string(id); }
};
