#include <gtest/gtest.h>

#include "engine/render/MeshRenderer.h"
#include "game/vehicles/TestTrack.h"

namespace game {
namespace {

Bounds LooksOf(const GameObject& object) {
    const auto looks = object.GetComponentsInChildren<MeshRenderer>();
    Bounds bounds = looks.front()->GetBounds();
    for (const MeshRenderer* part : looks) bounds.Encapsulate(part->GetBounds());
    return bounds;
}

// Whatever one can get into stands on its wheels, skids or keel where it was put, and neither sinks nor tips over.
TEST(Standing, EveryVehicleOfTheCatalogueStandsWhereItWasPut) {
    TestTrack track;
    std::vector<std::pair<std::string, GameObject*>> placed;
    Vector3 place;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [type, row] : chapter.rows) {
            if (row.archetype != "vehicle" && row.archetype != "craft") continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            place.x += 25;
            track.AddBox(place + Vector3::Up / 2, {24, 1, 24});
            placed.emplace_back(row.type, &Instantiate(*original, place + Vector3::Up * 1.1f, {}));
        }
    EXPECT_GE(placed.size(), 39u);
    track.RunSeconds(6);
    place = {};
    for (const auto& [name, object] : placed) {
        SCOPED_TRACE(name);
        place.x += 25;
        EXPECT_NEAR(LooksOf(*object).Min().y, 1, 0.07f);
        EXPECT_GT(object->GetTransform().Up().y, 0.98f);
        EXPECT_LT(Vector3::Distance(object->GetTransform().Position().WithY(0), place), 0.5f);
    }
}

}  // namespace
}  // namespace game
