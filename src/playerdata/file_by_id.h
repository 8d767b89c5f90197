#pragma once
// Copies of the player from elsewhere name a thing in its own entry, whatever they file it under. Of two with one name the first counts.
template <class Things, class Thing, class Id>
void FileById(Things& things, Id Thing::*id) {
    bool isInOrder = true;
    for (const auto& [key, thing] : things) isInOrder = isInOrder && thing.*id == key;
    if (isInOrder) return;        // and nothing moves: who counts for a quest holds on to its entry
    const Id none = Thing{}.*id;  // says nothing
    Things filed;
    for (const auto& [key, thing] : things) {
        const Id name = thing.*id != none ? thing.*id : key;
        const size_t before = filed.size();
        Thing& place = filed[name];
        if (filed.size() > before) place = thing;
        place.*id = name;
    }
    things = std::move(filed);
}
