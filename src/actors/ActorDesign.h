#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/ActorTypes.h"
#include "core/GameObjectType.h"
#include "engine/Forward.h"
#include "engine/base/Ref.h"

namespace engine {
class Renderer;
}

namespace game {

// What an actor is made as: its maker sets these on the template, and who spawns it may change them before it starts.
struct ActorDesign {
    // --- What it is ---
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    std::string LoadedBundleId;                      // of an actor from a bundle that the player loaded
    TypeOfActor typeOfActor = TypeOfActor::Enemies;  // changes with its side
    bool manikin = false;                            // a lifeless dummy: never active, takes no damage
    bool mazeMonster = false;                        // not woken by Activate
    bool transformable = false;                      // an ally that a parasite may infest
    bool burnable = true;                            // not in its first two seconds
    bool destroyCarController = false;               // loses the zone through which the player would ride it
    bool hasHumanoidSkeleton = false;
    bool NonHumanoidRig = false;
    bool UseHugAnimNonRagdoll = false;

    // --- How it fights and moves ---
    ActorBehaviorType SelectedBehaviorType = ActorBehaviorType::None;  // taken when it starts
    bool _activateOnStart = false;
    float damage = 10;  // of a melee hit; a value of the player's skills settings replaces it
    float timeBetweenAttack = 1;
    int attacksCount = 4;    // number of fight animations
    float stride = 1;        // how long its steps are, as against the body that its clips are made for
    float girth = 0.35f;     // metres from its middle that others keep away from
    uint32_t layerMask = 0;  // what WallCheck looks at

    // --- Its body ---
    float _customSize = 0;               // 0: measured
    float customHeight = 0;              // where a health bar floats
    Ref<Collider> interactableCollider;  // by which it is grabbed
    Ref<Collider> deathCollider;         // on while it is dead
    Ref<Renderer> meshRenderer;
    Ref<GameObject> visual;    // all that is seen of it
    Ref<Transform> ropePoint;  // where ropes hold it and beams aim at it
    std::vector<Ref<Animator>> armsAnimators, platformsAnimators, bodiesAnimators;  // beside the main one
    std::vector<Ref<GameObject>> deactivateOnDie;                                   // hidden while it is dead or frozen

    // --- Effects and sounds, hidden until they are needed ---
    Ref<GameObject> fireFx, steamFx, bloodFx;
    std::vector<Ref<GameObject>> virusFx;
    Ref<AudioSource> dieSound;

    // --- Ridden by the player ---
    float widthGroundCheck = 0, heightGroundCheck = 0;  // reach of the ground test
    Ref<Transform> horizontalCamera;                    // the player's input is relative to its directions
};

}  // namespace game
