#pragma once
// Lists of the classes that are derived from the same base. The subsystem that owns the base registers them, and makes one object of each.
#include <memory>
#include <vector>

#include "foundation/singleton.h"

// Keeps for each base class the list of its registered derived classes.
struct ClassHelper {
    // Adds the classes to the list of those that are derived from Base.
    template <class Base, class... Derived>
    static void Register() {
        (List<Base>().push_back([]() -> std::unique_ptr<Base> { return std::make_unique<Derived>(); }), ...);
    }

    // A new instance of every class that was registered for this base, in their order.
    template <class Base>
    static std::vector<std::unique_ptr<Base>> GetClassesOfType() {
        std::vector<std::unique_ptr<Base>> instances;
        for (const auto& make : List<Base>()) instances.push_back(make());
        return instances;
    }

private:
    // Functions that each make an object of one of the C++ classes that were registered for Base.
    template <class Base>
    struct ClassList {
        std::vector<std::unique_ptr<Base> (*)()> factories;
    };
    template <class Base>
    static auto& List() {
        return Singleton::Of<ClassList<Base>>().factories;
    }
};
