#pragma once

namespace game {

class CombatActorBase;

// Wings on the back of an actor and a halo over its head, hidden at first. ActorLooks shows them.
void AddAngelDecor(CombatActorBase& actor);

}  // namespace game
