#pragma once

namespace engine {
class GameObject;
}

namespace game {

class CombatActorBase;

// What tells the behaviours of actors apart from afar, hidden at first. ActorLooks shows it.

// Wings on its back and a halo over its head.
void AddAngelDecor(CombatActorBase& actor);
// A pirate's flag on its back: it fights everybody.
engine::GameObject& AddLonerFlag(CombatActorBase& actor);

}  // namespace game
