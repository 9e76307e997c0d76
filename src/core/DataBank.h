#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/base/Static.h"
#include "engine/base/TypeName.h"
#include "engine/data/Resources.h"

namespace game::DataBanks {

// The base of the items that a DataBank lists.
class DataBankItem {
public:
    virtual ~DataBankItem() = default;
    int id = 0;
    virtual int ID() const { return id; }
};

// A configuration that lists items with numbers. It is the resource "DataBanks/" followed by the name of its class.
template <class TBank, class TItem> class DataBank {
public:
    std::vector<TItem> items;

    // Loads the bank when it is first asked for. Returns null if the resource doesn't exist.
    static std::shared_ptr<TBank> Instance() {
        if (!*instance) instance = Resources().Load<TBank>("DataBanks/" + ShortTypeName(typeid(TBank)));
        return *instance;
    }
    const std::vector<TItem>& Items() const { return items; }
    // Returns the first item with this number, or null.
    const TItem* GetItem(int id) const {
        for (const TItem& item : items)
            if (item.ID() == id) return &item;
        return nullptr;
    }

private:
    static inline Static<std::shared_ptr<TBank>> instance;
};

}  // namespace game::DataBanks
