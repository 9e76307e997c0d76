#pragma once

#include "actors/ActorPoses.h"
#include "engine/anim/AnimatorController.h"
#include "engine/base/GameObject.h"

namespace game {

// Builds the animators of actors. They all share these names:
//
// - triggers Idle, Run, Fight, Death, SuperPower, Special, Electric, Agony, loco, exitFromFight, and attack0 to attack3
// - states of the same meaning: "mixamo_com_idle", "mixamo_com_run", "mixamo_com_dead", "Fight", "Agony", "Electric",
//   "SuperPower", "Special", "Locomotion", "GetUp.GetUpFromBack", "GetUp.GetUpFromBelly"
// - "Speed": metres a second, for a body of the size that the clips are made for; the steps follow it
// - "Blend": 0 standing to 1 running, in "Locomotion"
// - "AttackPace": blows a second
AnimatorControllerRef PersonAnimator(const ActorPoses& poses = {});
constexpr float PersonRunSpeed = 3.78f;  // metres a second of a person 1.9 m tall

// Builds the animator for a creature's model, which is below the child "Body" of `root`. The animator moves all legs,
// arms, wings, tails and heads that the model has. Creatures without legs hop.
AnimatorControllerRef CreatureAnimator(const GameObject& root, const ActorPoses& poses = {});
constexpr float CreatureRunSpeed = 3;  // running speed in metres a second, for a model in its original size

// Returns the animator for a pair of tools beside an actor. The trigger "Fight" makes both strike once, the left one
// first.
AnimatorControllerRef ToolsAnimator();

}  // namespace game
