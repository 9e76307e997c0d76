#include "content/SaveManager.h"
#include "engine/physics/CharacterController.h"
#include "game/player/PlayedMap.h"
#include "game/vehicles/TestTrack.h"
#include "online/building/addons/BuildableObject.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "world/HutSite.h"
#include "world/MapBarrier.h"

namespace game::BrevaltCOnline {
namespace {

using Ombrevo::Kestrune::Character;

// The left wall of the hut. Places are metres to the right of its middle.
class WallOfHut {
public:
    WallOfHut(TestWorld& world, const Transform& hut) : world(world), hut(hut) {}

    void StandBeside(float place) const {
        LocalPlayer::Instance()->MoveTo(hut.TransformPoint({place + middle, 0.1f, 0.3f}));
        world.RunFrames(3);
    }
    // Moves the player `way` metres to the right. Returns the place where he ends up.
    float Walk(float way) const {
        Character::Instance()->GetComponent<CharacterController>()->Move(hut.Right() * way);
        world.RunFrames(3);
        return hut.InverseTransformPoint(Character::Instance()->transform.Position()).x - middle;
    }

private:
    static constexpr float middle = -1.4f;
    TestWorld& world;
    const Transform& hut;
};

TEST(HutSite, TheHutIsBuiltWithFingersOfWhatLiesAbout) {
    PlayedMap site("BearsConstruct");
    LocalPlayer& player = *LocalPlayer::Instance();
    auto* hut = FindComponent<BuildableObject>();
    ASSERT_TRUE(hut);
    const Ref<BuildingPart> part(hut->GetComponent<BuildingPart>());
    EXPECT_EQ(part->State(), BuildingPart::StateType::QUEUE);
    WallOfHut wall(site, part->transform);
    wall.StandBeside(-1.2f);
    EXPECT_GT(wall.Walk(2), 0.5f) << "the ghost is solid";
    const auto useBefore = [&](const Vector3& place, Vector3 from) {
        player.MoveTo((place + from).WithY(0.1f));
        site.RunFrames(3);
        player.LookAlong(Quaternion::LookRotation(place - player.Eyes()->transform.Position()));
        site.RunSeconds(0.3);
        site.Tap("ResourceUseButton");
    };
    int brought = 0;
    SaveData half;
    for (const auto& needed : std::vector(hut->m_RequiredResources)) {
        const auto all = FindComponents<CarriableObject>();
        const auto next = std::ranges::find_if(all, [&](const CarriableObject* lying) {
            return lying->m_CarriableType == needed.m_ResourceType && lying->transform.Position().y > -0.2f;
        });
        ASSERT_NE(next, all.end()) << "too few lie about for the " << brought + 1 << "th";
        useBefore((*next)->transform.Position(), {0, 0, -1});
        EXPECT_TRUE((*next)->IsCarried);
        useBefore(part->transform.Position() + Vector3(0, 1, 0), part->transform.Forward() * 2.6f);
        if (++brought == 2) half = SaveManager::Instance()->TakeRecord();
    }
    wall.StandBeside(-1.2f);
    EXPECT_LT(wall.Walk(2), 0) << "he walks through the wall";
    site.RunFrames(3);
    EXPECT_EQ(part->State(), BuildingPart::StateType::PLACED);
    const Vector3 inside = part->transform.TransformPoint({0, 1, 0});
    EXPECT_TRUE(FindWall(inside - part->transform.Forward() * 4, inside)) << "enemies aim through its back wall";
    EXPECT_EQ(CarriableController::Instance()->CarriableCount(), 0);

    // Each saved map brings the hut back as it was.
    SaveData whole = SaveManager::Instance()->TakeRecord();
    for (SaveData* saved : {&half, &whole}) {
        site.Enter("BearsConstruct");
        const auto file = PlainJson::Read<SaveData>(PlainJson::Write(*saved));
        ASSERT_TRUE(file);
        FindComponent<HutSite>()->Restore(file->HutResources);
        site.RunFrames(3);
        const auto* begun = FindComponent<BuildableObject>();
        ASSERT_EQ(begun != nullptr, saved == &half);
        const auto added = [](const auto& resource) { return resource.IsAdded; };
        if (begun) {
            EXPECT_EQ(std::ranges::count_if(begun->m_RequiredResources, added), 2);
        }
    }
}

TEST(HutSite, WhoStandsInAWallWhenTheHutIsCompleteWalksOut) {
    PlayedMap site("BearsConstruct");
    auto* hut = FindComponent<BuildableObject>();
    WallOfHut wall(site, hut->transform);
    wall.StandBeside(0);
    for (size_t i = 0, count = hut->m_RequiredResources.size(); i < count; ++i) hut->Add(i);
    site.RunFrames(3);
    EXPECT_LT(wall.Walk(-1.2f), -1);
    EXPECT_LT(wall.Walk(2), 0) << "he walks back in through it";
}

TEST(HutSite, WhatHeCarriesLiesWhereHeGotInOrFell) {
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        PlayedMap site("BearsConstruct");
        Character& player = *Character::Instance();
        CarriableController& arms = *CarriableController::Instance();
        std::vector<const CarriableObject*> logs;
        for (CarriableObject* lying : FindComponents<CarriableObject>())
            if (lying->m_CarriableType == CarriableObject::ResourceType::LOG && logs.size() < 2) {
                arms.OnInteracted(lying);
                logs.push_back(lying);
            }
        site.RunFrames(3);
        ASSERT_TRUE(FindTapPoint("ResourceDropButton"));
        const Vector3 place = player.transform.Position();
        if (dies) {
            player.characterHealth->immortal = false;
            player.characterHealth->TakeDamage(1000);
        } else {
            GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, place + player.transform.Forward() * 4);
            ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
        }
        site.RunSeconds(3);
        EXPECT_FALSE(FindTapPoint("ResourceDropButton"));
        for (const CarriableObject* log : logs) {
            EXPECT_FALSE(log->IsCarried);
            EXPECT_LT(Vector3::Distance(log->transform.Position(), place), 3);
        }
    }
}

}  // namespace
}  // namespace game::BrevaltCOnline
