#pragma once

#include <optional>
#include <vector>

#include "content/SaveRecords.h"
#include "engine/base/Component.h"

namespace game {

class MyRope;
class ObjectRestorer;
class Rail;

// Marks a rope that is stored in saved maps and compositions.
class SaveRope : public Component {
public:
    std::optional<AbstractSavedRope> SaveData() const;  // nothing if only one end is tied
    // Ties the rope to these objects. For one that is null, it takes the nearest thing within half a metre of the saved
    // end. Returns false if there is none.
    bool Generate(const AbstractSavedRope& record, const GameObject* first, const GameObject* second);

    void Wake() override;
};

// Marks a rail that is stored in saved maps and compositions.
class SaveRail : public Component {
public:
    std::optional<AbstractSavedRail> SaveData() const;
    bool Generate(const AbstractSavedRail& record, const GameObject* first, const GameObject* second);

    void Wake() override;
};

// The ropes and rails of the open scene. The ends in records are relative to `frame`; null: in the world.
struct SavedLines {
    static void Save(std::vector<AbstractSavedRope>& ropes, std::vector<AbstractSavedRail>& rails,
                     const Transform* frame);
    // Call it while the objects of `restorer` still are where they were saved.
    static void Restore(const std::vector<AbstractSavedRope>& ropes, const std::vector<AbstractSavedRail>& rails,
                        const Transform* frame, const ObjectRestorer& restorer);
};

}  // namespace game
