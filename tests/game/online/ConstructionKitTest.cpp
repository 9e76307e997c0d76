#include <gtest/gtest.h>

#include <thread>

#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "game/online/OnlineWorld.h"
#include "game/player/Avatar.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingGroup.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingPlacer.h"
#include "online/building/BuildingSaver.h"
#include "online/building/BuildingSocket.h"
#include "online/building/GameInputHandler.h"
#include "online/building/KitMath.h"
#include "support/TestRoom.h"
#include "world/Portal.h"

namespace game::BrevaltCOnline {
namespace {

using BuildMode = BuildingPlacer::BuildMode;

// Players of one room who build on level ground, each with an avatar and a placer.
class Site : public TestRoom {
public:
    explicit Site(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join();
        RunSeconds(0.5);
    }
    void Furnish(int player) {
        auto as = As(player);
        PlayOnline(100);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        GameObject& avatar = GameObject::Create("Avatar");
        NetPlayer& me = BuildAvatar(avatar);
        auto& eyes = *me.GetComponentInChildren<Camera>(true);
        eyes.gameObject.SetTag("MainCamera");
        eyes.transform.SetPosition({0, 1.7f, 0});
        GameObject& tools = GameObject::Create("Building", &avatar.GetTransform());
        tools.AddComponent<BuildingPlacer>();
        me.BuildingSystem = tools.AddComponent<GameInputHandler>();
    }
    GameInputHandler& Tools() { return *NetPlayer::Instance()->BuildingSystem; }
    BuildingPlacer& Placer() { return *Tools().Placer(); }
    BuildingManager& Manager() { return *BuildingManager::Instance(); }
    void LookAt(Vector3 point) {
        Transform& eyes = Camera::Main()->transform;
        eyes.SetRotation(Quaternion::LookRotation(point - eyes.Position()));
    }
    // Where the player sets the piece that he aims at this point.
    Vector3 Build(int player, const char* name, Vector3 aim) {
        auto as = As(player);
        Tools().ChangePart(name);
        Tools().ChangeBuildingMode(BuildMode::PLACE);
        LookAt(aim);
        RunSeconds(0.1);
        const BuildingPart* ghost = Placer().GetCurrentPreview();
        const Vector3 place = ghost ? ghost->transform.Position() : Vector3(0, -100, 0);
        Tools().PlacePart();
        Tools().ChangeBuildingMode(BuildMode::NONE);
        RunSeconds(0.5);
        return place;
    }
    size_t Standing(int player) {
        auto as = As(player);
        size_t count = 0;
        for (const auto& part : Manager().RegisteredBuildingParts())
            count += part && part->State() == BuildingPart::StateType::PLACED;
        return count;
    }
};

TEST(ConstructionKit, AHouseStandsOnAllDevicesWithoutGaps) {
    Site site(3);
    const Vector3 floor = site.Build(0, "Floor", {0, 0, 5});
    EXPECT_LT(Vector3::Distance(floor, {0, 0, 5}), 0.1f);
    const Vector3 wall = site.Build(1, "Wall", floor + Vector3(0, 0.2f, 2));
    EXPECT_LT(Vector3::Distance(wall, floor + Vector3(0, 0.2f, 2)), 0.01f);
    const Vector3 upper = site.Build(2, "Wall", wall + Vector3(0, 3, 0));
    EXPECT_LT(Vector3::Distance(upper, wall + Vector3(0, 3, 0)), 0.01f);
    const Vector3 next = site.Build(0, "Floor", floor + Vector3(-2, 0.2f, 0));
    EXPECT_LT(Vector3::Distance(next, floor + Vector3(-4, 0, 0)), 0.01f);
    for (int player = 0; player < 3; ++player) EXPECT_EQ(site.Standing(player), 4u) << player;

    const int newcomer = site.AddPlayer();
    site.Furnish(newcomer);
    site.Join();
    site.RunSeconds(2);
    EXPECT_EQ(site.Standing(newcomer), 4u);
}

TEST(ConstructionKit, WhatIsTakenAwayIsGoneForAllAndWhatStoodOnItFalls) {
    Site site(2);
    const Vector3 floor = site.Build(0, "Floor", {0, 0, 5});
    const Vector3 wall = site.Build(0, "Wall", floor + Vector3(0, 0.2f, 2));
    site.Build(0, "Wall", wall + Vector3(0, 3, 0));
    {
        auto as = site.As(1);  // also a guest may
        site.Tools().ChangeBuildingMode(BuildMode::DESTROY);
        site.LookAt(wall + Vector3(0, 1.5f, 0));
        site.RunSeconds(0.1);
        EXPECT_TRUE(site.Placer().DestroyBuildingPart());
        site.Tools().ChangeBuildingMode(BuildMode::NONE);
    }
    site.RunSeconds(8);
    for (int player : {0, 1}) EXPECT_EQ(site.Standing(player), 1u) << player;
}

TEST(ConstructionKit, APortalClosesWithTheWallThatCarriesIt) {
    Site site(2);
    const Vector3 wall = site.Build(0, "Wall", {0, 0, 5});
    const auto portals = [&](int player) {
        auto as = site.As(player);
        return FindComponents<Portal>().size();
    };
    {
        auto as = site.As(1);
        const RaycastHit hit = Physics().Raycast({wall + Vector3(0, 1.5f, -2), Vector3::Forward}, 3);
        ASSERT_TRUE(hit && hit.collider->GetComponentInParent<BuildingPart>());
        Realtime().Instantiate("Prefabs/Weapons/Portal", hit.point,
                               Quaternion::LookRotation(hit.normal) * Quaternion::Euler(90, 0, 0));
    }
    site.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_EQ(portals(player), 1u) << player;
    {
        auto as = site.As(0);
        for (const auto& part : site.Manager().RegisteredBuildingParts())
            if (part) site.Manager().DestroyBuildingPart(part.Get());
    }
    site.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_EQ(portals(player), 0u) << player;
}

TEST(ConstructionKit, AnEditedPartMovesOrGoesBack) {
    for (const bool confirmed : {true, false}) {
        Site site(2);
        site.Build(0, "Floor", {0, 0, 5});
        auto as = site.As(0);
        site.Tools().ChangeBuildingMode(BuildMode::EDIT);
        site.LookAt({0, 0.2f, 5});
        site.RunSeconds(0.1);
        ASSERT_TRUE(site.Placer().EditingBuildingPart());
        site.LookAt({4, 0, 6});
        site.RunSeconds(0.1);
        confirmed ? site.Tools().PlacePart() : site.Tools().ChangeBuildingMode(BuildMode::NONE);
        site.Tools().ChangeBuildingMode(BuildMode::NONE);
        site.RunSeconds(0.5);
        for (int player : {0, 1}) {
            auto on = site.As(player);
            ASSERT_EQ(site.Standing(player), 1u) << confirmed << player;
            const auto& parts = site.Manager().RegisteredBuildingParts();
            const Vector3 place = parts.back()->transform.Position();
            EXPECT_LT(Vector3::Distance(place, confirmed ? Vector3(4, 0, 6) : Vector3(0, 0, 5)), 0.15f) << player;
        }
    }
}

// Players who have buildings of their own from another time, each in his file.
class KeptSite : public TestRoom {
public:
    explicit KeptSite(const std::vector<std::string>& kept) : TestRoom(int(kept.size())) {
        for (int player = 0; player < Players(); ++player) {
            auto as = As(player);
            PlayOnline(100);
            Files::Write(File(player), kept[player]);
        }
        Join();
        for (int player = 0; player < Players(); ++player) {
            auto as = As(player);
            GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        }
        RunSeconds(0.5);
    }
    // His scene has no name.
    Files::Path File(int player) {
        auto as = As(player);
        return Files::Root() / "data__save.txt";
    }
    void Build(int player, const char* name, Vector3 place) {
        {
            auto as = As(player);
            const auto manager = BuildingManager::Instance();
            manager->PlaceBuildingPart(manager->GetBuildingPartByName(name), place, {}, Vector3::One);
        }
        RunSeconds(0.5);
    }
    static std::string Kept(const std::string& name, Vector3 place) {
        BuildingSaver::SaveData data;
        data.Data = {{"construction." + name, name, place, {}, Vector3::One}};
        return PlainJson::Write(data);
    }
    // The names of what his file has, in the order of the alphabet.
    std::vector<std::string> KeptBy(int player) {
        const auto data = PlainJson::Read<BuildingSaver::SaveData>(Files::Read(File(player)).value_or(""));
        std::vector<std::string> names;
        if (data)
            for (const auto& part : data->Data) names.push_back(part.m_Name);
        std::ranges::sort(names);
        return names;
    }
};

TEST(ConstructionKit, WhoCameAsHostKeepsWhatStandsInTheEndWhoeverIsHostThen) {
    enum class Way { Menu, Window, CutLine };
    for (const Way way : {Way::Menu, Way::Window, Way::CutLine})
        for (const int first : {0, 1}) {
            SCOPED_TRACE(std::to_string(int(way)) + ", first goes " + std::to_string(first));
            const std::string guests = KeptSite::Kept("Wall", {0, 0, -10});
            KeptSite site({KeptSite::Kept("Igloo", {-10, 0, 0}), guests});  // of another version: it stays in the file
            site.Build(0, "Floor", {0, 0, 5});
            {
                auto as = site.As(0);  // he looks at another window
                Realtime().CurrentRoom()->SetHost(*Realtime().CurrentRoom()->Find(2));
            }
            site.Settle();
            site.Build(0, "Fence", {-5, 0, 5});
            site.Build(1, "Floor", {5, 0, 5});
            const auto leave = [&](int player) {
                {
                    auto as = site.As(player);
                    if (way == Way::Menu) TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
                    if (way == Way::Window) World::Current().Quit();
                    if (way == Way::CutLine) Realtime().Disconnect();
                }
                site.RunSeconds(1);
                if (way == Way::CutLine) {
                    auto as = site.As(player);
                    TarnwickOnline::NetCore::Instance()->OnDisconnected(DisconnectCause::Server);
                }
                site.RunSeconds(1);
            };
            leave(first);
            std::vector<std::string> expected{"Fence", "Floor", "Floor", "Igloo"};
            if (first == 1) {  // what is built after that counts, too
                site.Build(0, "Wall", {-5, 0, -5});
                expected.emplace_back("Wall");
            }
            leave(1 - first);
            EXPECT_EQ(site.KeptBy(0), expected);
            EXPECT_EQ(Files::Read(site.File(1)), guests);
        }
}

// A game that ends hard has lost nothing then.
TEST(ConstructionKit, ItsHostHasStoredWithinSecondsWhatAnyoneBuilds) {
    const std::string guests = KeptSite::Kept("Fence", {0, 0, -10});
    KeptSite site({KeptSite::Kept("Wall", {0, 0, -10}), guests});
    const auto isStored = [&](const std::vector<std::string>& expected) {
        site.RunSeconds(4);
        for (int i = 0; i < 1000 && site.KeptBy(0) != expected; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the disk takes its time
        EXPECT_EQ(site.KeptBy(0), expected);
    };
    site.Build(0, "Floor", {0, 0, 5});
    isStored({"Floor", "Wall"});
    site.Build(1, "Floor", {5, 0, 5});
    isStored({"Floor", "Floor", "Wall"});
    {
        auto as = site.As(0);
        const auto manager = BuildingManager::Instance();
        manager->DestroyBuildingPart(manager->RegisteredBuildingParts().front().Get());
    }
    isStored({"Floor", "Floor"});
    EXPECT_EQ(Files::Read(site.File(1)), guests);
}

TEST(ConstructionKit, WhereNothingChangesTheFileIsLeftToOtherGames) {
    BuildingSaver::SaveData kept;
    for (const char* name : {"Wall", "Igloo", "Floor"})  // one is of another version
        kept.Data.push_back({std::string("construction.") + name, name, {1.7f, 0, -9.3f}, {0, 217, 0}, {1, 1.2f, 1}});
    for (const std::string& before : {PlainJson::Write(kept), std::string()}) {
        KeptSite site({before});
        const std::string others = KeptSite::Kept("Fence", {0, 0, 5});
        auto as = site.As(0);
        Files::Write(site.File(0), others);
        const auto manager = BuildingManager::Instance();
        auto* ghost = Instantiate(manager->GetBuildingPartByName("Floor")->gameObject).GetComponent<BuildingPart>();
        ghost->ChangeState(BuildingPart::StateType::PREVIEW);
        site.RunSeconds(1);
        Destroy(ghost->gameObject);
        site.RunSeconds(5);
        World::Current().Quit();
        EXPECT_EQ(Files::Read(site.File(0)), others);
    }
}

TEST(ConstructionKit, GridsRoundToEven) {
    EXPECT_EQ(MathExtension::Grid(1, 0, {0.5f, 1.5f, -0.5f}), Vector3(0, 2, 0));
    EXPECT_EQ(MathExtension::Grid(2, 0.5f, {3.5f, 0.5f, 0.5f}), Vector3(4.5f, 0.5f, 0.5f));
}

}  // namespace
}  // namespace game::BrevaltCOnline
