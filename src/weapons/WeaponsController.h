#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RaycastHit.h"

namespace engine {
class AudioSource;
class Camera;
}  // namespace engine

namespace game {

class SimpleWeapon;

// Guns that fire in turn at what lies under a crosshair: those of turrets, craft and ridden actors.
class WeaponsController : public Component {
public:
    std::vector<Ref<SimpleWeapon>> weapons;  // the pause between two shots is that of the first
    Ref<AudioSource> fireSound;
    bool waitFire = false;  // during that pause

    // What lies in a crosshair: the first thing on these layers, from so many metres on, that is no part of `own`.
    static RaycastHit FindInSight(const Ray& sight, uint32_t layers, float from = 0, const Transform* own = nullptr);

    int GetNextWeaponIndex() const;  // -1 without guns
    void BeginFireCooldown() { waitFire = true; }
    // Where a shot would go; false when it must not be fired. Nobody shoots what he sits in, the restricted object.
    bool TryGetFireTarget(const Camera* camera, const Transform* crosshair, const Transform* restricted, int weapon,
                          Vector3& target) const;
    // On all devices of a room.
    void Fire(const Camera* camera, const Transform* crosshair, const Transform* restricted);
    void FireAtTarget(Vector3 target, int weapon);  // on this device only: another one has told it to
    void PlayFireFeedback();

    void Update() override;

    static MethodTable Methods();

private:
    float t = 0;    // seconds of the pause
    int fires = 0;  // shots
};

}  // namespace game
