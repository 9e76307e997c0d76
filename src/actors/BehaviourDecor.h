#pragma once

namespace engine {
class GameObject;
}

namespace game {

class CombatActorBase;

// Signs that show an actor's behaviour from afar. They are hidden at first, and shown by ActorLooks.

// Adds wings to the actor's back and a halo over its head.
void AddAngelDecor(CombatActorBase& actor);
// Adds a pirate's flag to the actor's back, the sign that it fights everybody.
engine::GameObject& AddLonerFlag(CombatActorBase& actor);

}  // namespace game
