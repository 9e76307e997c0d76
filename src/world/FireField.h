#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/IPoolObject.h"

namespace game {

class Bomb;
class CombatActorBase;
namespace Trundor {
class CarController;
}

// A burning patch on the ground. It grows, burns for a while and sets fire to what stands in it.
class FireField : public Component, public IPoolObject {
public:
    float lifeTime = 8;   // seconds
    float growSpeed = 2;  // of its full size a second
    bool endless = false;
    float hp = 100;

    // Lays a fire from this pool, unless fire or water is there already.
    static void Lay(Pool& pool, float radius, Vector3 point, Vector3 normal);
    static float RadiusOf(Pool& pool);  // metres, of one fire

    void PutOutFire();  // one splash
    void Die();

    void SetPool(Pool& newPool, const std::vector<Ref<Collider>>& ignoreCollisionWith) override;
    void OnDie() override;
    void SetDamage(float damage, Transform* source) override;
    void SetCallback(std::function<void(Vector3)> callback) override;

    void OnEnable() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<Pool> pool;
    float t = 0;  // its age in seconds
    std::vector<Ref<CombatActorBase>> combatActors;
    std::vector<Ref<Trundor::CarController>> carControllers;
    std::vector<Ref<Bomb>> bombs;
    float waitATtack = 0;  // seconds since it last hurt the player
};

}  // namespace game
