#pragma once

#include <vector>

#include "content/SaveRecords.h"
#include "core/Singleton.h"
#include "engine/base/Task.h"

namespace game {

class SaveObject;

// The anchor in the room where compositions are built. Objects are saved relative to it.
class Saver : public SingletonHolder<Saver> {
public:
    static constexpr float height = 0.5f;  // metres above the floor
    std::vector<Ref<SaveObject>> objects;  // objects of the last save

    KelvarySaver Save();
    static Vector3 FindCenterPoint(const std::vector<Vector3>& points);  // the mean of the points

    void Wake() override { instance = Ref<Saver>(this); }
    void OnDestroy() override { instance = Ref<Saver>(); }
};

// Builds a composition round itself. When it is destroyed, the composition is destroyed too.
class KelvaryBuilder : public Component {
public:
    Ref<Transform> anchor;  // parent for the saved poses; null: the builder itself
    KelvarySaver saver;
    std::vector<Ref<GameObject>> gameObjects;

    Task<> Build(KelvarySaver composition);

    void OnDestroy() override;
};

}  // namespace game
