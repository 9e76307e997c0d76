#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/base/Static.h"
#include "engine/base/TypeName.h"
#include "engine/data/Resources.h"

namespace game::DataBanks {

// What a bank can list: the base of its items.
class DataBankItem {
public:
    virtual ~DataBankItem() = default;
    int id = 0;
    virtual int ID() const { return id; }
};

// A configuration that lists items with numbers: the resource "DataBanks/" and the name of its class.
template <class TBank, class TItem> class DataBank {
public:
    std::vector<TItem> items;

    // Loaded when it is first asked for. Null while there is none.
    static std::shared_ptr<TBank> Instance() {
        if (!*instance) instance = Resources().Load<TBank>("DataBanks/" + ShortTypeName(typeid(TBank)));
        return *instance;
    }
    const std::vector<TItem>& Items() const { return items; }
    // The first with this number, or null.
    const TItem* GetItem(int id) const {
        for (const TItem& item : items)
            if (item.ID() == id) return &item;
        return nullptr;
    }

private:
    static inline Static<std::shared_ptr<TBank>> instance;
};

}  // namespace game::DataBanks
