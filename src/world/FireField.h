#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"
#include "scene/ErasedWithMap.h"
#include "weapons/IPoolObject.h"

namespace game {

class PlayerBody;

// A burning patch on the ground. It grows, burns for a while or until water has put it out, sets fire to the things
// that stand in it, and hurts the player. It doesn't spread: flame throwers, spells and monsters add more patches.
class FireField : public Component, public IPoolObject, public ErasedWithMap {
public:
    // --- Designer's values ---
    float lifeTime = 8;   // seconds
    float growSpeed = 2;  // part of its full size that it grows in a second
    bool gentle = false;  // a player of a room loses a hit point every half second, instead of one in each physics step
    bool endless = false;
    std::vector<Ref<ParticleSystem>> particleSystems;  // if empty: all below this object
    Ref<ParticleSystem> steam;                         // puffs at each splash of water

    float hp = 100;  // a splash of water takes 10

    // Places a fire from this pool. Returns null if fire or water is there already.
    static FireField* Lay(Pool& pool, float radius, Vector3 point, Vector3 normal);
    static float RadiusOf(Pool& pool);  // radius of one fire in metres
    // Makes a new template of this kind of fire.
    template <class Fire> static Fire& MakeTemplate(const char* name) {
        GameObject& patch = MakePatch(name);
        return patch.AddComponent<Fire>(
            [&](Fire& fire) { fire.steam = patch.GetTransform().Find("Steam")->GetComponent<ParticleSystem>(); });
    }

    void PutOutFire();  // called for each splash of water
    void Die();

    virtual void SetFx(Vector3 /*normal*/) {}
    // Returns the seconds between two burns of this device's player while he stands in the fire. In a room
    // DoOnlinePlayerDamage burns him instead.
    virtual float TimeBetweenBurns() const { return 0.5f; }
    virtual void DoOnlinePlayerDamage(PlayerBody& player, int damage);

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
    static GameObject& MakePatch(const char* name);  // the look and sound of all fire fields
    void BurnWhatIsInside();

    Ref<Pool> pool;
    float t = 0;                         // age in seconds
    std::vector<Ref<Collider>> burning;  // colliders in the fire; those of bombs stay listed after they have left
    float waitATtack = 0;                // seconds since the fire last hurt the player
};

}  // namespace game
