#pragma once

namespace game {

// Which side an actor is on, and what it is. The numbers are stored and sent: this is no ChapterType.
enum class TypeOfActor { Player, Vorlims, Allias, Enemies, Animals, Parasite, Monsters };

// How an actor behaves once it is active.
enum class ActorBehaviorType { None, Default, OnFire, Dancer, Civilian, GangMember, Angel, Loner };

// The names travel with "PlayAnimation" and are triggers of the animators.
enum class AnimationType { Idle, Run, Fight, Death, SuperPower };

enum class FreezeType { None, Ice, Lava };

// From how near a super power strikes.
enum class SuperPowerAttackType { Melee, Range };

namespace CombatActors::StatusEffects {

// What has taken hold of an actor from outside.
enum class StatusEffectType {
    None,
    Death,
    Frozen,
    GrabbedGravityGun,
    Levitation,
    Fall,
    ControlledByTornado,
    Burning,
    Virus,
    Roped,
    Balloons,
    StickyRocket
};

}  // namespace CombatActors::StatusEffects

using CombatActors::StatusEffects::StatusEffectType;

}  // namespace game
