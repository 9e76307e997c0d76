#pragma once

#include <string>

namespace engine {
class GameObject;
}

namespace game {

class CombatActorBase;
struct CatalogueRow;

// A kind of actors that do more than strike. A line of the catalogue names it ("kind": "stalker"), and a source file
// registers it:
//
//     static const ActorKind stalker("stalker", ActorKind::Make<Stalker>, EquipStalker);
class ActorKind {
public:
    using Maker = CombatActorBase& (*)(engine::GameObject& root);
    using Equipper = void (*)(CombatActorBase& actor, const CatalogueRow& row);

    // `make` adds the actor's component; null: a CombatActorBase. `equip` is called last, when the actor's body and
    // values are complete; null: nothing to do.
    ActorKind(std::string name, Maker make, Equipper equip);
    static const ActorKind* Find(const std::string& name);  // null for an empty name

    template <class Actor> static CombatActorBase& Make(engine::GameObject& root) {
        return root.template AddComponent<Actor>();
    }

    const Maker make;
    const Equipper equip;
};

}  // namespace game
