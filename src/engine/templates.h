#pragma once
// Templates of objects, for views and battle alike: <key>.xml anywhere below assets/views or assets/objects. No two have the same key.
//
//   <object size="900 1200" pivot="0.5 0.5">              the template's root; named like the key unless it says name=
//     <has.ModalExample/>                                 a component on the enclosing object; attributes are its fields
//     <Image name="_card" sprite="ui/card" anchors="fill"/>       a child with a component of that class
//     <Text name="_title" text="@ring_title" size="600 80" fontSize="52" pos="0 420"/>
//     <use template="button_green" name="_enhanceButton" pos="0 -480"> <set at="_label" text="@enhance"/> </use>
//     <object name="_rings"> ... </object>                a plain child
//   </object>
//
// Attributes of the object itself: name, pos, size, pivot, anchors ("fill", "left", "top right", "0 0 1 0.5"), margin (with
// "fill": left top right bottom), scale, rotation, active, alpha, tint, order, interactable, blocksInput, survives. All others
// go to the fields of the component. A text that begins with @ is looked up in the string tables.
// A described field that is a Ref is filled with the nearest object below of that name that has such a component (or with the
// object itself for Ref<Object>); a vector of Refs with the children of the object of that name, in order. A missing one fails
// the load unless it is marked Optional. Errors name file and line.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

namespace engine {

// Finds templates by their keys, and makes objects from them.
class Templates {
public:
    explicit Templates(Game& game);
    ~Templates();

    // Component classes that templates may name. Called from the subsystems' Register.
    template <class... Components>
    void Register() {
        (Register(ClassOf<Components>()), ...);
    }
    void Register(const ComponentClass& componentClass);

    // Gives the text of a key written as "@key"; false when there is none. The game's localisation sets it.
    std::function<bool(std::string_view key, std::string& text)> translate;

    bool Has(std::string_view key);
    // A copy of the template below `parent`, or null with the reason in the log. All components are made and linked before the
    // first Created. Without `active` the copy stays switched off.
    Object* Make(std::string_view key, Object* parent, bool active = true);
    // One more object like `original`, made from the same part of its template (a row, a cell): as it
    // is written there, not as `original` looks now.
    Object* Copy(Object& original, Object* parent, bool active = true);
    // Everything wrong with all templates under assets, one line each with file and line number; for the test that checks them.
    std::vector<std::string> CheckAll();
    std::vector<std::string> Keys();

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
