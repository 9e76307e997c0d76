#pragma once

namespace game {

class CombatActorBase;

// Lets the player get onto an actor as into a car: a seat that views and buttons know. The actor walks for itself, and
// he shares its hit points while he rides.
void AddSaddle(CombatActorBase& actor);

}  // namespace game
