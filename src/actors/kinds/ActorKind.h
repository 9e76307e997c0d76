#pragma once

#include <string>

namespace engine {
class GameObject;
}

namespace game {

class CombatActorBase;
struct CatalogueRow;

// What makes an actor of the catalogue more than a brawler. Its line names it ("kind": "stalker"); a file registers its
// own:
//
//     static const ActorKind stalker("stalker", ActorKind::Make<Stalker>, EquipStalker);
class ActorKind {
public:
    using Maker = CombatActorBase& (*)(engine::GameObject& root);
    using Equipper = void (*)(CombatActorBase& actor, const CatalogueRow& row);

    // Without a maker it is of the usual class. It is equipped last, when its body and its values stand; some need
    // nothing.
    ActorKind(std::string name, Maker make, Equipper equip);
    static const ActorKind* Find(const std::string& name);  // null for an empty name

    template <class Actor> static CombatActorBase& Make(engine::GameObject& root) {
        return root.template AddComponent<Actor>();
    }

    const Maker make;
    const Equipper equip;
};

}  // namespace game
