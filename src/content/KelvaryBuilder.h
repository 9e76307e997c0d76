#pragma once

#include <vector>

#include "content/SaveRecords.h"
#include "core/Singleton.h"
#include "engine/base/Task.h"

namespace game {

class SaveObject;

// The anchor of the room in which compositions are built. Its objects are saved as they stand round it.
class Saver : public SingletonHolder<Saver> {
public:
    static constexpr float height = 0.5f;  // metres above the floor
    std::vector<Ref<SaveObject>> objects;  // of the last save

    KelvarySaver Save();
    static Vector3 FindCenterPoint(const std::vector<Vector3>& points);  // their mean

    void Wake() override { instance = Ref<Saver>(this); }
    void OnDestroy() override { instance = Ref<Saver>(); }
};

// Builds a composition round itself. When it goes, what it built goes too.
class KelvaryBuilder : public Component {
public:
    Ref<Transform> anchor;  // what the saved places are below; null: the builder itself
    KelvarySaver saver;
    std::vector<Ref<GameObject>> gameObjects;

    Task<> Build(KelvarySaver composition);

    void OnDestroy() override;
};

}  // namespace game
