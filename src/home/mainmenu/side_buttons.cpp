#include "home/mainmenu/side_buttons.h"

#include <algorithm>

#include "foundation/ui/ui_service.h"
#include "uikit/notification_observer.h"
#include "uikit/stage_window.h"
#include "uikit/tutorial_service.h"

void SideButtons::Created() {
    for (Object* column : {sideLeft.Get(), sideRight.Get()})
        for (Object* child : column->Children())
            if (child != &moreBtn->Owner()) _placedButtons.push_back({child, child->Find("_noti"), column == sideLeft.Get()});
    moreBtn->onClick = [this] {
        Unfold(!drawer->ActiveSelf());
        PlayerService::Of<TutorialService>().UpdateHandSoon();
    };
    drawerBack->onClick = [this] {
        constexpr double kDoubleTap = 0.3;  // seconds: the second half of a double tap on moreBtn folds nothing
        if (GetGame().UnscaledNow() - _unfoldedAt >= kDoubleTap) Unfold(false);
    };
    Unfold(false);
}

static constexpr size_t kButtonsInRow = 4;  // buttons in a row of the drawer; more lie in further rows

// Folds the further buttons out or in. Unfolded they lie above the bubble with the ad, which would take their taps otherwise.
void SideButtons::Unfold(bool on) {
    if (on) PlaceDrawer(), _unfoldedAt = GetGame().UnscaledNow();
    drawer->SetActive(on);
    Owner().order = on ? 1 : 0;
}

void SideButtons::PlaceDrawer() {
    const auto& grid = *drawerButtons->Get<engine::Grid>();
    const auto across = static_cast<float>(std::clamp<size_t>(drawerButtons->Children().size(), 1, kButtonsInRow));
    drawerButtons->SetSize({grid.low.x + across * (grid.cell.x + grid.gap.x) - grid.gap.x + grid.high.x, drawerButtons->Size().y});
    const engine::Rect button = moreBtn->Owner().WorldRect();
    drawerButtons->Parent()->SetWorldPosition({button.x, button.y});  // the drawer unfolds from this corner
}

bool SideButtons::Fold() {
    const bool wasOpen = drawer->ActiveSelf();
    Unfold(false);
    return wasOpen;
}

void SideButtons::LateFrame(float) {
    if (!GetGame().IsPainted()) return;
    const auto* stage = StageWindow::Of(GetGame());
    const std::pair now{GetGame().LayoutChanges(engine::Realm::Interface), stage && stage->HasOpenPage()};
    if (std::exchange(_lastArrangedState, now) == now && !drawer->ActiveSelf()) return;  // no button or dot has come or gone since
    if (stage) {
        const bool isHome = !now.second;
        for (Object* column : {sideLeft.Get(), sideRight.Get()}) column->SetActive(isHome);
        if (!isHome && drawer->ActiveSelf()) Unfold(false);
    }
    std::vector<bool> shown;
    auto dot = ShowNotificationType::none;
    for (const PlacedButton& place : _placedButtons) {
        const bool on = place.button && place.button->ActiveSelf();
        shown.push_back(on);
        if (!on || !place.dot || !place.dot->ActiveSelf() || !place.button->IsPartOf(*drawer)) continue;
        auto* observer = place.button->Get<NotificationObserver>();
        const bool isAd = observer && observer->GetDotType() == ShowNotificationType::ad;
        if (dot != ShowNotificationType::dot) dot = isAd ? ShowNotificationType::ad : ShowNotificationType::dot;
    }
    if (shown != _shownButtons) {
        _shownButtons = shown;
        Arrange();
    }
    ShowDot(*moreBtn->_noti, dot);
    if (drawer->ActiveSelf() && UIService::GetModalCountActive(UiConstant::Modals) > 0) Unfold(false);
    if (GetGame().GetOptions().screen.y != _screenHeight) FitHeight();
}

void SideButtons::Arrange() {
    std::vector<Object*> left, right, rest;
    const size_t roomLeft = static_cast<size_t>(temporaryButton ? most - 1 : most);
    for (size_t i = 0; i < _placedButtons.size(); ++i)
        if (_shownButtons[i] && _placedButtons[i].button != temporaryButton)
            (_placedButtons[i].isLeft && left.size() < roomLeft ? left : right).push_back(_placedButtons[i].button.Get());
    if (temporaryButton) left.push_back(temporaryButton.Get());
    if (right.size() > static_cast<size_t>(most)) {
        const auto first = right.begin() + most - 1;
        rest.assign(first, right.end());
        right.erase(first, right.end());
    }
    MoveTo(left, *sideLeft);
    MoveTo(right, *sideRight);
    MoveTo(rest, *drawerButtons);
    moreBtn->Owner().SetActive(!rest.empty());
    moreBtn->Owner().SetAsLast();
    if (rest.empty()) Unfold(false);
}

void SideButtons::MoveTo(const std::vector<Object*>& buttons, Object& column) {
    for (Object* button : buttons) {
        button->SetParent(&column);
        button->SetAsLast();
    }
    if (auto* layout = column.Get<engine::Layout>()) layout->MarkChanged();
}

void SideButtons::FitHeight() {
    _screenHeight = GetGame().GetOptions().screen.y;
    const float room = _screenHeight / 2 - spaceAboveMiddle, all = step * static_cast<float>(most),
                from = std::clamp(room - all, leastTop, top);
    for (Object* column : {sideLeft.Get(), sideRight.Get()}) {
        column->JumpTo({column->Position().x, -from});
        column->SetScale(std::min(1.0f, (room - from) / all));
    }
}
