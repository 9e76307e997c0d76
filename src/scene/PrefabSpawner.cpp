#include "scene/PrefabSpawner.h"

#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"

namespace game {

Routine PrefabSpawner::Spawn() {
    for (;;) {
        const Vector3 offset = Random().InUnitSphere();
        if (prefab)
            Destroy(Instantiate(*prefab, transform.Position() + Vector3(offset.x, offset.y), Quaternion::Identity), 10);
        co_await Seconds(1);
    }
}

}  // namespace game
