#include "vehicles/Towing.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "online/session/Authority.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"

namespace game {

std::vector<InteractableGravyObject*> AllTiedTo(const InteractableGravyObject& thing) {
    std::vector<InteractableGravyObject*> all;
    const auto add = [&](const std::vector<Ref<InteractableGravyObject>>& others) {
        for (const auto& other : others)
            if (other && other != &thing && !std::ranges::count(all, other.Get())) all.push_back(other.Get());
    };
    const auto addNeighbours = [&](const InteractableGravyObject& to) {
        for (const Ref<MyRope>& rope : to.ropes)
            if (rope) add(rope->interactableGravyObjects);
        for (const Ref<Rail>& rail : to.AllRails)
            if (rail) add(rail->gravyObjects);
        add(to.connectedObjects);
    };
    addNeighbours(thing);
    for (size_t i = 0; i < all.size(); ++i) addNeighbours(*all[i]);
    return all;
}

void DragTiedCharacters(const InteractableGravyObject& vehicle) {
    for (InteractableGravyObject* thing : AllTiedTo(vehicle)) {
        if (!thing->combatActor || !MovesHere(thing->gameObject)) continue;
        thing->Attach(true);
        if (!thing->rail) thing->ActivatRagdoll();  // a rail holds characters by the body that they have upright
    }
}

}  // namespace game
