#pragma once
#include <vector>

#include "engine/templates.h"
#include "foundation/ui/view.h"

// Copies of one widget of a template. They are filled anew, never thrown away; those that are not needed hide.
template <class T>
class ReusedItems {
public:
    void SetTemplate(T& original) {
        _template = &original;
        original.Owner().SetActive(false);
    }
    // Hides all items. Next() shows them again, one by one.
    void Clear() {
        for (const auto& item : _items) item->Owner().SetActive(false);
        _usedCount = 0;
    }
    T& Next() {
        if (_usedCount == _items.size())
            _items.push_back(_template->GetGame().GetTemplates().Copy(_template->Owner(), _template->Owner().Parent())->template Get<T>());
        T& item = *_items[_usedCount++];
        item.Owner().SetActive(true);
        return item;
    }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.begin() + static_cast<ptrdiff_t>(_usedCount); }
    size_t size() const { return _usedCount; }

private:
    Ref<T> _template;
    std::vector<Ref<T>> _items;
    size_t _usedCount = 0;
};
