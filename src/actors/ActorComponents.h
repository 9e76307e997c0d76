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

// The components that an actor works with, found when it wakes. Those that its template lacks stay null, except
// ActorNavMeshAgent and ActorAnimator, which always exist.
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
    Ref<Collider> fightCollider;  // touches everything within reach of the actor's blows

    Ref<CarEnterTrigger> enterTrigger;  // the zone in which the player can mount the actor
    Ref<CharacterHealth> ch;            // hit points of the player who rides the actor
    Ref<CharacterController> characterController;

    Ref<AudioSource> sound;  // the actor's voice
    Ref<FightSoundsManager> fightSoundsManager, walkSounds;
};

}  // namespace game
