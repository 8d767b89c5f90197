#include "heroes/collectible/socket_picker.h"

#include <cmath>
#include <numbers>

#include "foundation/singleton.h"
#include "uikit/unlock_feature_service.h"

using CollectibleConstant::NONE;

static bool IsOpen(const SocketUI& socket) { return Singleton::Of<UnlockFeatureService>().IsUnlocked(socket.lock->featureType); }

void SocketPicker::SetUp(PageSettings page) {
    _page = std::move(page);
    for (const auto& socket : sockets) {
        socket->selectBtn->onClick = [this, socket] { OnClick(*socket); };
        if (socket->quickUnEquipBtn) socket->quickUnEquipBtn->onClick = [this, socket] { _page.unEquip(socket->Id()); };
    }
    board->endSelectingBtn->onClick = [this] { Pub(this, _page.cancel); };
    Sub(this, _page.selecting, [this](const Message& m) {
        if (IsActive()) BeginPickingSocket(m.As<int>());
    });
    Sub(this, _page.chosen, [this](const Message& m) { Choose(m.As<int>()); });
    Sub(this, _page.cancel, [this](const Message&) { End(); });
    board->Owner().SetActive(false);
}

void SocketPicker::LoadData() {
    for (const auto& socket : sockets) LoadData(socket->slot);
}

void SocketPicker::LoadData(int slot) {
    for (const auto& socket : sockets) {
        if (socket->slot != slot) continue;
        socket->_id = _page.getIdInSlot(slot);
        const bool isFree = socket->IsFree();
        socket->seat->Owner().SetActive(!isFree);
        if (!isFree) _page.showInSeat(*socket->seat, socket->_id);
        socket->iconPlus->SetActive(isFree);
        socket->selectingObj->SetActive(IsPicking() && IsOpen(*socket));
        if (socket->quickUnEquipBtn) socket->quickUnEquipBtn->Owner().SetActive(!IsPicking() && !isFree);
    }
}

SocketUI* SocketPicker::GetFirstFree() const {
    for (const auto& socket : sockets)
        if (socket->IsFree() && IsOpen(*socket)) return socket.Get();
    return nullptr;
}

void SocketPicker::BeginPickingSocket(int id) {
    _idToEquip = id;
    board->Owner().SetActive(true);
    _page.showOnBoard(*board, id);
    if (awayWhilePicking) awayWhilePicking->SetActive(false);
    LoadData();
}

void SocketPicker::End() {
    _idToEquip = NONE;
    board->Owner().SetActive(false);
    if (awayWhilePicking) awayWhilePicking->SetActive(true);
    LoadData();
}

void SocketPicker::Choose(int slot) {
    if (!IsPicking()) return;
    const int id = _idToEquip;
    End();
    if (const ResultCode result = _page.equip(id, slot); !result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}

void SocketPicker::OnClick(SocketUI& socket) {
    if (socket.selectingObj->ActiveSelf()) return Pub(this, _page.chosen, int{socket.slot});
    if (IsPicking()) return;
    if (socket.IsFree()) _page.fill();
    else _page.open(socket.Id());
}

void Trembling::Frame(float step) {
    _time += step;
    Owner().SetRotation(degrees * std::sin(_time / seconds * 2 * std::numbers::pi_v<float>));
}
