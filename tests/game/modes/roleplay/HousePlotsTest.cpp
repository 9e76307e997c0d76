#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/city/RpCityScene.h"
#include "modes/roleplay/houses/HouseDoor.h"
#include "modes/roleplay/houses/Property.h"
#include "online/play/Map.h"
#include "support/TestWorld.h"

namespace game::RpCity {
namespace {

// Name of the first thing that bars a straight walk over the ground from one place to the other; empty when nothing
// does. Doors don't count.
std::string InTheWay(Vector3 from, Vector3 to) {
    const int steps = int(Vector3::Distance(from, to) / 0.25f) + 1;
    for (int i = 0; i <= steps; ++i) {
        const Vector3 feet = from + (to - from) * (float(i) / float(steps));
        for (const Collider* each : Physics().OverlapCapsule(feet + Vector3::Up * 0.8f, feet + Vector3::Up * 1.5f,
                                                             0.35f, AllLayers, Triggers::Ignore))
            if (!each->GetComponent<HouseDoor>()) return each->gameObject.name;
    }
    return "";
}

TEST(HousePlots, TakeEveryHouseOfTheirSizeAndLetTheirOwnersIn) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("Rp_City");
    GameObject& city = TarnwickOnline::Map::Instance()->gameObject;
    world.RunFrames(2);
    for (int number = 0; number < HousePlotCount; ++number) {
        Transform& plot = GetPlace(city, "HousePlot_" + std::to_string(number));
        const Vector3 buyer = plot.Find("Buyer")->Position();
        for (const PropertyConfig& config : PropertyConfig::All()) {
            if (config.propertySize > SizeOfHousePlot(number)) continue;
            const std::string what = config.propertyName + " on " + plot.Name();
            const Pose place = plot.GetPose();
            GameObject& house = Instantiate(*config.PropertyPrefab(), &plot, &place);
            const auto& box = *house.GetComponent<Property>()->boxCollider;
            const Vector3 middle = house.GetTransform().TransformPoint(box.Center());
            for (const Collider* each :
                 Physics().OverlapBox(middle + Vector3::Up * 0.4f, box.Size() / 2 + Vector3(0.2f, 0, 0.2f),
                                      plot.Rotation(), AllLayers, Triggers::Ignore))
                EXPECT_TRUE(each->transform.IsChildOf(house.GetTransform()))
                    << what << " meets " << each->gameObject.name;
            EXPECT_GT(Vector3::Distance(box.ClosestPoint(buyer), buyer), 1) << what;

            for (auto* solid : house.GetComponentsInChildren<Collider>(true)) solid->SetEnabled(true);
            box.gameObject.GetComponent<BoxCollider>()->SetEnabled(false);
            const HouseDoor* front = nullptr;
            for (const HouseDoor* door : house.GetComponentsInChildren<HouseDoor>())
                if (!front || Vector3::Distance(door->transform.Position(), buyer) <
                                  Vector3::Distance(front->transform.Position(), buyer))
                    front = door;
            ASSERT_TRUE(front) << what;
            const Vector3 doorway = front->leaf->GetBounds().center.WithY(plot.Position().y + 0.14f);
            const Vector3 inwards = -plot.Forward();
            EXPECT_EQ(InTheWay(buyer, doorway - inwards * 1.2f), "") << what;
            EXPECT_EQ(InTheWay(doorway - inwards * 1.2f, doorway + inwards * 1.2f), "") << what;
            DestroyNow(house);
        }
    }
}

}  // namespace
}  // namespace game::RpCity
