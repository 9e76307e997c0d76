#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "core/CustomGameplayTools.h"
#include "engine/nav/NavMesh.h"
#include "game/actors/ActorWorld.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "support/TestRoom.h"

namespace game {
namespace {

// Players of one room on level ground.
class ActorRoom : public TestRoom {
public:
    explicit ActorRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join();
    }
    void Furnish(int player) {
        auto as = As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        GameObject& ground = GameObject::Create("Ground");
        ground.GetTransform().SetPosition({0, -0.5f, 0});
        ground.AddComponent<BoxCollider>().SetSize({60, 1, 60});
        Navigation().BuildNow();
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GameObject::Create("ActorsController").AddComponent<ActorsController>().enemiesTypes = EnemiesTypes::Standard();
    }
    // The view id of its shell.
    int Spawn(int player, GameObjectType type, Vector3 position) {
        auto as = As(player);
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, position, {}, false, false, "");
        const int view = ViewOf(shell->gameObject)->Id();
        RunSeconds(1.5);
        return view;
    }
    CombatActorBase* Actor(int player, int view) {
        auto as = As(player);
        NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<CombatActorBase>() : nullptr;
    }
};

TEST(ActorsInARoom, AgreeOnDamageAndDeath) {
    ActorRoom room(2);
    const int view = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, view) && room.Actor(1, view));
    const float full = room.Actor(0, view)->health->maxHP;
    const auto hit = [&](int player, float damage) {
        auto as = room.As(player);
        room.Actor(player, view)->health->TakeDamage(damage, false);
    };
    const auto left = [&](int player) { return room.Actor(player, view)->health->currentHp; };

    // Every device sees the same bullet hit. The host alone counts it.
    hit(1, 10);
    room.Settle();
    EXPECT_EQ(left(1), full);
    hit(0, 10);
    room.Settle();
    EXPECT_EQ(left(0), full - 10);
    EXPECT_EQ(left(1), full - 10);

    hit(0, full);
    room.Settle();
    for (int player : {0, 1}) {
        EXPECT_TRUE(room.Actor(player, view)->dead) << player;
        EXPECT_TRUE(room.Actor(player, view)->Ragdoll()->IsRagdolled()) << player;
    }

    // Who comes later finds it dead.
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(2);
    ASSERT_TRUE(room.Actor(late, view));
    EXPECT_TRUE(room.Actor(late, view)->dead);
}

TEST(ActorsInARoom, ListenOnlyToThoseWhoMaySpeak) {
    ActorRoom room(3);
    const int view = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, view));
    const float full = room.Actor(0, view)->health->maxHP;
    // Player 2 neither owns the actor nor is he the host.
    const auto forge = [&](const char* method, const ValueList& args) {
        auto as = room.As(2);
        CustomGameplayTools::InvokeActionForAllGameTypes(method, room.Actor(2, view), args, Target::Others);
    };
    forge("SyncDamage", {-500.0f});
    forge("SetMaxHp", {1.0f});
    forge("DestroyMeDelay", {0.1f});
    forge("ForceAwakeFromDeath", {Vector3(0, 500, 0), Quaternion()});
    forge("StartDisolve", {});
    room.RunSeconds(3);
    for (int player : {0, 1}) {
        CombatActorBase* actor = room.Actor(player, view);
        ASSERT_TRUE(actor) << player;
        EXPECT_EQ(actor->health->maxHP, full) << player;
        EXPECT_EQ(actor->health->currentHp, full) << player;
        EXPECT_LT(actor->transform.Position().y, 1) << player;
    }
    forge("SyncDamage", {30.0f});
    room.Settle();
    EXPECT_EQ(room.Actor(1, view)->health->currentHp, full - 30) << "players' powers hurt actors directly";
}

}  // namespace
}  // namespace game
