#include <gmock/gmock.h>

#include "actors/CombatActorHealth.h"
#include "economy/powers/SkinSuperPowerBase.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "game/actors/ActorRoom.h"
#include "game/player/Avatar.h"
#include "game/weapons/PlayerScene.h"
#include "online/lobby/GameMode.h"
#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "player/Character.h"
#include "player/ClampUnitHeightTrigger.h"
#include "player/HealthBar.h"
#include "player/MainUIManager.h"
#include "player/MoveJoystick.h"
#include "player/RespawnButton.h"
#include "player/UserInputManager.h"
#include "weapons/Crowbar.h"
#include "world/Fan.h"

namespace game {
namespace {

GameObject* MakeAvatar() {
    GameObject& body = GameObject::CreateTemplate("TestAvatar");
    body.AddComponent<CapsuleCollider>();
    BuildAvatar(body);
    return &body;
}
const ResourceMaker<GameObject> avatar("Network/TestAvatar", MakeAvatar);

GameObject& EnterRoom(Vector3 place) { return *Realtime().Instantiate("TestAvatar", place, {}); }

// Tries one life of the player and the next one. `wait` runs the world until everything asked for has happened.
void LiveTwice(const std::function<void()>& wait, const std::function<void()>& respawn) {
    const auto told = std::make_shared<std::vector<std::string>>();
    const auto tool = std::make_shared<HandTool>();
    LocalPlayer::OnSpawned->Add([=](LocalPlayer&) { told->push_back("spawned"); });
    LocalPlayer::OnDied->Add([=](LocalPlayer&) { told->push_back("died"); });
    LocalPlayer::OnToolChanged->Add([=](HandTool now) { *tool = now; });
    const auto player = []() -> LocalPlayer& { return *LocalPlayer::Instance(); };
    ASSERT_TRUE(LocalPlayer::Instance());

    player().MoveTo({3, 0.1f, 4});
    wait();
    const Transform& body = player().TargetTransform();
    EXPECT_LT(Vector3::Distance(body.Position().WithY(0), {3, 0, 4}), 0.1f);
    ASSERT_TRUE(player().Eyes());
    EXPECT_TRUE(player().Eyes()->transform.IsChildOf(body));
    EXPECT_EQ(PlayerBody::Above(*player().Eyes()), &player());

    EXPECT_EQ(player().InHand(), HandTool::GravityGun);
    EXPECT_TRUE(player().Take(HandTool::WaterGun));
    wait();
    EXPECT_EQ(player().InHand(), HandTool::WaterGun);
    EXPECT_EQ(*tool, HandTool::WaterGun);
    EXPECT_TRUE(player().GravityGun()) << "he still has it";

    const auto strike = [&](float amount) {
        Hit hit;
        hit.amount = amount;
        player().TakeHit(hit);
        wait();
    };
    strike(30);
    EXPECT_EQ(player().HitPoints(), 70);
    player().Heal(10);
    EXPECT_EQ(player().HitPoints(), 80);
    player().Heal(500);
    EXPECT_EQ(player().HitPoints(), player().MaxHitPoints());

    strike(500);
    EXPECT_FALSE(player().IsAlive());
    respawn();
    wait();
    ASSERT_TRUE(LocalPlayer::Instance());
    EXPECT_TRUE(player().IsAlive());
    EXPECT_EQ(player().HitPoints(), player().MaxHitPoints());
    EXPECT_THAT(*told, testing::ElementsAre("died", "spawned"));
}

TEST(LocalPlayer, LivesOffline) {
    PlayerScene scene;
    LiveTwice([&] { scene.RunRealSeconds(1.5); }, [] { FindComponent<RespawnButton>(true)->Click(); });
}

TEST(LocalPlayer, CarriesEveryToolOffline) {
    PlayerScene scene;
    for (const HandTool tool : EnumValues<HandTool>()) {
        if (tool == HandTool::PushGun || tool == HandTool::OrbitalStrike) continue;  // these exist only in rooms
        EXPECT_TRUE(scene.player.Take(tool)) << engine::NameOf(tool);
        scene.RunRealSeconds(1);
        EXPECT_EQ(scene.player.InHand(), tool) << engine::NameOf(tool);
    }
}

TEST(LocalPlayer, LivesInARoomAmongOthers) {
    ActorRoom room(2);
    const auto enter = [&](int player) {
        auto as = room.As(player);
        const int view = ViewOf(EnterRoom({float(player), 0, 0}))->Id();
        room.Settle();
        return view;
    };
    const int guest = enter(1);
    int own = enter(0);
    {
        auto as = room.As(0);
        LiveTwice([&] { room.Settle(); },
                  [&] {
                      Realtime().DestroyForAll(NetPlayer::Instance()->gameObject);
                      own = ViewOf(EnterRoom({}))->Id();
                  });
        EXPECT_EQ(LocalPlayer::Instance()->ViewId(), own);
    }
    // To the other player's device he is a player, but not the local one.
    auto as = room.As(1);
    EXPECT_EQ(LocalPlayer::Instance()->ViewId(), guest);
    ASSERT_TRUE(Realtime().FindView(own));
    PlayerBody* other = PlayerBody::Above(*Realtime().FindView(own)->GetComponent<Collider>());
    ASSERT_TRUE(other);
    EXPECT_NE(other, LocalPlayer::Instance());
    EXPECT_TRUE(other->IsAlive());
    EXPECT_FALSE(static_cast<NetPlayer*>(other)->Take(HandTool::ToolGun)) << "his hands are his own";
}

TEST(LocalPlayer, StrikesWithTheCrowbarWhereHeStandsInTheRoom) {
    ActorRoom room(1);
    const int near = room.Spawn(0, GameObjectType::CameraMan, {10, 0, 1.5f});
    const int far = room.Spawn(0, GameObjectType::CameraMan, {0, 0, 1.5f});
    const auto lost = [&](int view) {
        return room.Actor(0, view)->health->maxHP - room.Actor(0, view)->health->currentHp;
    };
    auto as = room.As(0);
    GameObject& player = EnterRoom({10, 0, 0});
    auto& crowbar = GameObject::Create("Crowbar", &player.GetTransform()).AddComponent<CrowbarAnimationAndHit>();
    crowbar.CastHit();
    room.Settle();
    EXPECT_EQ(lost(near), crowbar.damage);
    EXPECT_EQ(lost(far), 0);
}

// Touches a control on the play screen of a room.
void Press(TestRoom& room, const char* control) {
    const auto place = FindTapPoint(control);
    ASSERT_TRUE(place) << control << " cannot be touched";
    Input().TouchDown(1, *place);
    room.RunSeconds(0.05);
}

void Lift(TestRoom& room) {
    Input().TouchUp(1);
    room.RunSeconds(0.05);
}

TEST(PlayScreenOfRooms, ItsControlsReachTheAvatar) {
    TestRoom room(1);
    auto as = room.As(0);
    Platform().device.kind = DeviceKind::Phone;
    PlayOnline();
    GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    room.Join();
    Legs& legs = *EnterRoom({}).GetComponent<Legs>();
    room.RunSeconds(1);
    const LocalPlayer& player = *LocalPlayer::Instance();
    const auto tap = [&](const char* control) {
        Press(room, control);
        Lift(room);
    };

    EXPECT_EQ(FindComponent<HealthBar>()->number->GetText(), "100");
    tap("JumpButton");
    EXPECT_EQ(legs.jumps, 1);
    Press(room, "ShootButton");
    EXPECT_TRUE(UserInputManager::Instance()->ShootButtonPressed()) << "his gun asks for it";
    Lift(room);
    EXPECT_FALSE(UserInputManager::Instance()->ShootButtonPressed());
    Press(room, "MoveJoystick");
    Input().TouchMove(1, *FindTapPoint("MoveJoystick") + Vector2(0, 200));
    room.RunSeconds(0.05);
    EXPECT_NEAR(FindComponent<MoveJoystick>()->Vertical(), 1, 0.01f) << "his controller reads it";
    Lift(room);

    EXPECT_FALSE(FindTapPoint("ReloadButton")) << "his gun does it by itself";

    constexpr std::pair<const char*, HandTool> buttons[] = {{"WeaponButton3", HandTool::ToolGun},
                                                            {"WeaponButton1", HandTool::Firearm},
                                                            {"WeaponButton1", HandTool::Melee},  // a quick second tap
                                                            {"WeaponButton2", HandTool::GravityGun}};
    for (const auto& [button, tool] : buttons) {
        tap(button);
        EXPECT_EQ(player.InHand(), tool) << button;
    }

    const auto asked = std::make_shared<int>();
    LocalPlayer::OnRespawnAsked->Add([=] { ++*asked; });
    MainUIManager::Instance()->SetActiveDeathScreen(true);
    room.RunSeconds(1.1);
    EXPECT_TRUE(FindTapPoint("RespawnWithBazookaButton"));
    tap("RespawnButton");
    EXPECT_EQ(*asked, 1);
    EXPECT_TRUE(FindTapPoint("JumpButton"));

    TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::BuildBattle;
    MainUIManager::Instance()->SetActiveDeathScreen(true);
    room.RunSeconds(1.1);
    EXPECT_TRUE(FindTapPoint("RespawnButton"));
    EXPECT_FALSE(FindTapPoint("RespawnWithBazookaButton")) << "nobody has a weapon there";
}

TEST(LocalPlayer, IsFoundByPlacesInARoomAndOthersAreNot) {
    ActorRoom room(2);
    int views[2];
    for (int player : {0, 1}) {
        auto as = room.As(player);
        views[player] = ViewOf(EnterRoom({float(player) * 5, 0, 0}))->Id();
    }
    room.Settle();
    auto as = room.As(0);
    auto& low = GameObject::Create("Low").AddComponent<ClampUnitHeightTrigger>();
    low.maxHeight = 2;
    auto& wind = GameObject::Create("Wind").AddComponent<Fan>();
    LocalPlayer& own = *LocalPlayer::Instance();
    const Legs& legs = *own.TargetTransform().GetComponent<Legs>();
    for (int player : {1, 0}) {
        Collider& body = *Realtime().FindView(views[player])->GetComponent<Collider>();
        low.OnTriggerStay(body);
        wind.OnTriggerStay(body);
        EXPECT_EQ(own.maxUnitHeight == 2, player == 0);
        EXPECT_EQ(legs.thrown.y > 0, player == 0);
    }
}

GameObject* MakeSkinned() {
    GameObject& body = GameObject::CreateTemplate("SkinnedAvatar");
    body.AddComponent<NetworkView>();
    auto& effects = body.AddComponent<OnlineSkinsSuperPowersManager>();
    for (Ref<GameObject>* effect : {&effects.speedLines, &effects.roviroFx}) {
        *effect = GameObject::Create("Effect", &body.GetTransform());
        (*effect)->SetActive(false);
    }
    return &body;
}
const ResourceMaker<GameObject> skinned("Network/SkinnedAvatar", MakeSkinned);

class NotingPower : public SkinSuperPowerBase {
    void Begin() override {}
    void End() override {}
};

TEST(SkinPowers, ShowTheirEffectsToTheRoom) {
    ActorRoom room(2);
    NotingPower* powers[2];
    for (int player : {0, 1}) {
        auto as = room.As(player);
        powers[player] = &GameObject::Create("Power").AddComponent<NotingPower>();
        powers[player]->gameObject.SetActive(false);
    }
    int view = 0;
    {
        auto as = room.As(0);
        view = ViewOf(*Realtime().Instantiate("SkinnedAvatar", {}, {}))->Id();
        room.Settle();
        ASSERT_TRUE(powers[0]->localSkinsSuperPowersManager);
        for (const char* effect : {"ActivateSpeedLines", "ActivateRoviroFx"})
            ViewOf(powers[0]->localSkinsSuperPowersManager->gameObject)->Call(effect, Target::All.Buffered(), true);
        room.Settle();
    }
    EXPECT_FALSE(powers[1]->localSkinsSuperPowersManager) << "it is the avatar of another player";
    for (int player : {0, 1}) {
        auto as = room.As(player);
        const auto& effects = *Realtime().FindView(view)->GetComponent<OnlineSkinsSuperPowersManager>();
        EXPECT_TRUE(effects.speedLines->ActiveSelf()) << player;
        EXPECT_EQ(effects.roviroFx->ActiveSelf(), player == 1) << "not before his own eyes";
    }
}

}  // namespace
}  // namespace game
