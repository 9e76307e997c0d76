#pragma once

#include "core/GameObjectType.h"
#include "engine/base/Task.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/Alchemy.h"
#include "weapons/Weapon.h"

namespace game {

class InteractableGravyObject;

// A magic stick with two spells: one drops barrels from the sky, the other lifts all loose things for as long as the
// fire button is held.
class MagicStick : public Ombrevo::Kestrune::Weapon {
public:
    GameObjectType objectForSpawnType = GameObjectType::Barrel;
    int barrelsAmount = 8;
    Ref<AudioSource> sound;
    Spell currentSpell = Spell::Barrels;
    Ref<GameObject> model;
    bool gravityUp = false;         // the stick is lifting things; the arms play no shots meanwhile
    Ref<Transform> gravityUpPivot;  // place above the player's head to which the stick rises
    Ref<Transform> gravityUpFxTransform;
    float handUpSpeed = 1.2f;  // metres a second

    void Fire(float spreadMultiplier = 1) override;
    Task<> FireBarrels();

    void Wake() override;
    void OnDisable() override;

private:
    using Things = std::vector<Ref<InteractableGravyObject>>;

    Routine Telekinesis();
    void ThrowEverything(Transform* hand);
    void ShowLift(bool on) const;
    Transform* RightHand() const;

    Things interactableGravyObjects;
    std::vector<Ref<ParticleSystem>> gravityUpFx;
    Vector3 defaultPos;
    RoutineHandle _gravityUpCoroutine;
};

}  // namespace game
