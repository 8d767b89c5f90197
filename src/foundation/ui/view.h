#pragma once
// What the navigator shows. A view is a template <key>.xml below assets/views, whose root has a component derived from Modal, Screen,
// Activity or Sheet:
//
//   class ModalExample : public Modal {
//       DESCRIBE(ModalExample, _ownedCount, _rings)
//   public:
//       Task<> Initialize(Args args) override;      // args.Get<int>(0): what the opening call gave
//   private:
//       Ref<Text> _ownedCount;
//       Ref<RecycledList> _rings;
//   };
//
// The containers call the hooks; the Will ones may take their time, and the transition waits for them. A view that is opened
// again is a new one. Waits tied to *this end when it closes.
#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/widgets.h"
#include "foundation/messages.h"

using engine::Button, engine::Column, engine::Grid, engine::Image, engine::Object, engine::RecycledList, engine::Ref, engine::Row,
    engine::ScrollView, engine::Slider, engine::Task, engine::Text, engine::Toggle;
using engine::EnumName, engine::EnumValue;

using Action = std::function<void()>;

// What an opening call hands to its view: any copyable values. Cheap to copy.
class Args {
public:
    Args() = default;
    Args(std::initializer_list<std::any> values) : _values(std::make_shared<std::vector<std::any>>(values)) {}
    size_t Count() const { return _values ? _values->size() : 0; }
    // The value at this index. Null if there is none or, with an error in the log, if its type is another.
    template <class T>
    const T* Get(size_t index) const {
        if (index >= Count() || !(*_values)[index].has_value()) return nullptr;
        const T* value = std::any_cast<T>(&(*_values)[index]);
        if (!value) ReportWrongKind(index, engine::TypeName<T>());
        return value;
    }
    template <class T>
    T Or(size_t index, T otherwise) const {
        const T* value = Get<T>(index);
        return value ? *value : otherwise;
    }

private:
    static void ReportWrongKind(size_t index, std::string_view wanted);
    std::shared_ptr<const std::vector<std::any>> _values;
};

// How a view appears and disappears. Default is what the settings of its container say.
ENUM(PaperMotion, Default, None, Fade, Unfold, Rise, Drop, Curtain)

// Base of all views. It takes the taps on its pictures that none of its widgets wants, so that nothing behind the view is touched by mistake.
class View : public engine::Touchable {
public:
    virtual Task<> Initialize(Args args) { return {}; }
    virtual Task<> Cleanup(Args args) { return {}; }  // called last, when the view has closed, before it is pooled or destroyed

    PaperMotion enters = PaperMotion::Default, leaves = PaperMotion::Default;
    DESCRIBE(View, enters, leaves)

    const std::string& Key() const { return Owner().TemplateKey(); }
    bool IsTransitioning() const { return _transitioning; }
    // Plays the motion with which the view appears or disappears. The task ends when the motion is over.
    Task<> PlayMotion(PaperMotion motion, bool entering, engine::Life& life);
    bool Hits(engine::Vec2 localPoint) const override;

private:
    bool _transitioning = false;
    engine::Tween _motion;
};

// A view that lies on a stack: pushed onto it, covered by the next, seen again, and popped.
class StackedView : public View {
public:
    virtual Task<> WillPushEnter(Args args) { return {}; }  // this view is being pushed; it appears when the task has ended
    virtual void DidPushEnter(Args args) {}                 // this view has been pushed and is fully shown
    virtual Task<> WillPushExit(Args args) { return {}; }   // another view is being pushed onto this one
    virtual void DidPushExit(Args args) {}                  // another view has been pushed onto this one
    virtual Task<> WillPopEnter(Args args) { return {}; }   // the view above this one is being closed
    virtual void DidPopEnter(Args args) {}                  // the view above this one has been closed
    virtual Task<> WillPopExit(Args args) { return {}; }    // this view is being closed
    virtual void DidPopExit(Args args) {}                   // this view has been closed
    DESCRIBE(StackedView)
};

class Modal : public StackedView {
public:
    DESCRIBE(Modal)
};

class Screen : public StackedView {
public:
    DESCRIBE(Screen)
};

// A view that is shown side by side with other activities. A container shows at most one of each key.
class Activity : public View {
public:
    virtual Task<> WillShow(Args args) { return {}; }
    virtual void DidShow(Args args) {}
    virtual Task<> WillHide(Args args) { return {}; }
    virtual void DidHide(Args args) {}
    DESCRIBE(Activity)
};

// A page of a view that has tabs.
class Sheet : public View {
public:
    virtual Task<> WillEnter(Args args) { return {}; }
    virtual void DidEnter(Args args) {}
    virtual Task<> WillExit(Args args) { return {}; }
    virtual void DidExit(Args args) {}
    DESCRIBE(Sheet)
};

// The dark layer behind a modal. A tap on it closes the modal, unless the opening call forbids it.
class ModalBackdrop : public View {
public:
    bool closeModalWhenClicked = true;
    Ref<engine::Shade> _shade;
    DESCRIBE(ModalBackdrop, closeModalWhenClicked, _shade)
    // Called each time the backdrop appears. An argument without a value keeps the template's setting.
    void SetUp(std::optional<float> alpha, std::optional<bool> closeWhenClicked);
    bool Hits(engine::Vec2) const override { return true; }
    void OnClick(const engine::PointerEvent& e) override;

protected:
    void Created() override { _templateAlpha = _shade->color.a; }

private:
    float _templateAlpha = 1;
    bool _closesOnClick = true;
};
