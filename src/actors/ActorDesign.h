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

// The fixed values of an actor: its builder sets them on the template, and the code that spawns it may change them
// before it starts.
struct ActorDesign {
    // --- What it is ---
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    std::string LoadedBundleId;                      // the bundle that an actor downloaded by the player comes from
    TypeOfActor typeOfActor = TypeOfActor::Enemies;  // changes when the actor changes sides
    bool manikin = false;                            // a lifeless dummy: never active, takes no damage
    bool mazeMonster = false;                        // not woken by Activate
    bool transformable = false;                      // an ally that a parasite may infest
    bool burnable = true;                            // can burn; false in the first two seconds
    bool destroyCarController = false;               // removes the zone through which the player would ride it
    bool hasHumanoidSkeleton = false;
    bool NonHumanoidRig = false;

    // --- How it fights and moves ---
    ActorBehaviorType SelectedBehaviorType = ActorBehaviorType::None;  // begins when the actor starts
    bool _activateOnStart = false;
    float damage = 10;  // of a melee hit; a value of the player's skills settings replaces it
    float timeBetweenAttack = 1;
    int attacksCount = 4;  // number of fight animations
    float stride = 1;      // length of the actor's steps, relative to the body that the clips are made for
    float girth = 0.35f;   // metres from the actor's middle that other actors keep away

    // --- Its body ---
    float _customSize = 0;               // metres; 0: measured
    float customHeight = 0;              // where a health bar floats
    Ref<Collider> interactableCollider;  // the gravity gun grabs the actor by it
    Ref<Collider> deathCollider;         // enabled while the actor is dead
    Ref<Renderer> meshRenderer;
    Ref<GameObject> visual;    // the parent of everything visible
    Ref<Transform> ropePoint;  // ropes hold the actor here, and beams aim here
    Ref<Transform> signs;      // parent of flames, cries and other effects; goes along with the limbs while it lies
    std::vector<Ref<Animator>> armsAnimators, platformsAnimators, bodiesAnimators;  // animators of further parts
    std::vector<Ref<GameObject>> deactivateOnDie;  // hidden while the actor is dead or frozen

    // --- Effects and sounds, hidden until they are needed ---
    Ref<GameObject> fireFx, steamFx, bloodFx;
    std::vector<Ref<GameObject>> virusFx;
    Ref<AudioSource> dieSound;

    // --- For an actor that the player rides ---
    float widthGroundCheck = 0, heightGroundCheck = 0;  // metres that the ground test reaches
    Ref<Transform> horizontalCamera;                    // the player's input is relative to its directions
};

}  // namespace game
