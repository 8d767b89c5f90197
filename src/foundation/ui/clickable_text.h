#pragma once
// Texts with words that the player can tap. In the content a link is whatever stands between <color=...> and </color>.
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/ui/view.h"

// A text in which some words can be tapped.
struct ClickableTextDescriptionMessage {
    int Id = 0;  // passed to the ClickAction when a link is tapped
    std::string Content;
    std::map<std::string, int> TextClickableMapping;  // the words that can be tapped, and their link ids
};

// The place of a link in a text: its first and last byte, counted with the markup.
struct LinkTagIndices {
    int StartIndex = 0, EndIndex = 0;
    std::string Context;  // the link's words without the markup
};

struct TextDetectCharacterHelper {  // finds the links in a text
    // Every part of the text that is written as <color=…>words</color> counts as a link.
    static std::vector<LinkTagIndices> ExtractLinkTagIndices(std::string_view input);
    // Null: the index is in no link.
    static const LinkTagIndices* IsIndexInsideLinkTag(int index, const std::vector<LinkTagIndices>& links);
    static std::string ExtractContentBetweenLinkTags(std::string_view tagged);  // "text" for "<color=…>text</color>"; other texts unchanged
};

// Opens an address in the device's browser. Anything but a web address is refused, as the device might start a program for it.
void OpenWebAddress(std::string_view address);

// A text whose links are underlined, and call a ClickAction when they are tapped.
class ClickableText : public engine::Touchable {
public:
    using ClickAction = std::function<void(int messageId, int linkId)>;
    engine::Color underline = {1, 0.92156863f, 0.015686275f, 1};
    Ref<Text> textTarget;  // shows the text
    DESCRIBE(ClickableText, underline, textTarget)
    void InitData(ClickableTextDescriptionMessage message, ClickAction action);
    void UpdateUnderLine();
    void OnClick(const engine::PointerEvent& e) override;

protected:
    void LateFrame(float seconds) override;

private:
    ClickAction _onClickAction;
    ClickableTextDescriptionMessage _message;  // the shown text and its links
    std::vector<Ref<Object>> _allLines;        // the underlines of the links
    engine::Vec2 _lastSize;                    // the text's size when the links were last underlined
    bool _isTextNew = false;                   // the text has changed, and its links are not underlined yet
};

// Opens one fixed address wherever it is tapped.
class ClickableTextHyperLink : public engine::Touchable {
public:
    std::string link;
    DESCRIBE(ClickableTextHyperLink, link)
    void OnClick(const engine::PointerEvent&) override { OpenWebAddress(link); }
};
