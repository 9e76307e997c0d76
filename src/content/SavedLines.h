#pragma once

#include <optional>

#include "content/SaveRecords.h"
#include "engine/base/Component.h"

namespace game {

class MyRope;
class Rail;

// Marks a rope that belongs into saved scenes.
class SaveRope : public Component {
public:
    std::optional<AbstractSavedRope> SaveData() const;  // nothing while only one end is tied
    // Ties it to what lies at the saved points, within half a metre. False when it hangs on nothing.
    bool Generate(const AbstractSavedRope& record);

    void Wake() override;
};

// Marks a rail that belongs into saved scenes.
class SaveRail : public Component {
public:
    std::optional<AbstractSavedRail> SaveData() const;
    bool Generate(const AbstractSavedRail& record);

    void Wake() override;
};

}  // namespace game
