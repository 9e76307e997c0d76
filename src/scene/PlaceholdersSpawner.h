#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// Scatters things over the ground that is marked for loot.
class PlaceholdersSpawner : public Component {
public:
    struct AdditionalArea {
        Ref<Transform> center;
        Vector3 boxSize;
        int amount = 0;
    };
    Vector3 boxSize;
    std::vector<Ref<GameObject>> freeHolders, adHolders;
    int adHolderChance = 0;  // per cent
    int iterations = 50;     // tries for each
    int amount = 0;
    float minDistToAnotherLoot = 5;
    std::vector<AdditionalArea> additionalAreas;

    void Start() override;

private:
    Routine ScatterAll();  // once one can walk everywhere
    void Scatter(Vector3 center, Vector3 size, int count);
};

}  // namespace game
