#include <algorithm>

#include "engine/game.h"
#include "engine/widgets.h"

namespace engine {

// These step over and count whole letters of a UTF-8 text, which may have several bytes each.
static bool IsContinuation(unsigned char byte) { return (byte & 0xC0) == 0x80; }
// Returns where the letter that ends at `at` begins, as an index of a byte.
static size_t LetterBefore(const std::string& text, size_t at) {
    while (at > 0 && IsContinuation(static_cast<unsigned char>(text[--at]))) {}
    return at;
}
// Returns where the letter that begins at `at` ends, as an index of a byte.
static size_t LetterAfter(const std::string& text, size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && IsContinuation(static_cast<unsigned char>(text[at]))) ++at;
    return at;
}
static size_t CountLetters(std::string_view text) {
    return static_cast<size_t>(
        std::count_if(text.begin(), text.end(), [](char c) { return !IsContinuation(static_cast<unsigned char>(c)); }));
}

void TextInput::Created() {
    _text->markup = false;  // tags such as <b> are shown as the player has typed them
    Show(false);
}

void TextInput::Set(std::string_view text) {
    _value = ValidText(text);
    _cursor = _value.size();
    _isAllSelected = false;
    Show(false);
}

void TextInput::Show(bool cursor) {
    std::string shown = secret ? std::string() : _value;
    size_t at = _cursor;
    if (secret) {
        for (size_t i = CountLetters(_value); i > 0; --i) shown += "•";
        at = CountLetters(std::string_view(_value).substr(0, _cursor)) * std::string_view("•").size();
    }
    _caret = cursor && !_isAllSelected ? static_cast<int>(at) : -1;
    _text->Owner().alpha = _isAllSelected ? 0.5f : 1;
    _text->Set(shown);
    if (_hint) _hint->Owner().SetActive(_value.empty() && GetGame().GetInput().FocusedTextInput() != this);
}

// Draws the caret: a bar of its own, so that the letters stand still while it blinks.
void TextInput::DrawAfterChildren(Canvas& canvas) {
    if (_caret < 0) return;
    const TextLayout& layout = _text->Layout();
    const bool isEmpty = _text->Get().empty();
    float x = 0;
    if (_caret > 0) {
        const auto& before = layout.Characters()[LetterBefore(_text->Get(), static_cast<size_t>(_caret))];
        x = before.line < 0 ? layout.Size().x : before.x + before.advance;
    }
    const Rect box = _text->Owner().LocalRect();
    const float height = isEmpty ? _text->fontSize : layout.UsedFontSize();
    const Vec2 low = _text->Owner().LocalPlace() * Vec2{box.x + x, box.y + (box.h - height) / 2};
    canvas.FillRect({low.x - 3, low.y, 3, height}, _text->color);
}

void TextInput::OnClick(const PointerEvent&) {
    GetGame().GetInput().SetFocusedTextInput(this);
    _cursor = _value.size();
    _isAllSelected = false;
    _blinkSeconds = 0;
    Show(true);
}

void TextInput::EndTyping() {
    _isAllSelected = false;
    Show(false);
    if (const auto heard = onEndTyping) heard(_value);
}

void TextInput::Disabled() {
    if (GetGame().GetInput().FocusedTextInput() == this) GetGame().GetInput().SetFocusedTextInput(nullptr);
}

void TextInput::Frame(float seconds) {
    if (GetGame().GetInput().FocusedTextInput() != this) return;
    _blinkSeconds += seconds;
    Show(std::fmod(_blinkSeconds, 1.f) < 0.6f);
}

void TextInput::Type(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    const std::string before = _value;
    const auto insert = [this](std::string_view given) {
        const std::string text = ValidText(given);
        for (size_t i = 0; i < text.size();) {
            size_t end = i + 1;
            while (end < text.size() && IsContinuation(static_cast<unsigned char>(text[end]))) ++end;
            const std::string letter = text.substr(i, end - i);
            i = end;
            if (static_cast<unsigned char>(letter[0]) < 32 || letter[0] == 127) continue;
            if (maxLength > 0 && CountLetters(_value) >= static_cast<size_t>(maxLength)) return;
            _value.insert(_cursor, letter);
            _cursor += letter.size();
        }
    };
    const bool replaces =
        event.kind == Kind::Text || event.kind == Kind::Paste || event.kind == Kind::Erase || event.kind == Kind::EraseForward;
    if (event.kind != Kind::Copy && std::exchange(_isAllSelected, event.kind == Kind::SelectAll && !_value.empty()) && replaces) {
        _value.clear();
        _cursor = 0;
    }
    switch (event.kind) {
        case Kind::SelectAll: break;
        case Kind::Text: insert(event.text); break;
        case Kind::Paste: insert(GetGame().GetDevice().Clipboard()); break;
        case Kind::Copy:
            if (!secret) GetGame().GetDevice().SetClipboard(_value);
            break;
        case Kind::Erase: {
            const size_t from = LetterBefore(_value, _cursor);
            _value.erase(from, _cursor - from);
            _cursor = from;
            break;
        }
        case Kind::EraseForward: _value.erase(_cursor, LetterAfter(_value, _cursor) - _cursor); break;
        case Kind::Left: _cursor = LetterBefore(_value, _cursor); break;
        case Kind::Right: _cursor = LetterAfter(_value, _cursor); break;
        case Kind::Home: _cursor = 0; break;
        case Kind::End: _cursor = _value.size(); break;
        case Kind::Enter: return GetGame().GetInput().SetFocusedTextInput(nullptr);
        default: return;
    }
    _blinkSeconds = 0;
    Show(true);
    if (const auto heard = onChange; heard && _value != before) heard(_value);
}

}  // namespace engine
