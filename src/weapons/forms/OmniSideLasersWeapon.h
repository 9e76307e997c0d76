#pragma once

#include <vector>

#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

class OmniTentacleAnimation;
class Pool;

// Arms at the player's sides that take turns at shooting at the point that he looks at.
class OmniSideLasersWeapon : public MorphSpecialWeapon {
public:
    std::vector<Ref<Transform>> _shootPoints;
    std::vector<Ref<OmniTentacleAnimation>> _tentacleAnimations;  // one for each shoot point
    Ref<Pool> _bulletsPool;
    uint32_t _layerMask = QueryLayers;  // layers that can be aimed at
    Ref<AudioSource> _shootSound;
    float _damage = 10;
    float _maxDistance = 300;  // metres

    void Shoot() override;

    void OnEnable() override;
    void Start() override;

private:
    Vector3 GetShootDirection(const Transform& point) const;

    Ref<Camera> _camera;
    size_t _lastShootPointIndex = 0;
};

}  // namespace game
