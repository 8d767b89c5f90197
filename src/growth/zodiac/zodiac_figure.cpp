#include "growth/zodiac/zodiac_figure.h"

#include <algorithm>

#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"

extern const ModalType modal_zodiac_star;

static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }

// ---------------------------------------------------------------- a star

void ZodiacSmallStar::Created() {
    starBtn->onClick = [this] { UIService::OpenModal(modal_zodiac_star, {starId}); };
    Sub(this, MessageId::zodiac_notification_change, [this](const Message&) { UpdateRedDot(); });
}

const PlayerStar* ZodiacSmallStar::Star() const { return Stars().GetPlayerStar(starId); }

void ZodiacSmallStar::UpdateRedDot() { notification->SetActive(Stars().CanNotificationInStar(starId)); }

void ZodiacSmallStar::InitDataZodiacMain() {
    const PlayerStar* star = Star();
    _isOnFigurePage = false;
    typeLook->SetActive(false);
    notOwn->SetActive(!star);
    owned->SetActive(star && !star->HasItem());
    equipped->SetActive(star && star->HasItem());
    UpdateRedDot();
}

void ZodiacSmallStar::InitDataZodiacType() {
    const ZodiacStarConfigCsv* row = Stars().ZodiacConfig().GetStarConfigData(starId);
    if (!row) return InitDataZodiacMain();
    const PlayerStar* star = Star();
    const bool hasItem = star && star->HasItem();
    _isOnFigurePage = true;
    typeLook->SetActive(true);
    for (const auto& look : {notOwn, owned, equipped}) look->SetActive(false);
    starRarity->SetSprite(LoadSpriteService::LoadZodiacStarRarity(row->starRarity));
    starRarity->Owner().greyed = !star;
    lockIcon->SetActive(!star);
    lvTxt->Owner().SetActive(star != nullptr);
    if (star) lvTxt->Set(LocalizeService::GetLocalizedString("lv_x", {star->Level}));
    canEquipObj->SetActive(star && !hasItem);
    effectEquipped->SetActive(hasItem);
    equipItemImg->Owner().SetActive(hasItem);
    if (hasItem) equipItemImg->SetSprite(ZodiacService::GetItemEquipSprite(row->equipItemType, star->EquippedItemId));
    UpdateRedDot();
}

// ---------------------------------------------------------------- a figure

void ZodiacTypeElement::Created() {
    LineBetween& sample = *lines->thread;
    sample.Owner().SetActive(false);
    for (const engine::Vec2 ends : threads) {
        const auto star = [this](float number) -> Object& { return stars.at(static_cast<size_t>(number) - 1)->Owner(); };
        auto* thread = GetGame().GetTemplates().Copy(sample.Owner(), sample.Owner().Parent())->Get<LineBetween>();
        thread->Join(star(ends.x), star(ends.y));
        _starLines.emplace_back(thread);
    }
    for (const MessageId id : {MessageId::zodiac_star_level_change, MessageId::zodiac_equip_change})
        Sub(this, id, [this](const Message& m) {
            ZodiacSmallStar* star = GetStar(m.As<int>());
            if (star) star->Refresh(), LoadLines();
        });
}

void ZodiacTypeElement::Show(bool isOnItsPage) {
    for (const auto& star : stars) isOnItsPage ? star->InitDataZodiacType() : star->InitDataZodiacMain();
    LoadLines();
}

ZodiacSmallStar* ZodiacTypeElement::GetStar(int starId) const {
    const auto star = std::ranges::find_if(stars, [starId](const auto& s) { return s->starId == starId; });
    return star == stars.end() ? nullptr : star->Get();
}

void ZodiacTypeElement::LoadLines() {
    const bool isEquipped = std::ranges::all_of(stars, [](const auto& star) { return star->Star() && star->Star()->HasItem(); });
    const bool isOwned = std::ranges::any_of(stars, [](const auto& star) { return star->Star() != nullptr; });
    for (const auto& thread : _starLines) thread->color = isEquipped ? lines->equipped : isOwned ? lines->owned : lines->notOwned;
    lines->light->SetActive(std::ranges::all_of(stars, [](const auto& star) { return star->Star() != nullptr; }));
    zodiacImage->color = isOwned ? lines->figureOwned : lines->figureNotOwned;
}
