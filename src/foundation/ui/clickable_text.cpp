#include "foundation/ui/clickable_text.h"

#include <algorithm>

#include "engine/game.h"
#include "engine/log.h"

using engine::Vec2;

// ---------------------------------------------------------------- links in a text

std::vector<LinkTagIndices> TextDetectCharacterHelper::ExtractLinkTagIndices(std::string_view input) {
    constexpr std::string_view kOpen = "<color=", kClose = "</color>";
    std::vector<LinkTagIndices> links;
    for (size_t at = 0; (at = input.find(kOpen, at)) != std::string_view::npos;) {
        const size_t close = input.find(kClose, at), lineBreak = input.find('\n', at);
        if (close == std::string_view::npos) break;
        if (lineBreak < close) {  // a link does not run over a written line break
            at = lineBreak;
            continue;
        }
        const size_t end = close + kClose.size();
        links.push_back({static_cast<int>(at), static_cast<int>(end) - 1, ExtractContentBetweenLinkTags(input.substr(at, end - at))});
        at = end;
    }
    return links;
}

const LinkTagIndices* TextDetectCharacterHelper::IsIndexInsideLinkTag(int index, const std::vector<LinkTagIndices>& links) {
    for (const auto& link : links)
        if (index >= link.StartIndex && index <= link.EndIndex) return &link;
    return nullptr;
}

std::string TextDetectCharacterHelper::ExtractContentBetweenLinkTags(std::string_view tagged) {
    const size_t open = tagged.find('>'), close = tagged.find("</color>");
    if (!tagged.starts_with("<color=") || open == std::string_view::npos || close == std::string_view::npos || open > close)
        return std::string(tagged);
    return std::string(tagged.substr(open + 1, close - open - 1));
}

void OpenWebAddress(std::string_view address) {
    const bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    if (!isWeb ||
        std::any_of(address.begin(), address.end(), [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == '"' || c == '\\'; })) {
        return engine::LogWarning("\"{}\" is no web address and is not opened", address);
    }
    engine::Game::Current().GetDevice().OpenLink(std::string(address));
}

// ---------------------------------------------------------------- the widget

void ClickableText::InitData(ClickableTextDescriptionMessage message, ClickAction action) {
    _message = std::move(message);
    _onClickAction = std::move(action);
    textTarget->Set(_message.Content);
    _isTextNew = true;
}

void ClickableText::LateFrame(float) {
    const Vec2 size = textTarget->Owner().Size();
    if (!std::exchange(_isTextNew, false) && size == _lastSize) return;
    _lastSize = size;
    UpdateUnderLine();
}

void ClickableText::UpdateUnderLine() {
    for (const auto& line : _allLines)
        if (line) line->SetActive(false);
    const engine::TextLayout& layout = textTarget->Layout();
    const auto lines = layout.Lines();
    const auto letters = layout.Characters();
    size_t used = 0;
    for (const LinkTagIndices& link : TextDetectCharacterHelper::ExtractLinkTagIndices(_message.Content)) {
        if (!_message.TextClickableMapping.contains(link.Context)) continue;
        for (int number = 0; number < static_cast<int>(lines.size()); ++number) {  // underlines the link on each line that it runs over
            float left = 1e9f, right = -1e9f;
            for (int i = link.StartIndex; i <= link.EndIndex && i < static_cast<int>(letters.size()); ++i) {
                const auto& letter = letters[static_cast<size_t>(i)];
                if (letter.line != number || letter.advance <= 0) continue;
                left = std::min(left, letter.x);
                right = std::max(right, letter.x + letter.advance);
            }
            if (left >= right) continue;
            if (used == _allLines.size()) {
                Object* made = Object::Make("underline", &textTarget->Owner());
                made->blocksInput = false;
                made->SetAnchors({0, 0}, {0, 0});
                made->SetPivot({0, 1});
                made->Add<engine::Shade>();
                _allLines.emplace_back(made);
            }
            Object& line = *_allLines[used++];
            const auto& on = lines[static_cast<size_t>(number)];
            const float thickness = std::max(2.f, std::abs(on.top - on.bottom) / 10);
            line.Get<engine::Shade>()->color = underline;
            line.SetSizeDelta({right - left, thickness});
            line.JumpTo({left, on.baseline - thickness});
            line.SetActive(true);
        }
    }
}

void ClickableText::OnClick(const engine::PointerEvent& e) {
    const Object& owner = textTarget->Owner();
    const Vec2 inBox = owner.WorldPlace().Inverse() * e.start - owner.LocalRect().Low();
    const int letter = textTarget->Layout().CharacterAt(inBox);
    if (letter < 0) return;
    const auto links = TextDetectCharacterHelper::ExtractLinkTagIndices(_message.Content);
    const LinkTagIndices* link = TextDetectCharacterHelper::IsIndexInsideLinkTag(letter, links);
    if (!link) return;
    const auto found = _message.TextClickableMapping.find(link->Context);
    if (const ClickAction answer = _onClickAction; answer && found != _message.TextClickableMapping.end())
        answer(_message.Id, found->second);
}
