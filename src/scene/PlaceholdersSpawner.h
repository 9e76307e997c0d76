#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Scatters things at random over the ground that the navigation mesh marks for loot.
class PlaceholdersSpawner : public Component {
public:
    struct AdditionalArea {
        Ref<Transform> center;
        Vector3 boxSize;
        int amount = 0;
    };
    Vector3 boxSize;
    std::vector<Ref<GameObject>> freeHolders, adHolders;
    int adHolderChance = 0;  // percentage of things that are taken from adHolders
    int iterations = 50;     // tries to find a place for each thing
    int amount = 0;
    float minDistToAnotherLoot = 5;
    std::vector<AdditionalArea> additionalAreas;

    void Start() override;

private:
    Routine ScatterAll();  // waits for the navigation mesh first
    void Scatter(Vector3 center, Vector3 size, int count);
};

}  // namespace game
