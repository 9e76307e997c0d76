#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"
#include "scene/ErasedWithMap.h"
#include "weapons/IPoolObject.h"

namespace game {

class PlayerBody;

// A burning patch on the ground. It grows, burns for a while or until water has put it out, sets fire to what stands in
// it, and hurts the player. It spreads no further by itself: flame throwers, spells and monsters lay more of them.
class FireField : public Component, public IPoolObject, public ErasedWithMap {
public:
    // --- Designer's values ---
    float lifeTime = 8;   // seconds
    float growSpeed = 2;  // of its full size a second
    bool gentle =
        false;  // it takes a player of a room one hit point each half second, and not one in each physics step
    bool endless = false;
    std::vector<Ref<ParticleSystem>> particleSystems;  // none: all below it
    Ref<ParticleSystem> steam;                         // a puff for each splash

    float hp = 100;  // a splash takes 10

    // Lays a fire from this pool, unless fire or water is there already. Null then.
    static FireField* Lay(Pool& pool, float radius, Vector3 point, Vector3 normal);
    static float RadiusOf(Pool& pool);  // metres, of one fire
    // A new template of this kind of fire.
    template <class Fire> static Fire& MakeTemplate(const char* name) {
        GameObject& patch = MakePatch(name);
        return patch.AddComponent<Fire>(
            [&](Fire& fire) { fire.steam = patch.GetTransform().Find("Steam")->GetComponent<ParticleSystem>(); });
    }

    void PutOutFire();  // one splash
    void Die();

    virtual void SetFx(Vector3 /*normal*/) {}
    // To the player on this device, in a room, each time that it burns him.
    virtual float TimeBetweenBurns() const { return 0.5f; }  // seconds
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
    static GameObject& MakePatch(const char* name);  // what they all look and sound like
    void BurnWhatIsInside();

    Ref<Pool> pool;
    float t = 0;                         // its age in seconds
    std::vector<Ref<Collider>> burning;  // what lies in it; bombs stay listed after they left
    float waitATtack = 0;                // seconds since it last hurt the player
};

}  // namespace game
