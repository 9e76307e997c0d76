#include "scene/PlaceholdersSpawner.h"

#include <algorithm>

#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"

namespace game {

void PlaceholdersSpawner::Start() { StartRoutine(ScatterAll()); }

Routine PlaceholdersSpawner::ScatterAll() {
    while (!Navigation().IsBuilt()) co_await NextFrame();
    Scatter(transform.Position() + Vector3::Up * (boxSize.y / 2), boxSize, amount);
    for (const AdditionalArea& area : additionalAreas)
        if (area.center) Scatter(area.center->Position(), area.boxSize, area.amount);
}

void PlaceholdersSpawner::Scatter(Vector3 center, Vector3 size, int count) {
    constexpr uint32_t loot = 1u << 4;
    const Bounds box{center, size * 0.5f};
    std::vector<Vector3> placed;
    const auto isFree = [&](Vector3 point) {
        return std::ranges::none_of(
            placed, [&](Vector3 other) { return Vector3::Distance(point, other) < minDistToAnotherLoot; });
    };
    for (int k = 0; k < count; ++k) {
        for (int i = 0; i < iterations; ++i) {
            const Vector3 point = center + Random().InUnitSphere() * (size.Length() / 2);
            const auto ground = box.Contains(point) ? Navigation().Nearest(point, 1, loot) : std::nullopt;
            if (!ground || !isFree(*ground)) continue;
            const auto& holders = Random().Range(0, 101) < adHolderChance ? adHolders : freeHolders;
            placed.push_back(*ground);
            if (holders.empty()) break;
            GameObject& copy = Instantiate(*Random().Pick(holders), *ground, Quaternion::Identity, &transform);
            copy.name += std::to_string(k);
            break;
        }
    }
}

}  // namespace game
