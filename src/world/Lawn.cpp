#include "world/Lawn.h"

#include "engine/base/World.h"
#include "engine/render/Terrain.h"
#include "online/building/BuildingPart.h"
#include "world/BuildingComponent.h"

namespace game {

using BrevaltCOnline::BuildingPart;

void Lawn::Start() { StartRoutine(Watch()); }

Routine Lawn::Watch() {
    for (;;) {
        std::vector<Bounds> covered = floors;
        for (BuildingComponent* part : FindComponents<BuildingComponent>()) {
            if (!part->buildingInstalled) continue;
            for (const auto& collider : part->colliders)
                if (collider && !collider->IsTrigger()) covered.push_back(collider->GetBounds());
        }
        for (const BuildingPart* part : FindComponents<BuildingPart>()) {
            if (part->State() != BuildingPart::StateType::PLACED) continue;
            for (const Collider* collider : part->Colliders())
                if (!collider->IsTrigger()) covered.push_back(collider->GetBounds());
        }
        GetComponent<Terrain>()->KeepClear(std::move(covered));
        co_await Seconds(0.5f);
    }
}

}  // namespace game
