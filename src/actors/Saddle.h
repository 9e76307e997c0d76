#pragma once

namespace game {

class CombatActorBase;

// Lets the player get onto an actor as into a car, with a seat for views and buttons. The actor walks by itself, and
// the player shares its hit points meanwhile.
void AddSaddle(CombatActorBase& actor);

}  // namespace game
