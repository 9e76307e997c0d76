#pragma once

namespace game {

// The side or kind of an actor. The numbers are stored and sent; they differ from those of ChapterType.
enum class TypeOfActor { Player, Vorlims, Allias, Enemies, Animals, Parasite, Monsters };

// The behaviour of an active actor.
enum class ActorBehaviorType { None, Default, OnFire, Dancer, Civilian, GangMember, Angel, Loner };

// The names travel with "PlayAnimation" and are triggers of the animators.
enum class AnimationType { Idle, Run, Fight, Death, SuperPower };

enum class FreezeType { None, Ice, Lava };

// The distance from which a super power strikes.
enum class SuperPowerAttackType { Melee, Range };

namespace CombatActors::StatusEffects {

// Conditions that affect an actor from outside.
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
