#include "engine/templates.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include <fmt/format.h>
#include <pugixml.hpp>

#include "engine/draw/atlas.h"
#include "engine/game.h"
#include "engine/log.h"

namespace engine {

namespace {

// An attribute of an XML element, as the template's file has it.
struct Attribute {
    std::string name, value;
    mutable bool seen = false;  // whether the picture or text that `value` names has been looked up, and reported if it is missing
};

// A component that a template gives to an object, with the attributes that fill its fields.
struct ComponentEntry {
    const ComponentClass* component;
    std::vector<Attribute> fields;
    int line = 0;
};

// Attributes that change an object inside a template that is used.
struct Override {
    std::string at;  // the path from the used template's root to the object that is changed
    std::vector<Attribute> attributes;
    int line;
};

// One object of a template as it is written.
struct Node {
    const std::string* file;
    int line = 0;
    std::vector<Attribute> own;  // of the object itself, not of its components
    std::vector<ComponentEntry> componentEntries;
    std::vector<std::unique_ptr<Node>> children;
    std::string uses;                           // the key of another template, which stands in this place
    std::vector<Attribute> usedTemplateFields;  // attributes for the components at the root of the template `uses`
    std::vector<Override> overrides;
};

constexpr std::string_view kObjectAttributes[] = {"name", "pos", "size", "pivot", "anchors", "margin", "scale", "rotation", "active",
    "alpha", "tint", "order", "interactable", "blocksInput", "survives", "greyed"};

// Whether an attribute of this name belongs to the object itself and not to one of its components.
bool IsObjectAttribute(std::string_view name) {
    return std::find(std::begin(kObjectAttributes), std::end(kObjectAttributes), name) != std::end(kObjectAttributes);
}

// Reads anchors such as "fill", "left", "top right" or "0 0 1 0.5". False for any other text.
bool ParseAnchors(std::string_view text, Vec2& min, Vec2& max) {
    if (text == "fill") return min = {0, 0}, max = {1, 1}, true;
    min = max = {0.5f, 0.5f};
    std::istringstream in{std::string(text)};
    float n[4];
    if (in >> n[0] >> n[1] >> n[2] >> n[3]) return min = {n[0], n[1]}, max = {n[2], n[3]}, true;
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word;) {
        if (word == "left") min.x = max.x = 0;
        else if (word == "right") min.x = max.x = 1;
        else if (word == "bottom") min.y = max.y = 0;
        else if (word == "top") min.y = max.y = 1;
        else if (word == "wide") min.x = 0, max.x = 1;
        else if (word == "high") min.y = 0, max.y = 1;
        else if (word != "center") return false;
    }
    return true;
}

}  // namespace

struct Templates::Data {
    Game& game;
    std::map<std::string, const ComponentClass*, std::less<>> classes;
    struct File {
        std::string path;
        std::unique_ptr<Node> root;
    };
    std::map<std::string, std::unique_ptr<File>, std::less<>> files;
    std::map<std::string, std::filesystem::path, std::less<>> paths;
    std::vector<std::string> duplicates;  // templates whose name another has already
    bool arePathsKnown = false;           // whether Paths() has filled `paths`
    std::vector<std::string> errors;
    std::vector<std::string_view> keysInMaking;  // keys of the templates that are being made, to notice one that contains itself
    bool isCheckingTemplates = false;            // whether CheckAll() is running, which makes the templates only to find errors

    explicit Data(Game& g) : game(g) {}

    void Error(const Node& node, int line, std::string text) {
        errors.push_back(fmt::format("{}:{}: {}", *node.file, line ? line : node.line, text));
    }

    // Reports a missing picture or text. For CheckAll() that is an error; the game only logs it and goes on without it.
    void ReportMissingAsset(const Node& node, int line, std::string text) {
        Error(node, line, std::move(text));
        if (isCheckingTemplates) return;
        LogError("{}", errors.back());
        errors.pop_back();
    }

    // Where each template lies: below views/ and objects/ they may stand in folders, and are still asked for by their names alone.
    const std::map<std::string, std::filesystem::path, std::less<>>& Paths() {
        if (!arePathsKnown) {
            arePathsKnown = true;
            for (const char* folder : {"views", "objects"}) {
                std::error_code ignored;
                for (const auto& entry : std::filesystem::recursive_directory_iterator(game.GetOptions().assets / folder, ignored)) {
                    if (entry.path().extension() != ".xml") continue;
                    const auto [there, isNew] = paths.emplace(entry.path().stem().string(), entry.path());
                    if (!isNew)
                        duplicates.push_back(fmt::format("{}:1: {} has the same name", entry.path().string(), there->second.string()));
                }
            }
        }
        return paths;
    }

    std::filesystem::path PathOf(std::string_view key) {
        const auto it = Paths().find(key);
        return it == Paths().end() ? std::filesystem::path() : it->second;
    }

    std::unique_ptr<Node> Read(const pugi::xml_node& xml, const std::string& file, const std::function<int(const pugi::xml_node&)>& line) {
        auto node = std::make_unique<Node>();
        node->file = &file;
        node->line = line(xml);
        const std::string_view tag = xml.name();
        ComponentEntry main{nullptr, {}, node->line};
        const bool plain = tag == "object", use = tag == "use";
        if (!plain && !use) {
            const auto it = classes.find(tag);
            if (it == classes.end()) Error(*node, 0, fmt::format("there is no component \"{}\"", tag));
            else main.component = it->second;
        }
        for (const auto& a : xml.attributes()) {
            if (use && std::string_view(a.name()) == "template") node->uses = a.value();
            else if (IsObjectAttribute(a.name())) node->own.push_back({a.name(), a.value()});
            else if (use) node->usedTemplateFields.push_back({a.name(), a.value()});
            else if (main.component) main.fields.push_back({a.name(), a.value()});
            else if (plain) Error(*node, 0, fmt::format("an object has no \"{}\"", a.name()));
        }
        if (main.component) node->componentEntries.push_back(std::move(main));
        for (const auto& child : xml.children()) {
            if (child.type() != pugi::node_element) continue;
            const std::string_view name = child.name();
            if (name.starts_with("has.")) {
                const auto it = classes.find(name.substr(4));
                if (it == classes.end()) {
                    Error(*node, line(child), fmt::format("there is no component \"{}\"", name.substr(4)));
                    continue;
                }
                ComponentEntry part{it->second, {}, line(child)};
                for (const auto& a : child.attributes()) part.fields.push_back({a.name(), a.value()});
                node->componentEntries.push_back(std::move(part));
            } else if (name == "set" && use) {
                Override o{child.attribute("at").value(), {}, line(child)};
                for (const auto& a : child.attributes())
                    if (std::string_view(a.name()) != "at") o.attributes.push_back({a.name(), a.value()});
                node->overrides.push_back(std::move(o));
            } else {
                node->children.push_back(Read(child, file, line));
            }
        }
        return node;
    }

    const File* Load(std::string_view key) {
        if (const auto it = files.find(key); it != files.end()) return it->second.get();
        const auto path = PathOf(key);
        if (path.empty()) return nullptr;
        const size_t before = errors.size();
        auto file = std::make_unique<File>();
        file->path = path.string();
        std::ifstream in(path, std::ios::binary);
        std::ostringstream all;
        all << in.rdbuf();
        const std::string text = all.str();
        std::vector<ptrdiff_t> ends;  // of the lines
        for (size_t at = text.find('\n'); at != std::string::npos; at = text.find('\n', at + 1)) ends.push_back(static_cast<ptrdiff_t>(at));
        const auto lineAt = [&](ptrdiff_t offset) {
            return 1 + static_cast<int>(std::lower_bound(ends.begin(), ends.end(), offset) - ends.begin());
        };
        pugi::xml_document document;
        const auto result = document.load_buffer(text.data(), text.size());
        if (!result) errors.push_back(fmt::format("{}:{}: {}", file->path, lineAt(result.offset), result.description()));
        else file->root = Read(document.document_element(), file->path, [&](const pugi::xml_node& n) { return lineAt(n.offset_debug()); });
        if (!isCheckingTemplates) {  // logs the errors now, as each file is read only once
            for (size_t i = before; i < errors.size(); ++i) LogError("{}", errors[i]);
            errors.resize(before);
        }
        return (files[std::string(key)] = std::move(file)).get();
    }

    void SetObjectAttribute(Object& o, const Node& node, int line, const Attribute& a) {
        const auto parse = [&](auto& value) {
            if (!ParseText(TypeOf<std::decay_t<decltype(value)>>(), &value, a.value))
                Error(node, line, fmt::format("\"{}\" does not fit {}", a.value, a.name));
        };
        Vec2 v;
        if (a.name == "name") o._name = a.value;
        else if (a.name == "pos") parse(v), o.JumpTo(v);
        else if (a.name == "size") parse(v), o.SetSizeDelta(v);
        else if (a.name == "pivot") parse(v), o.SetPivot(v);
        else if (a.name == "scale") v = {1, 1}, parse(v), o._place.scale = o._lastPlace.scale = v;
        else if (a.name == "rotation") parse(o._place.rotation), o._lastPlace.rotation = o._place.rotation;
        else if (a.name == "active") parse(o._activeSelf);
        else if (a.name == "alpha") parse(o.alpha);
        else if (a.name == "tint") parse(o.tint);
        else if (a.name == "order") parse(o.order);
        else if (a.name == "greyed") parse(o.greyed);
        else if (a.name == "interactable") parse(o.interactable);
        else if (a.name == "blocksInput") parse(o.blocksInput);
        else if (a.name == "survives") parse(o.survives);
        else if (a.name == "anchors") {
            Vec2 min, max;
            if (!ParseAnchors(a.value, min, max)) Error(node, line, fmt::format("\"{}\" does not fit anchors", a.value));
            o.SetAnchors(min, max);
        } else if (a.name == "margin") {  // left top right bottom, inside the anchors
            std::istringstream in(a.value);
            float l = 0, t = 0, r = 0, b = 0;
            if (!(in >> l)) Error(node, line, fmt::format("\"{}\" does not fit margin", a.value));
            if (!(in >> t)) t = r = b = l;
            else if (!(in >> r >> b)) r = l, b = t;
            o.SetSizeDelta({-l - r, -t - b});
            o.JumpTo({Lerp(l, -r, o._pivot.x), Lerp(b, -t, o._pivot.y)});
        }
    }

    bool SetField(Component& c, const Node& node, int line, const Attribute& a, std::map<const void*, std::string>& referenceNames) {
        const Field* field = c._class->record ? c._class->record->Find(a.name) : nullptr;
        if (!field) return false;
        const Type& type = field->type();
        void* value = field->access(&c);
        if (type.kind == Type::Kind::Reference || (type.kind == Type::Kind::List && type.element().kind == Type::Kind::Reference)) {
            referenceNames[value] = a.value;
        } else if (type.kind == Type::Kind::Text && a.value.starts_with('@')) {
            auto& text = *static_cast<std::string*>(value);
            if (!game.GetTemplates().translate) text = "#" + a.value.substr(1);
            else if (!game.GetTemplates().translate(std::string_view(a.value).substr(1), text) &&
                     (isCheckingTemplates || !std::exchange(a.seen, true)))
                ReportMissingAsset(node, line, fmt::format("no text has the key \"{}\"", a.value.substr(1)));
        } else if (!ParseText(type, value, a.value)) {
            Error(node, line, fmt::format("\"{}\" does not fit {}.{}", a.value, c._class->name, a.name));
        } else if (type.kind == Type::Kind::Text && !a.value.empty() &&
                   (a.name == "sprite" || a.name == "shape" || a.name.ends_with("Sprite")) &&
                   (isCheckingTemplates || !std::exchange(a.seen, true))) {
            std::istringstream sprites(a.value);  // particles take several
            for (std::string sprite; sprites >> sprite;)
                if (!game.GetAtlases().Find(sprite)) ReportMissingAsset(node, line, fmt::format("there is no sprite \"{}\"", sprite));
        }
        return true;
    }

    // What has been made from a template so far. References between the components are filled once all exist.
    struct MadeObjects {
        std::vector<std::pair<Component*, const Node*>> components;  // in the order of the tree
        std::vector<Object*> objects;
        // By the address of a field: the name of the widget to fill it with, if the template names one.
        std::map<const void*, std::string> referenceNames;
    };

    Object* Build(const Node& node, Object* parent, MadeObjects& made) {
        Object* o = nullptr;
        if (!node.uses.empty()) {
            const File* file = Load(node.uses);
            if (!file || !file->root) {
                Error(node, 0, fmt::format("there is no template \"{}\"", node.uses));
            } else if (std::find(keysInMaking.begin(), keysInMaking.end(), node.uses) != keysInMaking.end()) {
                Error(node, 0, fmt::format("template \"{}\" contains itself", node.uses));
            } else {
                keysInMaking.push_back(node.uses);
                o = Build(*file->root, parent, made);
                keysInMaking.pop_back();
                if (o->_name.empty()) o->_name = node.uses;
                o->_templateKey = node.uses;
                for (const Attribute& a : node.usedTemplateFields) {
                    bool found = false;
                    for (const auto& c : o->_components) found = SetField(*c, node, 0, a, made.referenceNames) || found;
                    if (!found) Error(node, 0, fmt::format("no component of \"{}\" has \"{}\"", node.uses, a.name));
                }
                for (const Override& over : node.overrides) Apply(*o, node, over, made);
            }
        }
        if (!o) {
            o = Object::Make({}, nullptr);
            o->_isBeingBuilt = true;
            o->SetParent(parent);
            made.objects.push_back(o);
        }
        o->_blueprint = &node;
        // Sizes and pivots first: margins build on them.
        for (const Attribute& a : node.own)
            if (a.name != "margin") SetObjectAttribute(*o, node, 0, a);
        for (const Attribute& a : node.own)
            if (a.name == "margin") SetObjectAttribute(*o, node, 0, a);
        for (const ComponentEntry& part : node.componentEntries) {
            Component* c = o->Add(*part.component);
            made.components.emplace_back(c, &node);
            for (const Attribute& a : part.fields)
                if (!SetField(*c, node, part.line, a, made.referenceNames))
                    Error(node, part.line, fmt::format("{} has no \"{}\"", part.component->name, a.name));
        }
        for (const auto& child : node.children) Build(*child, o, made);
        return o;
    }

    static Object* At(Object& root, std::string_view path) {
        Object* target = &root;
        while (!path.empty() && target) {
            const size_t slash = std::min(path.find('/'), path.size());
            target = target->Find(path.substr(0, slash));
            path.remove_prefix(std::min(slash + 1, path.size()));
        }
        return target;
    }

    void Apply(Object& root, const Node& node, const Override& over, MadeObjects& made) {
        Object* target = At(root, over.at);
        if (!target) return Error(node, over.line, fmt::format("there is no \"{}\" in \"{}\"", over.at, node.uses));
        Set(target, node, over, made);
    }

    // Applies to the copy what the templates around the original set on it, or on objects below it.
    void ApplyOuterOverrides(Object& original, Object& copy, MadeObjects& made) {
        for (Object* around = original._parent; around; around = around->_parent) {
            std::vector<std::pair<const Node*, const Override*>> sets;
            for (const Node* node = static_cast<const Node*>(around->_blueprint); node && !node->uses.empty();) {
                for (const Override& over : node->overrides) sets.emplace_back(node, &over);
                const File* file = Load(node->uses);
                node = file ? file->root.get() : nullptr;
            }
            for (auto set = sets.rbegin(); set != sets.rend(); ++set) {  // the outermost template comes last, so its values win
                std::vector<size_t> way;                                 // from the original down to the target: which child at each step
                Object* target = At(*around, set->second->at);
                for (; target && target != &original; target = target->_parent) {
                    const auto& siblings = target->_parent ? target->_parent->_children : original._children;
                    way.push_back(static_cast<size_t>(std::ranges::find(siblings, target) - siblings.begin()));
                }
                if (!target) continue;  // this <set> changes an object outside the original
                Object* there = &copy;
                for (auto step = way.rbegin(); step != way.rend() && there; ++step)
                    there = *step < there->_children.size() ? there->_children[*step] : nullptr;
                if (there) Set(there, *set->first, *set->second, made);
            }
        }
    }

    void Set(Object* target, const Node& node, const Override& over, MadeObjects& made) {
        for (const Attribute& a : over.attributes) {
            if (IsObjectAttribute(a.name)) {
                SetObjectAttribute(*target, node, over.line, a);
                continue;
            }
            bool found = false;
            for (const auto& c : target->_components) found = SetField(*c, node, over.line, a, made.referenceNames) || found;
            if (!found) Error(node, over.line, fmt::format("\"{}\" has no \"{}\"", over.at, a.name));
        }
    }

    // Fills each reference of one component from the object that has the field's name and lies below the component's own in the tree.
    void LinkReferences(Component& c, const Node& node, const MadeObjects& made) {
        if (!c._class->record) return;
        for (const Field& field : c._class->record->Fields()) {
            const Type& type = field.type();
            const bool list = type.kind == Type::Kind::List && type.element().kind == Type::Kind::Reference;
            if (!list && type.kind != Type::Kind::Reference) continue;
            void* value = field.access(&c);
            const auto renamed = made.referenceNames.find(value);
            const std::string_view name = renamed == made.referenceNames.end() ? field.name : std::string_view(renamed->second);
            const ReferenceOps& ops = *(list ? type.element().reference : type.reference);
            const auto assign = [&ops](void* target, Object& from) {
                if (ops.assignObject) return ops.assignObject(target, from);
                for (const auto& part : from._components)
                    if (ops.assign(target, part.get())) return true;
                return false;
            };

            bool named = false, filled = false;
            std::deque<Object*> queue(c.Owner()._children.begin(), c.Owner()._children.end());
            if (name == "self") queue.assign(1, &c.Owner());
            while (!queue.empty() && !filled) {
                Object* o = queue.front();
                queue.pop_front();
                if (o->_name == name || name == "self") {
                    named = true;
                    if (list) {
                        for (Object* child : o->_children) {
                            void* item = type.add(value);
                            if (!assign(item, *child)) Error(node, 0, fmt::format("\"{}/{}\" is no {}", name, child->_name, ops.wanted()));
                        }
                        filled = true;
                    } else {
                        filled = assign(value, *o);
                    }
                }
                if (!filled) queue.insert(queue.end(), o->_children.begin(), o->_children.end());
            }
            if (filled || (field.optional && !named)) continue;
            if (named) Error(node, 0, fmt::format("\"{}\" is no {}, as {} wants it", name, ops.wanted(), c._class->name));
            else Error(node, 0, fmt::format("{} wants a {} called \"{}\" below it", c._class->name, ops.wanted(), name));
        }
    }

    Object* Make(const Node& node, std::string_view key, Object* parent, bool active, Object* original = nullptr) {
        MadeObjects made;
        errors.clear();
        Object* root = Build(node, nullptr, made);
        if (original) ApplyOuterOverrides(*original, *root, made);
        if (root->_name.empty()) root->_name = key;
        if (!key.empty()) root->_templateKey = key;
        root->_activeSelf = root->_activeSelf && active;
        root->SetRealm(parent ? parent->_realm : Realm::Interface);
        for (const auto& [component, from] : made.components) LinkReferences(*component, *from, made);
        if (!errors.empty() || isCheckingTemplates) {
            const auto wrong = errors;
            for (Object* o : made.objects) o->_isBeingBuilt = false;
            root->Destroy();
            errors = wrong;
            return nullptr;
        }
        root->SetParent(parent);  // `_isBeingBuilt` still keeps it switched off
        for (size_t i = 0; i < made.components.size(); ++i) {
            Component& c = *made.components[i].first;
            c._created = true;
            try {
                c.Created();
            } catch (...) { ReportTaskError(std::current_exception()); }
        }
        for (Object* o : made.objects) o->_isBeingBuilt = false;
        root->UpdateActive(parent && parent->_active);
        return root;
    }
};

Templates::Templates(Game& game) : _data(std::make_unique<Data>(game)) {}
Templates::~Templates() = default;

void Templates::Register(const ComponentClass& componentClass) {
    const auto [it, isNew] = _data->classes.emplace(componentClass.name, &componentClass);
    if (!isNew && it->second != &componentClass) LogError("two component classes are called {}", componentClass.name);
}

bool Templates::Has(std::string_view key) { return _data->files.contains(key) || !_data->PathOf(key).empty(); }

Object* Templates::Make(std::string_view key, Object* parent, bool active) {
    _data->errors.clear();
    const Data::File* file = _data->Load(key);
    Object* made = file && file->root ? _data->Make(*file->root, key, parent, active) : nullptr;
    if (made) return made;
    if (!file) LogError("there is no template \"{}\"", key);
    for (const auto& error : _data->errors) LogError("{}", error);
    return nullptr;
}

Object* Templates::Copy(Object& original, Object* parent, bool active) {
    if (!original._blueprint) {
        LogError("\"{}\" came out of no template and cannot be copied", original.Name());
        return nullptr;
    }
    Object* made = _data->Make(*static_cast<const Node*>(original._blueprint), original.TemplateKey(), parent, active, &original);
    if (made && active) made->SetActive(true);
    for (const auto& error : _data->errors) LogError("{}", error);
    return made;
}

std::vector<std::string> Templates::Keys() {
    std::vector<std::string> keys;
    for (const auto& [key, path] : _data->Paths()) keys.push_back(key);
    return keys;
}

std::vector<std::string> Templates::CheckAll() {
    std::vector<std::string> all;
    _data->isCheckingTemplates = true;
    for (const std::string& key : Keys()) {
        _data->errors.clear();
        const Data::File* file = _data->Load(key);
        if (file && file->root) {
            const auto reading = std::exchange(_data->errors, {});
            all.insert(all.end(), reading.begin(), reading.end());
            _data->Make(*file->root, key, nullptr, false);
        }
        all.insert(all.end(), _data->errors.begin(), _data->errors.end());
    }
    all.insert(all.end(), _data->duplicates.begin(), _data->duplicates.end());
    _data->isCheckingTemplates = false;
    _data->errors.clear();
    std::sort(all.begin(), all.end());
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
}

}  // namespace engine
