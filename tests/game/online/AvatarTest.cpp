#include <gtest/gtest.h>

#include "core/GunId.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/CanvasSystem.h"
#include "game/online/MatchRoom.h"
#include "game/world/EachMap.h"
#include "modes/MapRules.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/GameMode.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerRagdollBase.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RoomCamera.h"
#include "player/BinocularsUI.h"
#include "player/ChangeWeaponPanel.h"
#include "player/MoveJoystick.h"
#include "player/RespawnButton.h"
#include "player/RolesConfig.h"
#include "player/ViewController.h"

namespace game::TarnwickOnline {
namespace {

TEST(Avatar, IsSeenWalkingJumpingAndChangingGuns) {
    MatchRoom room(2);
    const Vector3 start = room.Own(0).transform.Position();
    {
        auto as = room.As(0);
        Input().Press(Key::W);
        room.RunSeconds(1);
        Input().Release(Key::W);
        room.RunSeconds(0.5);
        EXPECT_GT(room.Own(0).transform.Position().z, start.z + 4);
        room.Own(0).ChangeWeapon(0);
        room.Own(0).ChangeWeapon(1);
    }
    room.Settle();
    NetPlayer& copy = room.Seen(0, 1);
    EXPECT_LT((copy.transform.Position() - room.Own(0).transform.Position()).Length(), 0.1f);
    const bl_NetworkGun* gun = copy.GetComponent<bl_PlayerNetwork>()->CurrenGun();
    ASSERT_TRUE(gun) << "the last of two that he took in one frame";
    EXPECT_EQ(gun->GetWeaponID(), 1);
    {
        auto as = room.As(0);
        Input().Press(Key::Space);
        room.RunSeconds(0.6);
        Input().Release(Key::Space);
    }
    EXPECT_GT(copy.transform.Position().y, 0.5f);
}

TEST(RoomCamera, StaysBelowRoofsOfPlayersWhileItShowsADeadOne) {
    TestWorld world;
    GameObject& eyes = GameObject::Create("RoomCamera");
    eyes.AddComponent<Camera>();
    auto& camera = eyes.AddComponent<bl_RoomCamera>();
    GameObject& roof = GameObject::Create("Roof");
    roof.SetLayer(Layer::GravyGunObject);
    roof.SetTag("Buildings");
    roof.GetTransform().SetPosition({0, 3, 0});
    roof.AddComponent<BoxCollider>().SetSize({20, 0.2f, 20});
    camera.LookDownAt({});
    EXPECT_LT(camera.transform.Position().y, 2.9f);
}

TEST(Avatar, HasOneBodyAtATimeAndIsGoneWithHisPlayer) {
    MatchRoom room(3);
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        EXPECT_FALSE(bl_RoomCamera::Instance()->gameObject.ActiveSelf());
        EXPECT_EQ(FindComponents<NetPlayer>(true).size(), 3u);
        EXPECT_EQ(bl_GameManager::Instance()->OthersActorsInScene.size(), 2u);
    }
    {
        auto as = room.As(1);
        LocalPlayer::OnRespawnAsked->Raise();
    }
    room.Settle();
    {
        auto as = room.As(1);  // the arrows that show the way begin at his new body
        EXPECT_EQ(ViewController::Instance()->currentTarget.Get(), &room.Own(1).transform);
        EXPECT_EQ(ViewController::Instance()->currentCamera.Get(), room.Own(1).Eyes());
    }
    {
        auto as = room.As(0);
        EXPECT_EQ(FindComponents<NetPlayer>(true).size(), 3u);
        EXPECT_EQ(bl_GameManager::Instance()->OthersActorsInScene.size(), 2u);
        Realtime().LeaveRoom();  // player 0 is the host
    }
    room.Settle();
    for (int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_FALSE(NetPlayer::Of(1));
        EXPECT_EQ(FindComponents<NetPlayer>(true).size(), 2u);
        EXPECT_EQ(bl_GameManager::Instance()->OthersActorsInScene.size(), 1u);
    }
}

TEST(Avatar, LooksThroughBinocularsWithEachOfHisBodies) {
    MatchRoom room(2);
    const auto held = [&](bool on) {
        auto as = room.As(1);
        if (on)
            Input().TouchDown(1, FindTapPoint("BinocularsButton").value());
        else
            Input().TouchUp(1);
        room.RunSeconds(1);
        return bl_PlayerReferences::LocalPlayer();
    };
    {
        auto as = room.As(1);
        GameObject& wall = GameObject::Create("Wall");
        wall.GetTransform().SetPosition({0, 5, 25.5f});
        wall.AddComponent<BoxCollider>().SetSize({40, 20, 1});
    }
    for (const char* body : {"first", "second"}) {
        SCOPED_TRACE(body);
        const float usual = held(false)->playerCamera->fieldOfView;
        const bl_PlayerReferences& parts = *held(true);
        EXPECT_LT(parts.playerCamera->fieldOfView, usual / 3);
        EXPECT_FALSE(parts.weaponCamera->gameObject.ActiveSelf()) << "his gun is in the way";
        auto as = room.As(1);
        EXPECT_EQ(BinocularsUI::Instance()->distanceText->GetText(), "25m");
        held(false);
        EXPECT_EQ(parts.playerCamera->fieldOfView, usual);
        EXPECT_TRUE(parts.weaponCamera->gameObject.ActiveSelf());
        LocalPlayer::OnRespawnAsked->Raise();
        room.RunSeconds(1);
    }
}

TEST(Avatar, HasHisStickAgainWhenAStunEndsBehindTheBinoculars) {
    MatchRoom room(1);
    auto as = room.As(0);
    room.Own(0).Stun(2, 0);
    Input().TouchDown(1, FindTapPoint("BinocularsButton").value());
    room.RunSeconds(3);
    EXPECT_FALSE(FindComponent<MoveJoystick>());
    Input().TouchUp(1);
    room.RunSeconds(0.1);
    const auto* stick = FindComponent<MoveJoystick>();
    EXPECT_TRUE(stick && stick->Enabled()) << "he can't walk any more";
}

// The player's corpse neither flies on with the jetpack nor holds the gun, which lies beside it.
TEST(Avatar, BeginsEachLifeWithTheUsualGun) {
    MatchRoom room(2);
    room.RunSeconds(3);
    const auto mainGun = [&] {
        auto as = room.As(1);
        ChangeWeaponPanel::Instance()->MainGunButtn_OnClick();
        room.RunSeconds(0.5);
        return room.Own(1).Weapons->GetCurrentGunID();
    };
    const int usual = mainGun();
    for (const bool withLauncher : {false, true}) {
        SCOPED_TRACE(withLauncher);
        {
            auto as = room.As(1);
            room.Own(1).PickUpLoot(LootType::Sniper_0);
            Input().Press(Key::Space);  // up with the jetpack
            room.RunSeconds(1);
            ASSERT_TRUE(bl_GameManager::Instance()->Suicide(false));
            Input().Release(Key::Space);
        }
        room.RunSeconds(0.5);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            for (const auto* figure : FindComponents<bl_PlayerRagdollBase>()) {
                if (figure->transform.Parent()) continue;
                EXPECT_TRUE(figure->GetComponentsInChildren<bl_NetworkGun>().empty()) << player;
                for (const auto* flame : figure->GetComponentsInChildren<ParticleSystem>())
                    EXPECT_FALSE(flame->IsPlaying()) << player;
            }
        }
        {
            auto as = room.As(1);
            const auto buttons = FindComponents<RespawnButton>(true);
            (*std::ranges::find(buttons, withLauncher, &RespawnButton::withBazooka))->Click();
        }
        room.RunSeconds(4);
        if (withLauncher)
            EXPECT_EQ(room.Own(1).Weapons->CurrentGun->WeaponType, GunType::Launcher);
        else
            EXPECT_EQ(mainGun(), usual);
    }
}

TEST(Avatar, BeginsWithTheCrowbarWhereThereIsNoGravityGun) {
    MatchRoom room(1);
    EXPECT_EQ(room.Own(0).Weapons->GetCurrentGunID(), GunId::GravityGun);
    const int other = room.ComeLate([] {
        auto& maps = *Resources().Load<std::map<std::string, MapRules>>("maps/rules");
        maps["MainGameplay_Online"].gravityGun = false;  // the scene that lies over every map of a room
    });
    EXPECT_EQ(room.Own(other).Weapons->GetCurrentGunID(), GunId::Crowbar);
    for (int player : {0, other}) {
        auto as = room.As(player);
        const GameObject& button = ChangeWeaponPanel::Instance()->gravyGunButton->gameObject;
        EXPECT_EQ(button.ActiveSelf(), player == 0) << "brings him one";
    }
    {
        auto as = room.As(other);
        room.Own(other).PickUpLoot(LootType::Pistol_0);
        room.RunSeconds(0.5);
        ASSERT_EQ(room.Own(other).Weapons->CurrentGun->WeaponType, GunType::Pistol);
        room.Own(other).PickUpLoot(LootType::None);
    }
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Own(other).Weapons->GetCurrentGunID(), GunId::Crowbar);
}

// In the role-play city, the second player says that he is a policeman, and the third one does not.
TEST(Avatar, IsJailedByThePoliceAloneAndNotForLong) {
    MatchRoom room(3);
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
        RolesConfig::Role police, killer;
        police.type = RolesConfig::Policeman;
        killer.type = RolesConfig::Killer;
        RolesConfig::Instance().roles = {police, killer};
    }
    const auto call = [&](int player, int victim, const char* method, const auto&... args) {
        auto as = room.As(player);
        ViewOf(room.Seen(victim, player).gameObject)->Call(method, Target::All, args...);
        room.Settle();
    };
    const Vector3 cell(20, 0, 20);
    call(1, 1, "SetRole", int(RolesConfig::Policeman), false);
    call(2, 2, "SetRole", int(RolesConfig::Killer), false);
    // This is ignored, as only a player himself can say what his role is.
    call(1, 2, "SetRole", int(RolesConfig::Policeman), false);
    call(1, 0, "PutInTheJail", cell, 30);
    EXPECT_FALSE(room.Own(0).IsInPrison) << "he has done nothing";
    {
        auto as = room.As(0);
        PoliceManager::Instance()->SetCurrentWantedRating(3);
    }
    call(2, 0, "PutInTheJail", cell, 30);
    EXPECT_FALSE(room.Own(0).IsInPrison);
    const auto canTouch = [&](const char* control) {
        auto as = room.As(0);
        return FindTapPoint(control).has_value();
    };
    {
        auto as = room.As(0);
        Input().TouchDown(1, *FindTapPoint("BinocularsButton"));
    }
    room.RunSeconds(0.1);
    EXPECT_FALSE(canTouch("WeaponButton1"));
    call(1, 0, "PutInTheJail", cell, 100000);
    {
        auto as = room.As(0);
        Input().TouchUp(1);
    }
    for (int by : {0, 1, 2}) EXPECT_TRUE(room.Seen(0, by).IsInPrison);
    EXPECT_LT(Vector3::Distance(room.Own(0).transform.Position(), cell), 1);
    EXPECT_FALSE(canTouch("WeaponButton1"));
    room.RunSeconds(32);
    for (int by : {0, 1, 2}) EXPECT_FALSE(room.Seen(0, by).IsInPrison);
    EXPECT_TRUE(canTouch("WeaponButton1")) << "he had binoculars before his eyes when he was caught";
}

TEST(Avatar, GoesHomeWhenHeDiesOfHisOwnAccordTooOften) {
    MatchRoom room(2);
    const int most = bl_GameData::Instance().maxSuicideAttempts;
    for (int time = 0; time <= most; ++time) {
        room.RunSeconds(4);
        auto as = room.As(1);
        ASSERT_TRUE(Realtime().InRoom());
        EXPECT_TRUE(bl_GameManager::Instance()->Suicide(true));
        room.Settle();
        EXPECT_FALSE(room.Client(0).CurrentRoom()->Find(2) && NetPlayer::Instance());
        if (time < most) LocalPlayer::OnRespawnAsked->Raise();
    }
    room.RunSeconds(1);
    EXPECT_FALSE(room.Client(1).InRoom());
}

class RoomMap : public testing::TestWithParam<std::string> {};

// Players begin neither inside a thing, nor on a roof, nor beside the map.
TEST_P(RoomMap, HasFreeGroundForThoseWhoCome) {
    TestWorld world;
    SetUpCollisionLayers();
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    GetScenes().LoadNow(GetParam());
    world.RunSeconds(0.5);
    const auto room = Map::Instance();
    ASSERT_TRUE(room && room->Spawner);
    const Vector3 middle = room->Spawner->bounds.center;
    float farthest = 0;
    for (int i = 0; i < 20; ++i) {
        const Vector3 place = room->Spawner->GetPoint();
        const RaycastHit ground = Physics().Raycast({place + Vector3::Up, Vector3::Down}, 2);
        EXPECT_TRUE(ground) << "nothing to stand on";
        EXPECT_LT(std::abs(place.y - middle.y), 3);
        EXPECT_TRUE(Physics().OverlapSphere(place + Vector3::Up, 0.4f, QueryLayers, Triggers::Ignore).empty());
        farthest = std::max(farthest, (place - middle).WithY(0).Length());
    }
    EXPECT_GT(farthest, 2) << "all in one place";
}

std::vector<std::string> ScenesForRooms() {
    std::vector<std::string> scenes;
    for (const MapInfoPreset& map : Configuration::Data().Maps) scenes.push_back(map.Id);
    return scenes;
}
INSTANTIATE_TEST_SUITE_P(Maps, RoomMap, testing::ValuesIn(ScenesForRooms()), NameOfMap);

}  // namespace
}  // namespace game::TarnwickOnline
