#include "engine/anim/Animator.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "vehicles/Bike.h"
#include "vehicles/riders/CartStabilizer.h"
#include "vehicles/riders/PedalTargetUpdater.h"
#include "vehicles/riders/SeatedRider.h"
#include "vehicles/riders/WheelchairAnimation.h"

namespace game {
namespace {

TEST(Rider, FeetFollowThePedalsOfABicycleAndHandsItsHandlebar) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::Bike, {0, 0.1f, 0});
    object.GetTransform().SetEulerAngles({0, 90, 0});
    auto& bike = *object.GetComponent<Trundor::Bike>();
    auto& driver = TestTrack::GetIn(bike);
    bike.Seats->TakeSeat(0, -1, -1);
    auto& rider = *object.GetComponentInChildren<SeatedRider>();
    auto& pedals = *object.GetComponentInChildren<PedalTargetUpdater>();
    driver.Acceleration = 1;
    float lowest = 10, highest = 0;
    for (int i = 0; i < 240; ++i) {
        track.RunFrames(1);
        const Vector3 left = pedals._leftTarget->Position(), right = pedals._rightTarget->Position();
        EXPECT_NEAR(Vector3::Distance(left, right), 2 * (pedals._radius + pedals._targetOffset), 0.01f);
        EXPECT_LT(Vector3::Distance((left + right) / 2, pedals._center->Position()), 0.01f) << "opposite each other";
        const float foot = rider.GetComponent<Animator>()->GetBone(HumanBone::LeftFoot)->Position().y;
        lowest = std::min(lowest, foot);
        highest = std::max(highest, foot);
    }
    EXPECT_GT(highest - lowest, 0.2f);
    const Vector3 hand = rider.GetComponent<Animator>()->GetBone(HumanBone::RightHand)->Position();
    EXPECT_LT(Vector3::Distance(hand, rider.rightHand->Position()), 0.12f);
}

TEST(Rider, ACartLeansWhileItGathersSpeedAndSettles) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::ShoppingCart);
    auto& driver = TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
    const Ref<Transform> basket = object.GetComponent<CartStabilizer>()->_body;
    const auto lean = [&] { return Vector3::Angle(basket->Up(), object.GetTransform().Up()); };
    driver.Acceleration = 1;
    track.RunSeconds(2);
    EXPECT_GT(lean(), 2);
    EXPECT_LT(lean(), 25);
    driver.Acceleration = 0;
    driver.HandBrake = true;
    track.RunSeconds(6);
    EXPECT_LT(lean(), 0.5f);
    for (int i = 0; i < 60; ++i) track.Step(0.35);
    EXPECT_LT(lean(), 0.5f) << "a slow device rocks it";
}

TEST(Rider, TheWheelchairIsPushedFasterTheFasterItRolls) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WheelchairVehicle);
    auto& chair = *object.GetComponent<WheelchairAnimation>();
    EXPECT_NEAR(chair.GetAnimSpeed(10), 1.05f, 1e-4f);
    EXPECT_NEAR(chair.GetSoundVolume(30), 0.6f, 1e-4f);
    auto& car = *object.GetComponent<Trundor::CarController>();
    auto& driver = TestTrack::GetIn(car);
    car.Seats->TakeSeat(0, -1, -1);
    driver.Acceleration = 1;
    track.RunSeconds(3);
    EXPECT_TRUE(chair._animator->GetBool("Move"));
    EXPECT_NEAR(chair._animator->speed, chair.GetAnimSpeed(car.CurrentSpeed), 0.05f);
    driver.Acceleration = 0.5f;
    track.RunSeconds(0.1);
    EXPECT_FALSE(chair._animator->GetBool("Move"));
    EXPECT_EQ(chair._animator->speed, 1);
    EXPECT_TRUE(chair._windSound->IsPlaying());
    car.SetPlayerIn(false);
    track.RunSeconds(0.1);
    EXPECT_FALSE(chair._windSound->IsPlaying()) << "nobody sits in it any more";
}

}  // namespace
}  // namespace game
