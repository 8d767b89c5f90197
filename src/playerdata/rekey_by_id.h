#pragma once
// Puts the things of a saved map under their own ids: in records from elsewhere they may stand under other keys. Of two with the same id
// the first counts.
template <class Things, class Thing, class Id>
void RekeyById(Things& things, Id Thing::*id) {
    bool isInOrder = true;
    for (const auto& [key, thing] : things) isInOrder = isInOrder && thing.*id == key;
    // Entries must not move in memory without need: the object that counts a quest's progress holds a pointer to the quest's entry.
    if (isInOrder) return;
    const Id none = Thing{}.*id;  // the default, which names nothing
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
