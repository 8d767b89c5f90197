#include "growth/talents/talent_board.h"

#include <algorithm>

#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/helpers.h"
#include "heroes/roster/hero_looks.h"

// ---------------------------------------------------------------- a node

void TalentElement::InitData(TalentTree& tree, int id) {
    _tree = &tree;
    _id = id;
    if (const TalentNode* node = tree.Find(id)) {
        const engine::Sprite* sign = HeroLooks::EffectIcon(node->effectType, node->effectTargetId);
        const engine::Sprite* prop = sign && !props.empty() ? GetGame().GetAtlases().FindOrNone(props, sign->name) : nullptr;
        icon->SetSprite(prop ? prop : sign);
    }
    ReloadData();
}

void TalentElement::ReloadData() {
    const TalentNode* node = _tree->Find(_id);
    if (!node) return;
    const int level = _tree->GetLevel(_id);
    const bool isOpen = _tree->IsUnlocked(_id), isFull = _tree->IsMaxLevel(_id), isLearned = level > 0;
    bgClosed->SetActive(!isOpen);
    bgFull->SetActive(isOpen && isFull);
    bgOpen->SetActive(isOpen && !isFull && (!isLearned || !bgLearned));
    if (bgLearned) bgLearned->SetActive(isLearned);
    if (atWork) atWork->SetActive(_tree->GetLearningId() == _id);
    if (fill) fill->amount = node->IsEndless() ? 0 : static_cast<float>(level) / static_cast<float>(std::max(1, node->levelMax));
    icon->color = isOpen ? engine::Color() : colorClosed;
    icon->Owner().greyed = !isOpen;
    levelTxt->Set(node->IsEndless() ? fmt::format("{}/∞", level) : fmt::format("{}/{}", level, node->levelMax));
}

// ---------------------------------------------------------------- the chosen node

void TalentDetail::InitData(TalentTree& tree, int id) {
    const TalentNode* node = tree.Find(id);
    Owner().SetActive(node != nullptr);
    if (!node) return;
    element->InitData(tree, id);
    const int level = tree.GetLevel(id);
    const bool isOpen = tree.IsUnlocked(id), isFull = tree.IsMaxLevel(id), hasNext = isOpen && !isFull;
    buffCurrent->Set(node->GetEffectData(isOpen ? level : level + 1).GetDescription());
    buffNext->Owner().SetActive(hasNext);
    iconDown->SetActive(hasNext);
    if (hasNext) buffNext->Set(node->GetEffectData(level + 1).GetDescription());
    if (holderTime) holderTime->SetActive(!isFull);
    if (!timeUpdate) return;
    const Duration time = Duration::FromSeconds(tree.GetLevelUpSeconds(id));
    timeUpdate->Set(time.Days() > 0 ? LocalizeService::GetLocalizedString("time_with_days", {time.Days(), time})
                                    : engine::Format(R"({0:hh\:mm\:ss})", {time}));
}

// ---------------------------------------------------------------- the board

void TalentBoard::InitData(TalentTree& tree, MessageId selected) {
    _tree = &tree;
    _message = selected;
    enhanceBtn->onClick = [this] { OnClickLearn(); };
    Sub(this, selected, [this](const Message& m) {
        _selected = m.As<int>();
        for (const auto& element : _elements) element->SetSelected(element->Id() == _selected);
        detail->InitData(*_tree, _selected);
        LoadButton();
    });
    lineSample->Owner().SetActive(false);
}

void TalentBoard::Build() {
    engine::Templates& templates = GetGame().GetTemplates();
    for (const TalentNode& node : _tree->Nodes()) {
        Object*& line = _rows[node.horizontalLine];
        if (!line) line = &templates.Make(row, scroll->_content)->GetBelow<Row>()->Owner();
        auto* made = templates.Make(element, line)->Get<TalentElement>();
        made->InitData(*_tree, node.id);
        made->selectBtn->onClick = [this, id = node.id] { Select(id); };
        _elements.push_back(made);
    }
    for (const TalentNode& node : _tree->Nodes())
        for (const MasteryBuffIdRequire& before : node.buffIdRequires) {
            TalentElement* to = Find(before.requireBuffId);
            if (!to) continue;
            auto* line = templates.Copy(lineSample->Owner(), lineSample->Owner().Parent())->Get<LineBetween>();
            line->Join(Find(node.id)->Owner(), to->Owner());
            _lines.push_back({before.requireBuffId, line});
        }
}

// Highlights each row whose nodes are all at their maximum level. A node without a maximum counts from level 1 on.
void TalentBoard::HighlightFullRows() {
    for (const auto& [number, line] : _rows) {
        Object* whole = line->Parent()->Child("whole");
        if (!whole) continue;
        float width = 0;
        bool isWhole = true;
        for (const TalentNode& node : _tree->Nodes()) {
            if (node.horizontalLine != number) continue;
            width += Find(node.id)->Owner().Size().x;
            isWhole &= node.IsEndless() ? _tree->GetLevel(node.id) > 0 : _tree->IsMaxLevel(node.id);
        }
        whole->SetSize({width, whole->Size().y});
        whole->SetActive(isWhole);
    }
}

TalentElement* TalentBoard::Find(int id) const {
    const auto found = std::ranges::find_if(_elements, [id](const auto& element) { return element->Id() == id; });
    return found == _elements.end() ? nullptr : found->Get();
}

void TalentBoard::Open() {
    if (_elements.empty()) Build();
    ReloadData();
    Select(_tree->IsBusy() ? _tree->GetLearningId() : _tree->GetFirstNodeToLearn());
    if (const TalentElement* element = Find(_selected)) ScrollRectService::BringIntoView(*scroll, element->Owner(), 0);
}

void TalentBoard::Select(int id) { Pub(this, _message, id); }

void TalentBoard::ReloadData() {
    for (const auto& element : _elements) element->ReloadData();
    HighlightFullRows();
    for (const auto& [before, line] : _lines) {
        const bool isFull = _tree->IsMaxLevel(before);
        line->color = isFull ? colorActive : colorDeactive;
        line->SetTaut(isFull);
    }
    detail->InitData(*_tree, _selected);
    LoadButton();
}

void TalentBoard::LoadButton() {
    const bool isOpen = _tree->IsUnlocked(_selected), isFull = _tree->IsMaxLevel(_selected),
               canLearn = isOpen && !isFull && !_tree->IsBusy();
    lockObj->SetActive(!isOpen && !_tree->IsBusy());
    maxObj->SetActive(isOpen && isFull && !_tree->IsBusy());
    enhanceBtn->Owner().SetActive(canLearn);
    if (canLearn) enhanceBtn->SetData(_tree->GetCost(_selected), _tree->CanPay(_selected), !_tree->CanPay(_selected));
    if (onReload) onReload();
}

void TalentBoard::OnClickLearn() {
    const ResultCode result = _tree->Learn(_selected);
    if (result.IsSuccess()) {
        Sound::PlayUISound(Sound::AudioClipName::enhance_stat);
        _pulse.Complete();
        _pulse = engine::Punch(Find(_selected)->Owner(), {0.14f, 0.14f}, engine::Unscaled{0.35f});
    }
    if (onLearn) onLearn(result);
    else if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}
