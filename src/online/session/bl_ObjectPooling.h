#pragma once

#include <map>
#include <string>

#include "core/ReusedObjects.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// Reuses bullets and what they leave behind, so that a fight makes no new objects. Their templates lie below "Pooled/".
class bl_ObjectPooling : public Singleton<bl_ObjectPooling> {
public:
    size_t most = 60;  // objects of a kind; then the oldest one is reused, wherever it is

    // Returns null for an unknown name.
    GameObject* Instantiate(const std::string& name, Vector3 position, Quaternion rotation);

private:
    std::map<std::string, ReusedObjects> made;
};

// Switches its object off after some time. A pooled object then waits for its next use, others are destroyed.
class bl_PoolObjectDeactivator : public Component {
public:
    bool Pooled = true;
    float lifeTime = 5;  // seconds

    void Disable();
    void OnEnable() override;

private:
    Routine DisableInTime();
};

}  // namespace game::TarnwickOnline
