#pragma once
// Families of small classes, one for each kind: red dots, skills and triggers of artifacts and relics. Whoever owns a family registers
// its classes in their order; where two report the same key, the earlier one counts.
#include <memory>
#include <vector>

#include "foundation/singleton.h"

struct ClassHelper {
    template <class Base, class... Derived>
    static void Register() {
        (List<Base>().push_back([]() -> std::unique_ptr<Base> { return std::make_unique<Derived>(); }), ...);
    }

    // A new instance of every class of the family; empty for a family that nobody registered.
    template <class Base>
    static std::vector<std::unique_ptr<Base>> GetClassesOfType() {
        std::vector<std::unique_ptr<Base>> instances;
        for (const auto& make : List<Base>()) instances.push_back(make());
        return instances;
    }

private:
    template <class Base>
    struct Family {
        std::vector<std::unique_ptr<Base> (*)()> classes;
    };
    template <class Base>
    static auto& List() {
        return Singleton::Of<Family<Base>>().classes;
    }
};
