#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/base/Ref.h"

namespace engine {
class CharacterController;
class NavAgent;
}  // namespace engine

namespace game {

class ActorAnimator;
class ActorNavMeshAgent;
class BonesStimulatorHandler;
class CarEnterTrigger;
class CharacterHealth;
class CombatActorHealth;
class CompositeCharacter;
class FightSoundsManager;
class HS_Rotator;
class InteractableGravyObject;
class Stalker;
class SuperPowerBase;
class WeaponsController;
namespace SpecialAttacks {
class SpecialAttack;
}
namespace TarnwickOnline {
class bl_NamePlateDrawer;
}

// The components that an actor works with, found when it wakes. Those that its template lacks stay absent, except the
// two ways to agent and animator.
struct ActorComponents {
    Ref<CombatActorHealth> health;
    Ref<InteractableGravyObject> interactableGravyObject;
    Ref<NavAgent> meshAgent;
    Ref<Animator> anim;
    Ref<game::ActorNavMeshAgent> ActorNavMeshAgent;  // all calls to agent and animator go through these two
    Ref<game::ActorAnimator> ActorAnimator;
    std::vector<Ref<SuperPowerBase>> superPowers;
    std::vector<Ref<game::SpecialAttacks::SpecialAttack>> SpecialAttacks;  // offline only
    Ref<Stalker> stalker;
    Ref<WeaponsController> weaoponsController;
    Ref<HS_Rotator> rotator;
    Ref<CompositeCharacter> _compositeCharacter;
    Ref<BonesStimulatorHandler> _bonesStimulatorHandler;
    Ref<TarnwickOnline::bl_NamePlateDrawer> _nameplate;
    Ref<Collider> fightCollider;  // the reach of its blows

    Ref<CarEnterTrigger> enterTrigger;  // by which the player mounts it
    Ref<CharacterHealth> ch;            // of the player who rides it
    Ref<CharacterController> characterController;

    Ref<AudioSource> sound;  // its voice
    Ref<FightSoundsManager> fightSoundsManager, walkSounds;
};

}  // namespace game
