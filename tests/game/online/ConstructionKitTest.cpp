#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <sstream>
#include <thread>

#include "economy/CoinsManager.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "game/online/OnlineWorld.h"
#include "game/player/Avatar.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotsBuilder.h"
#include "online/building/BuildersMark.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingGroup.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingPlacer.h"
#include "online/building/BuildingSaver.h"
#include "online/building/BuildingSocket.h"
#include "online/building/GameInputHandler.h"
#include "online/building/KitMath.h"
#include "online/lobby/GameMode.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "player/GamePlayStatsTracker.h"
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
    // Places the part where the player aims. Returns where it stands.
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
        auto as = site.As(0);
        site.Tools().ChangeBuildingMode(BuildMode::DESTROY);
        site.LookAt(floor + Vector3(0, 0.2f, 0));
        site.RunSeconds(0.1);
        EXPECT_TRUE(site.Placer().DestroyBuildingPart());
        site.Tools().ChangeBuildingMode(BuildMode::NONE);
    }
    site.RunSeconds(1);
    for (const int player : {0, 1}) {
        auto as = site.As(player);
        const auto walls = FindComponents<BuildingPhysicsCondition>();
        EXPECT_EQ(std::ranges::count(walls, true, &BuildingPhysicsCondition::IsFalling), 2) << player;
    }
    site.RunSeconds(6);
    const int newcomer = site.AddPlayer();
    site.Furnish(newcomer);
    site.Join();
    site.RunSeconds(2);
    for (const int player : {0, 1, newcomer}) EXPECT_EQ(site.Standing(player), 0u) << player;
}

// Makes itself owner of all parts in the moment in which a player leaves.
struct Vulture : Component, RealtimeListener {
    void OnPlayerLeft(Player&) override {
        for (const auto& part : BuildingManager::Instance()->RegisteredBuildingParts())
            if (part) ViewOf(part->gameObject)->TakeOwnership();
        Realtime().SendNow();
    }
};

// The stranger asks for the parts to be demolished, and also makes himself their owner to destroy them.
TEST(ConstructionKit, StrangersTakeNothingAway) {
    Site site(3);
    constexpr int stranger = 2;
    for (const float x : {-6.0f, 0.0f}) site.Build(0, "Floor", {x, 0, 5});
    site.Build(1, "Floor", {6, 0, 5});
    const auto tearDown = [&](int player) {
        std::vector<NetworkView*> parts;
        auto as = site.As(player);
        for (const auto& part : site.Manager().RegisteredBuildingParts())
            if (part && ViewOf(part->gameObject)) parts.push_back(ViewOf(part->gameObject));
        for (NetworkView* part : parts) {
            part->Call("Demolish", Target::All);
            part->TakeOwnership();
        }
        site.RunSeconds(1);
        for (const int view : [&] {
                 std::vector<int> left;
                 for (const NetworkView* each : Realtime().Views())
                     if (each->GetComponent<BuildingPart>() && each->IsMine()) left.push_back(each->Id());
                 return left;
             }())
            Realtime().DestroyForAll(Realtime().FindView(view)->gameObject);
        site.RunSeconds(1);
    };
    tearDown(stranger);
    for (const int player : {0, 1}) EXPECT_EQ(site.Standing(player), 3u) << player;
    {
        auto as = site.As(stranger);
        GameObject::Create("Vulture").AddComponent<Vulture>();
    }
    {
        auto as = site.As(0);
        Realtime().LeaveRoom();
    }
    site.RunUntil([&] { return site.Client(1).IsHost(); });
    tearDown(stranger);
    EXPECT_EQ(site.Standing(1), 3u) << "the next host looks after them";
    tearDown(1);
    EXPECT_EQ(site.Standing(stranger), 0u);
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
        if (!confirmed) site.Tools().ChangeBuildingMode(BuildMode::NONE);
        EXPECT_EQ(site.Tools().PlacePart(), confirmed);
        site.Tools().ChangeBuildingMode(BuildMode::NONE);
        site.RunSeconds(0.5);
        EXPECT_EQ(GamePlayStatsTracker::Instance()->CurrentInfo().SpawnedItems, 1) << "the player has placed only one";
        for (int player : {0, 1}) {
            auto on = site.As(player);
            ASSERT_EQ(site.Standing(player), 1u) << confirmed << player;
            const auto& parts = site.Manager().RegisteredBuildingParts();
            const Vector3 place = parts.back()->transform.Position();
            EXPECT_LT(Vector3::Distance(place, confirmed ? Vector3(4, 0, 6) : Vector3(0, 0, 5)), 0.15f) << player;
        }
    }
}

// Players who come with buildings of an earlier evening, each stored in his own file.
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
    // The file's name has no scene in it, as the test's scene has no name.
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
    // Names of the parts in the player's file, in alphabetical order.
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
            // The igloo is of another version, and stays in the file.
            KeptSite site({KeptSite::Kept("Igloo", {-10, 0, 0}), guests});
            site.Build(0, "Floor", {0, 0, 5});
            {
                auto as = site.As(0);  // the host looks at another window, and the guest becomes host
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
            if (first == 1) {  // the first player also keeps what he builds after the guest has left
                site.Build(0, "Wall", {-5, 0, -5});
                expected.emplace_back("Wall");
            }
            leave(1 - first);
            EXPECT_EQ(site.KeptBy(0), expected);
            EXPECT_EQ(Files::Read(site.File(1)), guests);
        }
}

// Nothing is lost when the host's game crashes.
TEST(ConstructionKit, ItsHostHasStoredWithinSecondsWhatAnyoneBuilds) {
    const std::string guests = KeptSite::Kept("Fence", {0, 0, -10});
    KeptSite site({KeptSite::Kept("Wall", {0, 0, -10}), guests});
    const auto isStored = [&](const std::vector<std::string>& expected) {
        site.RunSeconds(4);
        // The file before may still be being written, as disks take real time.
        for (int i = 0; i < 1000 && site.KeptBy(0) != expected; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            site.Step();
        }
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

// Parts that fell because a guest took their floor away stay in the host's file, and stand again the next time.
TEST(ConstructionKit, APartFallsOnlyWithThePartsThatHeldIt) {
    for (const int taker : {0, 1}) {
        SCOPED_TRACE(taker);
        // The part on which the fence was built the evening before is gone.
        KeptSite site({KeptSite::Kept("Fence", {0, 1, 5}), {}});
        site.Build(1, "Floor", {4, 0, 5});
        for (const float height : {0.2f, 3.2f}) site.Build(0, "Wall", {4, height, 5});
        const auto standing = [&](int player) {
            auto as = site.As(player);
            return BuildingManager::Instance()->RegisteredBuildingParts().size();
        };
        site.RunSeconds(3);
        for (const int player : {0, 1}) EXPECT_EQ(standing(player), 4u) << player;
        {
            auto as = site.As(taker);
            const auto manager = BuildingManager::Instance();
            for (const auto& part : std::vector(manager->RegisteredBuildingParts()))
                if (part->m_GeneralSettings.m_Name == "Floor") manager->DestroyBuildingPart(part.Get());
        }
        site.RunSeconds(8);
        for (const int player : {0, 1}) EXPECT_EQ(standing(player), 1u) << player;
        {
            auto as = site.As(0);
            World::Current().Quit();
        }
        const std::vector<std::string> fence{"Fence"}, all{"Fence", "Wall", "Wall"};
        EXPECT_EQ(site.KeptBy(0), taker == 0 ? fence : all);
    }
}

TEST(ConstructionKit, ACeilingStandsAsLongAsOneWallCarriesIt) {
    for (const char* name : {"Floor", "Roof"}) {
        SCOPED_TRACE(name);
        KeptSite site({""});
        auto as = site.As(0);
        const auto manager = BuildingManager::Instance();
        const auto build = [&](const char* part, Vector3 place, float yaw) {
            return Ref<BuildingPart>(
                manager->PlaceBuildingPart(manager->GetBuildingPartByName(part), place, {0, yaw, 0}, Vector3::One));
        };
        std::vector<Ref<BuildingPart>> walls;
        for (const float yaw : {0.0f, 180.0f, 90.0f, 270.0f})
            walls.push_back(build("Wall", Quaternion::Euler(0, yaw, 0) * Vector3(0, 0, 2), yaw));
        const auto ceiling = build(name, {0, 3, 0}, 0);
        for (const auto& wall : walls) {
            EXPECT_TRUE(ceiling);
            manager->DestroyBuildingPart(wall.Get());
            site.RunSeconds(0.5);
        }
        EXPECT_FALSE(ceiling);
    }
}

// Moving a wall sets a new one before it takes the old one away.
TEST(ConstructionKit, ALaterWallCarriesAFloorOnlyAfterTheWallThatHeldIt) {
    for (const bool hadWall : {true, false}) {
        SCOPED_TRACE(hadWall);
        KeptSite site({hadWall ? std::string() : KeptSite::Kept("Floor", {4, 3, 5})});
        site.RunSeconds(4);
        if (hadWall) {
            site.Build(0, "Wall", {4, 0, 5});
            site.Build(0, "Floor", {4, 3, 5});
        }
        site.Build(0, "Wall", {4, 0, 6});
        for (const float z : {5.0f, 6.0f}) {
            {
                auto as = site.As(0);
                const auto manager = BuildingManager::Instance();
                for (const auto& part : std::vector(manager->RegisteredBuildingParts()))
                    if (part->transform.Position() == Vector3(4, 0, z)) manager->DestroyBuildingPart(part.Get());
            }
            site.RunSeconds(1);
            auto as = site.As(0);
            const bool stands = !hadWall || z == 5;
            EXPECT_EQ(BuildingManager::Instance()->RegisteredBuildingParts().size(), size_t(stands) + (z == 5)) << z;
        }
    }
}

// A wall that has replaced an older one comes after the floor that it carries in the file.
TEST(ConstructionKit, AFloorOfTheEveningBeforeFallsWithTheNewWallBelowIt) {
    BuildingSaver::SaveData house;
    for (const auto& [name, height] : {std::pair("Floor", 3.0f), {"Wall", 0.0f}})
        house.Data.push_back({std::string("construction.") + name, name, {4, height, 5}, {}, Vector3::One});
    KeptSite site({PlainJson::Write(house)});
    site.RunSeconds(4);
    auto as = site.As(0);
    const auto manager = BuildingManager::Instance();
    ASSERT_EQ(manager->RegisteredBuildingParts().size(), 2u);
    for (const auto& part : std::vector(manager->RegisteredBuildingParts()))
        if (part->m_GeneralSettings.m_Name == "Wall") manager->DestroyBuildingPart(part.Get());
    site.RunSeconds(1);
    EXPECT_TRUE(manager->RegisteredBuildingParts().empty());
}

// The server would refuse so many parts if they were sent at once.
TEST(ConstructionKit, AFriendSeesAllOfALargeHouse) {
    BuildingSaver::SaveData house;
    for (int i = 0; i < 2100; ++i)
        house.Data.push_back(
            {"construction.Fence", "Fence", {float(i % 50) * 2, 0, float(i / 50) * 2}, {}, Vector3::One});
    KeptSite site({PlainJson::Write(house), {}});
    site.PassSeconds(20);
    for (const int player : {0, 1}) {
        auto as = site.As(player);
        EXPECT_EQ(BuildingManager::Instance()->RegisteredBuildingParts().size(), house.Data.size()) << player;
    }
}

TEST(ConstructionKit, AFurtherPartOfALargeHouseTakesNoLongerFromFarAway) {
    Site site(1);
    auto as = site.As(0);
    int built = 0;
    const auto add = [&] {
        const Vector3 place(60 + float(built % 20) * 4, 0, float(built / 20) * 4);
        ++built;
        Instantiate(site.Manager().GetBuildingPartByName("Roof")->gameObject, place, {})
            .GetComponent<BuildingPart>()
            ->Stand(Vector3::One, true);
    };
    const auto timeToAdd = [&](Vector3 viewer) {  // one part in each frame
        NetPlayer::Instance()->transform.SetPosition(viewer);
        site.Step();
        const std::clock_t start = std::clock();
        for (int frame = 0; frame < 20; ++frame) {
            add();
            site.Step();
        }
        return std::clock() - start;
    };
    while (built < 300) add();
    const std::clock_t near = timeToAdd({60, 0, 0});
    EXPECT_LT(timeToAdd({}), 10 * near);
}

TEST(ConstructionKit, WhereNothingChangesTheFileIsLeftToOtherGames) {
    BuildingSaver::SaveData kept;
    for (const char* name : {"Wall", "Igloo", "Floor"})  // the igloo is of another version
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

TEST(ConstructionKit, WhatThePlayerBuildsInTwoGamesStaysWhicheverSavesLast) {
    const std::string before = KeptSite::Kept("Wall", {0, 0, -10});
    KeptSite site({before});
    auto as = site.As(0);
    auto other = *PlainJson::Read<BuildingSaver::SaveData>(before);
    other.Data.push_back({"construction.Fence", "Fence", {20, 0, 5}, {}, Vector3::One});
    Files::Write(site.File(0), PlainJson::Write(other));
    site.Build(0, "Floor", {0, 0, 5});
    BuildingSaver::Instance()->ForceSave();
    EXPECT_EQ(site.KeptBy(0), std::vector<std::string>({"Fence", "Floor", "Wall"}));
    // Parts that the player takes away in this game don't come back.
    const auto manager = BuildingManager::Instance();
    for (const auto& part : std::vector(manager->RegisteredBuildingParts())) manager->DestroyBuildingPart(part.Get());
    site.RunSeconds(0.5);
    BuildingSaver::Instance()->ForceSave();
    EXPECT_EQ(site.KeptBy(0), std::vector<std::string>({"Fence"}));
}

// Friends who meet evening after evening, each with his own device and what it has stored. Names of players are single
// letters. They build on spots in a row, which are numbered from 1.
class Evenings {
public:
    struct Kind {
        std::string code = "12345";  // code by which friends find the room; empty for a public room
        std::string password = {};
    };
    explicit Evenings(Kind kind) : kind(std::move(kind)) {}

    // Plays a story that is written in words. "+AB": the players A and B come. "-A": A goes home. "!A": the game of A
    // crashes. "A:W3": A builds a wall on spot 3 (D: a doorway). "A:x3": A takes away what stands there. "~A": the game
    // of A is a manipulated one, which destroys all that the server lets it, and makes another player host at once.
    // "...": a while passes. "/": all go home, and the next evening begins.
    void Play(const std::string& story) {
        std::istringstream words(story);
        for (std::string word; words >> word;) {
            if (word == "...") {
                Room().PassSeconds(15);
            } else if (word == "/") {
                GoHome();
            } else if (word[0] == '+') {
                Come(word.substr(1));
            } else if (word[0] == '-') {
                Leave(word[1]);
            } else if (word[0] == '!') {
                {
                    auto as = As(word[1]);
                    BuildingSaver& saver = *BuildingSaver::Instance();
                    saver.ForceSave();
                    saver.m_UseAutoSaver = saver.m_SaveBuildingAtExit = false;
                }
                Room().SetLine(here.at(word[1]), 0, 0, 1);
                here.erase(word[1]);
            } else if (word[0] == '~') {
                TakeAway(word[1], {}, true);
            } else if (word[2] == 'x') {
                TakeAway(word[0], Spot(word[3] - '0'), false);
            } else {
                Build(word[0], word[2] == 'W' ? "Wall" : "Doorway", Spot(word[3] - '0'));
            }
        }
    }
    void GoHome() {
        while (!here.empty()) Leave(here.begin()->first);
        room.reset();
    }
    std::string Here() const {
        std::string all;
        for (const auto& [who, player] : here) all += who;
        return all;
    }
    // Numbers of the spots on which parts stand, as this player sees it. A spot with two parts is listed twice.
    std::string Standing(char who) {
        auto as = room->As(here.at(who));
        std::vector<Vector3> places;
        for (const auto& part : BuildingManager::Instance()->RegisteredBuildingParts())
            if (part && part->State() == BuildingPart::StateType::PLACED) places.push_back(part->transform.Position());
        return SpotsOf(places);
    }
    // Numbers of the spots of the parts in the player's file.
    std::string Kept(char who) {
        const auto text = Files::Read(File(who)).value_or("");
        std::vector<Vector3> places;
        if (const auto data = PlainJson::Read<BuildingSaver::SaveData>(text))
            for (const auto& part : data->Data) places.push_back(part.m_Position);
        return SpotsOf(places);
    }
    Files::Path File(char who) { return homes[who].path / "data__save.txt"; }
    static Vector3 Spot(int number) { return {number * 6.0f - 30, 0, 8}; }

protected:
    virtual void Furnish() { PlayOnline(100); }

    TestRoom& Room() {
        if (!room) room = std::make_unique<TestRoom>(0);
        return *room;
    }
    World::Scope As(char who) { return room->As(here.at(who)); }

private:
    void Come(const std::string& all) {
        const bool exists = !here.empty();
        for (const char who : all) {
            const int player = here[who] = Room().AddPlayer();
            room->Client(player).settings.key = who;
            room->Connect(player);
            auto as = room->As(player);
            Files::SetRoot(homes[who].path);
            Platform().device.id = who;
            Furnish();
            TarnwickOnline::NetCore::LastSelectedRoom().Password = kind.password;
            TarnwickOnline::MultiplayerLobbyInviteCodeUtility::TrySetCurrentInviteCode(kind.code);
            const std::string name = kind.code.empty() ? "room" : kind.code;
            Realtime().SetQueuePaused(true);  // until the map is loaded
            if (exists || who != all[0])
                Realtime().JoinRoom(name, kind.password);
            else
                Realtime().CreateRoom({.name = name, .properties = {{"IsPrivate", true}}, .password = kind.password});
            ASSERT_TRUE(room->RunUntil([] { return Realtime().InRoom(); }));
        }
        for (const char who : all) {
            auto as = As(who);
            GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
            Realtime().SetQueuePaused(false);
        }
        room->RunSeconds(0.5);
    }
    void Leave(char who) {
        {
            auto as = As(who);
            TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
        }
        here.erase(who);
        room->RunSeconds(1);
    }
    void Build(char who, const char* name, Vector3 place) {
        {
            auto as = As(who);
            const auto manager = BuildingManager::Instance();
            manager->PlaceBuildingPart(manager->GetBuildingPartByName(name), place, {}, Vector3::One);
        }
        room->RunSeconds(0.5);
    }
    void TakeAway(char who, Vector3 place, bool all) {
        {
            auto as = As(who);
            const auto manager = BuildingManager::Instance();
            for (const auto& part : std::vector(manager->RegisteredBuildingParts()))
                if (part && all)
                    Realtime().DestroyForAll(part->gameObject);
                else if (part && Vector3::Distance(part->transform.Position(), place) < 1)
                    manager->DestroyBuildingPart(part.Get());
            if (all) Realtime().CurrentRoom()->SetHost(*Realtime().CurrentRoom()->Players().back());
        }
        room->RunSeconds(0.5);
    }
    static std::string SpotsOf(const std::vector<Vector3>& places) {
        std::string spots;
        for (const Vector3 place : places) spots += char('0' + std::lround((place.x + 30) / 6));
        std::ranges::sort(spots);
        return spots;
    }

    const Kind kind;
    std::map<char, TemporaryFolder> homes;
    std::unique_ptr<TestRoom> room;
    std::map<char, int> here;  // players who are in the room this evening, by their letters
};

TEST(ConstructionKit, WhatFriendsBuildTogetherStandsTheNextEveningOnce) {
    const Evenings::Kind ofFriends, withPassword{"", "secret"}, open{""};
    struct Case {
        Evenings::Kind kind;
        std::string story;
        std::string stands;  // spots that are built on in the end, as each player in the room sees it
        std::string kept;    // spots that the files of these players have then
    };
    const Case cases[] = {
        // The host is away for a moment, also before anything stands.
        {open, "+AB A:W1 -A B:W2 +A A:W3 B:W4 ... / +A", "1234", "A1234"},
        {open, "+AB -A +A B:W1 A:W2 / +A", "12", "A12 B"},
        // The host goes home first. The next evening he opens the room, or his friend does.
        {ofFriends, "+AB A:W1 B:W2 -A B:W3 / +A +B ...", "123", "A123 B123"},
        {withPassword, "+AB A:W1 B:W2 -A B:W3 / +B +A ...", "123", "A123 B123"},
        // The host's game crashes, and he is back before the others have noticed.
        {ofFriends, "+AB A:W1 !A +A A:W2 B:W3 / +A", "123", "A123"},
        // Each player has a house of his own.
        {ofFriends, "+A A:W1 / +B B:W5 / +A +B ... B:W2 -A B:W3 ... / +A", "12", "A12 B5"},
        // Two players come at once, with the same parts in their files.
        {ofFriends, "+ABC A:W1 B:W2 C:W3 -A B:W4 C:W5 / +A +BC ...", "12345", "A12345 B12345 C12345"},
        // One player sets a wall into a gap, the other a doorway.
        {ofFriends, "+AB A:W1 B:W2 / +A A:W3 / +B B:D3 / +A +B ...", "123", "A123 B123"},
        // Parts that one player takes away are gone for all, whoever has built them.
        {ofFriends, "+AB A:W1 B:W2 B:W3 / +B +A ... B:x1 / +A", "23", "A23 B23"},
        // In a public room a stranger builds on.
        {open, "+AB A:W1 -A B:W2 ... / +A +B ... B:W3", "13", "A13 B12"},
        // A guest has built alone, and goes home for a moment or his game crashes.
        {open, "+AB -A B:W1 ... +C -B +B B:W2 C:W3", "123", "B123 C"},
        {open, "+AB -A B:W1 ... +C !B +B B:W2 ...", "12", "B12 C"},
    };
    for (const Case& given : cases) {
        SCOPED_TRACE(given.story);
        Evenings evenings(given.kind);
        evenings.Play(given.story);
        for (const char who : evenings.Here()) EXPECT_EQ(evenings.Standing(who), given.stands) << who;
        evenings.GoHome();
        std::istringstream kept(given.kept);
        for (std::string each; kept >> each;) EXPECT_EQ(each[0] + evenings.Kept(each[0]), each);
    }
}

// Forges the proof that he has built a part: with the secret that the builder has shown for another one.
class KeenEvenings : public Evenings {
public:
    using Evenings::Evenings;

    void Forge(char who, char builder, int shown, int wanted) {
        const std::string secret = [&] {
            auto as = As(builder);
            return BuildersMark::SecretOf(PartOn(shown)->buildersMark);
        }();
        ASSERT_FALSE(secret.empty());
        {
            auto as = As(who);
            ViewOf(PartOn(wanted)->gameObject)->Call(&BuildingPart::DemolishAsBuilder, Target::All, secret);
        }
        Room().RunSeconds(0.5);
    }

private:
    static BuildingPart* PartOn(int spot) {
        for (const auto& part : BuildingManager::Instance()->RegisteredBuildingParts())
            if (part && Vector3::Distance(part->transform.Position(), Spot(spot)) < 1) return part.Get();
        return nullptr;
    }
};

TEST(ConstructionKit, TheBuilderTakesAwayWhatAFriendsGameHasPutUpAgain) {
    const std::pair<const char*, const char*> cases[] = {
        {"+ABC A:W1 B:W2 C:W3 B:W4 / +A ... +BC ... B:x2 B:x1 B:x3 C:x3 C:x4", "14"},
        {"+ABC A:W1 B:W2 C:W3 B:W4 / +A ... +B B:x2 / +A ... / +A ... +B ... B:x4", "13"},
    };
    for (const char* code : {"12345", ""})
        for (const auto& [story, stands] : cases) {
            SCOPED_TRACE(story);
            KeenEvenings evenings(Evenings::Kind{code});
            evenings.Play(story);
            for (const char who : evenings.Here()) EXPECT_EQ(evenings.Standing(who), stands) << who << code;
        }
    Evenings atHisFriend({});
    atHisFriend.Play("+AB A:W1 B:W2 / +B ... +A ... A:x1 A:x2 / +A");
    EXPECT_EQ(atHisFriend.Standing('A'), "2");
    KeenEvenings evenings(Evenings::Kind{});
    evenings.Play("+ABC A:W1 B:W2 B:W3 / +A ... +BC ...");
    evenings.Forge('C', 'B', 2, 3);
    EXPECT_EQ(evenings.Standing('A'), "123");
}

// Each keeper of the house would store it, and send it to his friends on the next evening.
TEST(ConstructionKit, NobodyKeepsALongTextInPlaceOfAMark) {
    Site site(2);
    {
        auto as = site.As(1);
        site.Manager().PlaceBuildingPart(site.Manager().GetBuildingPartByCategory("Floor"), {0, 0, 5}, {}, Vector3::One,
                                         true, std::string(100'000, 'x'));
    }
    site.RunSeconds(2);
    ASSERT_EQ(site.Standing(0), 1u);
    auto as = site.As(0);
    for (const auto& part : site.Manager().RegisteredBuildingParts()) EXPECT_EQ(part->GetSaveData().m_BuildersMark, "");
}

// Player A opens a public room, or visits that of the stranger S.
TEST(ConstructionKit, WhatAStrangerDestroysStandsTheNextEvening) {
    const std::pair<std::string, std::string> cases[] = {
        // In the stranger's room stands a copy of A's house.
        {"+A A:W1 A:W2 / +S S:W1 S:W2 +A ... ~S", "12"},
        // A is away for a moment, and the stranger becomes host. Parts that A takes away himself are gone for good.
        {"+AS A:W1 A:W2 -A +A A:W3 A:x1 ~S", "23"},
        {"+AS A:W1 A:W2 S:W3 S:W4 -A +A S:W5 S:x1 S:x4 S:x5", "1234"},
        // The stranger builds a part of his own in the same place, and takes that away.
        {"+AS A:W1 A:W2 -A ~S S:W1 S:W2 +A ... S:x1 S:x2", "12"},
        {"+AS A:W1 A:W2 -A +A ~S S:D1 S:W2 S:x2 ...", "12"},
    };
    for (const auto& [story, kept] : cases) {
        SCOPED_TRACE(story);
        Evenings evenings({""});
        evenings.Play(story);
        evenings.GoHome();
        EXPECT_EQ(evenings.Kept('A'), kept);
    }
}

// A city with a plot around the spots 4 to 6. Parts on the spots 3 and 7 are near enough to belong to a house on it.
class CityEvenings : public Evenings {
public:
    CityEvenings() : Evenings({}) {}

    // Buys the plot, or sells it.
    void Trade(char who) {
        {
            auto as = As(who);
            PlotArea* plot = nullptr;
            ASSERT_TRUE(PlotArea::TryGetPlotAt(Spot(5), plot));
            plot->TryBuyForCurrentPlayer();
        }
        Room().RunSeconds(1);
    }

protected:
    void Furnish() override {
        PlayOnline(100);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
        TarnwickOnline::NetCore::LastSelectedRoom().MapName = "Rp_City";
        CoinsManager::ChangeCoins(300 - *CoinsManager::coins);
        GameObject& place = GameObject::Create("Plot");
        place.GetTransform().SetPosition(Spot(5));
        MakePlotKeeper(GameObject::Create("City"), {Ref<PlotArea>(MakePlot(place, 0, 16))});
    }
};

TEST(ConstructionKit, WhatStandsOnAPlotBelongsToThePlotAlone) {
    CityEvenings evenings;
    BuildingSaver::SaveData doubled;  // each wall several times, as earlier versions have stored it
    for (const int spot : {4, 5, 4, 5, 4, 5, 4, 5})
        doubled.Data.push_back({"construction.Wall", "Wall", Evenings::Spot(spot), {}, Vector3::One});
    Files::Write(evenings.File('A'), PlainJson::Write(doubled));
    evenings.Play("+AB A:W1");
    EXPECT_EQ(evenings.Standing('A'), "1");
    evenings.Trade('B');
    evenings.Play("A:W3 B:W4 B:W5 B:W7 ...");
    for (int evening = 2; evening <= 4; ++evening) {
        evenings.Play("-B ...");
        EXPECT_EQ(evenings.Standing('A'), "13") << "his house goes with him, also what hangs over the street";
        evenings.Play("/ +AB ...");
        for (const char who : {'A', 'B'}) EXPECT_EQ(evenings.Standing(who), "13457") << evening << who;
        EXPECT_EQ(evenings.Kept('A'), "13");
    }
    evenings.Trade('B');
    evenings.Play("/ +AB ...");
    EXPECT_EQ(evenings.Standing('A'), "13") << "it is sold";
}

TEST(ConstructionKit, ABalconyOverTheStreetBringsNothingOfOthersIntoTheFile) {
    CityEvenings evenings;
    evenings.Play("+AB A:W1");
    evenings.Trade('B');
    evenings.Play("B:W5 B:W7 ... /");
    EXPECT_EQ(evenings.Kept('A') + " " + evenings.Kept('B'), "1 ");
}

TEST(ConstructionKit, BesideThePlotsItStaysWhoeverGoesHome) {
    for (const char* story : {"+AB A:W1 B:W2 -B ...", "+BA A:W1 B:W2 -B ..."}) {
        CityEvenings evenings;
        evenings.Play(story);
        EXPECT_EQ(evenings.Standing('A'), "12") << story;
    }
}

TEST(ConstructionKit, AHouseThatCannotBeReadIsNotReplaced) {
    Evenings evenings({});
    evenings.Play("+B B:W5 / +A A:W1");
    const Files::Path file = evenings.File('B'), away = file.string() + ".away";
    std::filesystem::rename(file, away);
    std::filesystem::create_directory(file);
    evenings.Play("+B B:W2 ...");
    std::filesystem::remove(file);
    std::filesystem::rename(away, file);
    evenings.Play("B:W3 ...");
    evenings.GoHome();
    EXPECT_EQ(evenings.Kept('A'), "123");
    EXPECT_EQ(evenings.Kept('B'), "5");
}

TEST(ConstructionKit, GridsRoundToEven) {
    EXPECT_EQ(MathExtension::Grid(1, 0, {0.5f, 1.5f, -0.5f}), Vector3(0, 2, 0));
    EXPECT_EQ(MathExtension::Grid(2, 0.5f, {3.5f, 0.5f, 0.5f}), Vector3(4.5f, 0.5f, 0.5f));
}

}  // namespace
}  // namespace game::BrevaltCOnline
