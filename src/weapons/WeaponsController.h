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

// Guns that fire in turn at the thing below a crosshair, such as those of turrets, aircraft and ridden actors.
class WeaponsController : public Component {
public:
    std::vector<Ref<SimpleWeapon>> weapons;  // the first weapon's `ratio` is the pause between two shots
    Ref<AudioSource> fireSound;
    bool waitFire = false;  // true during the pause after a shot

    // Returns the first thing in the line of sight that is on these layers, at least `from` metres away and no part of
    // `own`.
    static RaycastHit FindInSight(const Ray& sight, uint32_t layers, float from = 0, const Transform* own = nullptr);

    int GetNextWeaponIndex() const;  // -1 if there are no weapons
    void BeginFireCooldown() { waitFire = true; }
    // Finds the point that a shot would go to. Returns false if it must not be fired, because the crosshair is on
    // `restricted`, the vehicle or actor that the player sits in.
    bool TryGetFireTarget(const Camera* camera, const Transform* crosshair, const Transform* restricted, int weapon,
                          Vector3& target) const;
    // Fires the next weapon, on all devices of a room.
    void Fire(const Camera* camera, const Transform* crosshair, const Transform* restricted);
    void FireAtTarget(Vector3 target, int weapon);  // fires on this device only, because another device has told it to
    void PlayFireFeedback();

    void Update() override;

    static MethodTable Methods();

private:
    float t = 0;    // seconds of the pause that have passed
    int fires = 0;  // number of shots so far
};

}  // namespace game
