#pragma once

#include <optional>

#include "content/SaveRecords.h"
#include "engine/base/Component.h"

namespace game {

class MyRope;
class Rail;

// Marks a rope that is stored in saved maps.
class SaveRope : public Component {
public:
    std::optional<AbstractSavedRope> SaveData() const;  // nothing if only one end is tied
    // Ties the rope to the things within half a metre of the saved points. Returns false if there are none.
    bool Generate(const AbstractSavedRope& record);

    void Wake() override;
};

// Marks a rail that is stored in saved maps.
class SaveRail : public Component {
public:
    std::optional<AbstractSavedRail> SaveData() const;
    bool Generate(const AbstractSavedRail& record);

    void Wake() override;
};

}  // namespace game
