#pragma once
// The plain widgets. What they look like stands in templates; the game's own buttons and cards are in src/uikit.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/draw/canvas.h"
#include "engine/draw/text.h"
#include "engine/input.h"
#include "engine/object.h"
#include "engine/puppet/puppet_player.h"
#include "engine/tween.h"

namespace engine {

ENUM(ImageFill, None, Horizontal, Vertical, Radial)
ENUM(TextAlign, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// A sprite in the object's rectangle.
class Image : public Component {
public:
    void SetSprite(const Sprite* picture) { _sprite = picture, sprite.clear(); }  // null shows nothing
    void SetSprite(std::string_view path);                                        // "icon_currency/gold"
    const Sprite* GetSprite() const { return _sprite; }
    Color color;
    ImageFill fill = ImageFill::None;
    float amount = 1;        // the share of the picture that shows, 0 to 1
    bool fromEnd = false;    // `fill` begins at the opposite end; a radial one turns the other way
    bool keepShape = false;  // fits into the rectangle without stretching
    bool flip = false;
    bool glow = false;
    float borderScale = 1;
    std::string sprite;  // as the template names it
    DESCRIBE(Image, sprite, color, fill, amount, fromEnd, keepShape, flip, glow, borderScale)

protected:
    void Created() override;
    void Draw(Canvas& canvas) override;

private:
    const Sprite* _sprite = nullptr;
};

// A plain coloured or shaded rectangle.
class Shade : public Component {
public:
    Color color, upper{1, 1, 1, 0};  // with `shaded` it changes from `color` at the bottom to `upper` at the top
    bool shaded = false;             // whether the colour changes from the bottom to the top
    DESCRIBE(Shade, color, upper, shaded)

protected:
    void Draw(Canvas& canvas) override;
};

// Clips the objects below its own in the object tree: to its rectangle or, if `shape` names a sprite, to that sprite's shape.
class Mask : public Component {
public:
    std::string shape;
    bool inverted = false;
    DESCRIBE(Mask, shape, inverted)

protected:
    void Created() override;
    void Draw(Canvas& canvas) override;
    void DrawAfterChildren(Canvas& canvas) override;

private:
    const Sprite* _sprite = nullptr;
};

class Text : public Component {
public:
    void Set(std::string_view text);  // nothing happens when it is the same
    const std::string& Get() const { return text; }
    Vec2 Measure();              // the size of the text, laid out for the object's present size
    const TextLayout& Layout();  // where every character stands
    std::string text;            // "@key" is looked up when the template is made
    float fontSize = 40, smallest = 0, outline = 0, lineSpacing = 1;
    Color color = Color::FromHex(0x4a2f2a), outlineColor = Color::FromHex(0x2b2447);
    TextAlign align = TextAlign::Center;
    bool wrap = false, markup = true;
    // The object gets as wide as the letters, or with `wrap` as high. The letters shrink down to `smallest` to stay within its first width.
    bool fit = false;
    int32_t maxLines = 0;
    void Fit();
    DESCRIBE(Text, text, fontSize, smallest, outline, lineSpacing, color, outlineColor, align, wrap, markup, fit, maxLines)

protected:
    void Enabled() override;
    void Draw(Canvas& canvas) override;

private:
    void Update();
    void Update(Vec2 box);
    float _maxWidth = -1, _fittedSize = 0;  // with `fit`: the widest it may get, and the size that it shrank to
    TextLayout _layout;
};

// Answers a tap. Squashes to 0.9 and clicks, whatever the game speed; a disabled one does nothing (interactable="false").
class Button : public Touchable {
public:
    std::function<void()> onClick;  // copied before it is called, so it may be replaced meanwhile
    void SetInteractable(bool on);
    bool GetInteractable() const { return interactable; }
    virtual void Click();  // plays its sound and calls onClick, unless the button is disabled or hidden
    bool interactable = true;
    bool squash = true;
    bool greyWhenDisabled = true;
    std::string sound = "button_click";  // none when empty
    DESCRIBE(Button, interactable, squash, greyWhenDisabled, sound)

    void OnDown(const PointerEvent& e) override;
    void OnUp(const PointerEvent& e) override;
    void OnClick(const PointerEvent& e) override;
    void OnCancelled() override;
    void OnEnter(const PointerEvent& e) override;

protected:
    void Created() override;
    void Disabled() override;

private:
    void Squash(float share);  // scales the button to this share of its usual size, within a moment
    Vec2 _scale{1, 1};         // of the object while it is not pressed
    bool _pressed = false;
    Tween _tween;  // squashes the button, or brings it back to its usual size
};

// A switch that is on or off. Switching a toggle on switches off all others below the same ToggleGroup.
class Toggle : public Touchable {
public:
    std::function<void(bool)> onChange;
    std::vector<std::function<void(bool)>> alsoOnChange;  // more listeners, for components of the template: the view sets onChange
    void Set(bool on, bool tell = true);
    bool IsOn() const { return on; }
    bool on = false;
    bool interactable = true;
    Ref<Object> _on, _off;  // shown while on, while off
    DESCRIBE(Toggle, on, interactable, (_on, Optional), (_off, Optional))
    void OnClick(const PointerEvent& e) override;

protected:
    void Created() override;
};

class ToggleGroup : public Component {
public:
    bool mayBeEmpty = false;  // a tap on the toggle that is on switches it off
    Toggle* ChosenToggle();
    DESCRIBE(ToggleGroup, mayBeEmpty)
};

class Slider : public Touchable {
public:
    std::function<void(float)> onChange;
    void Set(float value, bool tell = true);  // kept between `low` and `high`; with `tell` onChange hears of it
    float value = 0, low = 0, high = 1;
    bool interactable = true;
    Ref<Image> _fill;
    Ref<Object> _handle;
    DESCRIBE(Slider, value, low, high, interactable, (_fill, Optional), (_handle, Optional))
    bool WantsDrag() const override { return interactable; }
    bool Drags(Vec2 way) const override;
    void OnDown(const PointerEvent& e) override;
    void OnDrag(const PointerEvent& e) override;

protected:
    void Created() override;
};

// Shows the chosen option and opens a list of all. `_row` is the button in `_list` that each option gets a copy of.
class DropDown : public Touchable {
public:
    std::function<void(int)> onChange;
    void SetOptions(std::vector<std::string> options);
    void Choose(int index, bool tell = true);
    int ChosenIndex() const { return _chosen; }
    Ref<Text> _label;
    Ref<Object> _list;
    Ref<Button> _row;
    std::string sound = "button_click";
    DESCRIBE(DropDown, _label, _list, _row, sound)
    void OnClick(const PointerEvent& e) override;
    void OnCancelled() override;

protected:
    void Created() override;

private:
    void Open(bool open);
    std::vector<std::string> _options;
    std::vector<Ref<Object>> _rows;
    int _chosen = -1;
};

class TextInput : public Touchable {
public:
    std::function<void(const std::string&)> onChange, onEndTyping;
    void Set(std::string_view text);
    const std::string& Get() const { return _value; }
    int32_t maxLength = 0;  // in letters; 0 for any
    bool secret = false;
    Ref<Text> _text, _hint;
    DESCRIBE(TextInput, maxLength, secret, _text, (_hint, Optional))
    void OnClick(const PointerEvent& e) override;
    void Type(const InputEvent& event);
    void EndTyping();

protected:
    void Created() override;
    void Disabled() override;
    void Frame(float seconds) override;
    void Draw(Canvas& canvas) override {}  // components without it are not asked to draw after their children either
    void DrawAfterChildren(Canvas& canvas) override;

private:
    void Show(bool cursor);
    std::string _value;
    size_t _cursor = 0;           // in bytes from the start of _value
    int _caret = -1;              // the same in the text that is shown; -1 while the caret is hidden
    bool _isAllSelected = false;  // all of the text is selected: what is typed next replaces it
    float _blinkSeconds = 0;      // since the caret began to blink
};

// Lays its switched-on children out; at once when asked, otherwise before the next drawing. It notices children that come, go or
// grow; what `align` says counts for the room that is left over.
class Layout : public Component {
public:
    virtual void Arrange() = 0;  // lays the children out at once
    void MarkChanged() { _changed = true; }
    float spacing = 0;
    Vec2 low, high;   // padding: left and bottom, right and top
    bool fit = true;  // the layout gets as long as its content: a row in width, a column or grid in height
    TextAlign align = TextAlign::Center;
    DESCRIBE(Layout, spacing, low, high, fit, align)

protected:
    void Enabled() override { _changed = true; }
    void LateFrame(float seconds) override;

private:
    bool _changed = true;
    double _lastHash = 0;  // of all sizes for which the children were last arranged
    int64_t _layoutChanges = -1;
};

class Row : public Layout {
public:
    void Arrange() override;
    DESCRIBE(Row)
};

class Column : public Layout {
public:
    void Arrange() override;
    DESCRIBE(Column)
};

class Grid : public Layout {
public:
    void Arrange() override;
    Vec2 cell{100, 100};
    Vec2 gap;
    int32_t columns = 0;  // 0: as many as fit
    DESCRIBE(Grid, cell, gap, columns)
};

// A window onto a larger content, moved by dragging, flicking and the wheel.
class ScrollView : public Touchable {
public:
    bool horizontal = false, vertical = true;
    bool scrolls = true;  // off: stands still
    Ref<Object> _content;
    std::function<void(Vec2)> onScroll;  // gets the new position, as Normalized() gives it
    DESCRIBE(ScrollView, horizontal, vertical, scrolls, _content)
    Vec2 Normalized() const;  // how far the content is scrolled: 0 is its left or bottom end, 1 its right or top end
    void SetNormalized(Vec2 position);
    void StopMoving();
    void MoveBy(Vec2 way);  // moves the content, also past its limits
    void MoveIntoLimits();  // moves the content back within its limits at once, after it has changed
    bool WantsPress() const override { return false; }
    bool WantsDrag() const override { return scrolls; }
    bool Drags(Vec2 way) const override;
    void OnDragBegin(const PointerEvent& e) override;
    void OnDrag(const PointerEvent& e) override;
    void OnDragEnd(const PointerEvent& e) override;
    void OnCancelled() override;
    void OnWheel(Vec2 amount) override;

protected:
    void Disabled() override;
    void Draw(Canvas& canvas) override;
    void DrawAfterChildren(Canvas& canvas) override;
    void LateFrame(float seconds) override;

private:
    struct Rest {  // the state in which the content last came to rest: while nothing in it changes, no frame has to move the content
        int64_t shapes = -1;
        Vec2 position, scale;
        bool operator==(const Rest&) const = default;
    };
    Vec2 _speed, _draggedThisFrame;
    bool _dragging = false, _hasNoPositionYet = true;
    Rest _rest;
};

// A list of any length, on a scroll view or below it, that only keeps as many rows as can be seen. `row` is the key of the row's template.
class RecycledList : public Component {
public:
    std::string row;
    float rowHeight = 100, spacing = 0;
    int32_t columns = 1;
    DESCRIBE(RecycledList, row, rowHeight, spacing, columns)
    void Show(int count, std::function<void(Object& row, int index)> fill);
    void Refresh();  // fills the visible rows anew
    void ScrollTo(int index, bool animated = false);
    Object* RowAt(int index) const;  // null when it is out of sight

protected:
    void LateFrame(float seconds) override;

private:
    ScrollView* View() const;
    void Update();
    std::function<void(Object&, int)> _fill;
    std::vector<Object*> _rows;
    size_t _shownRows = 0;  // how many of _rows are shown
    int _count = 0, _first = -1;
};

// A puppet's file and sprites, shared by all who show it.
struct LoadedPuppet {
    std::shared_ptr<const PuppetData> data;
    std::vector<const Sprite*> sprites;
};

// All puppets that the game has loaded, by key. Each is read from its file once.
class LoadedPuppets {
public:
    const LoadedPuppet* Find(std::string_view key);  // null, with the reason in the log, when there is none

private:
    std::map<std::string, std::unique_ptr<LoadedPuppet>, std::less<>> _puppets;
};

// A puppet, in the world or in a view. Its player has the tracks 0 to 3; onHappening is told of events and ends of clips.
class PuppetView : public Component {
public:
    std::string puppet;  // "character_spine_101"
    std::string clip;    // played in a loop from the start
    std::string first;   // a clip that plays once whenever the puppet appears, before `clip`. Without `clip` its last pose stays
    std::string skin;
    float scale = 1;
    Color color;
    DESCRIBE(PuppetView, puppet, clip, first, skin, scale, color)
    bool SetPuppet(std::string_view key);  // false when there is none; running clips of the same name go on
    PuppetPlayer& Player() { return _player; }
    std::function<void(const PuppetHappening&)> onHappening;  // events of the clips and their ends

protected:
    void Created() override;
    void Enabled() override;
    void Frame(float seconds) override;
    void Draw(Canvas& canvas) override;

private:
    PuppetPlayer _player;
    const LoadedPuppet* _figure = nullptr;
    std::vector<Quad> _quads;
};

// Registers all widgets and the components of the world with the templates: images, buttons, cameras, scenery, particles, contact areas.
void RegisterWidgets(Templates& templates);

}  // namespace engine
