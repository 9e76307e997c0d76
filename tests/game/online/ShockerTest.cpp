#include "online/play/Shocker.h"

#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "game/actors/ActorRoom.h"
#include "game/player/Avatar.h"

namespace game {
namespace {

const ResourceMaker<GameObject> avatar("Network/ShockedAvatar", [] {
    GameObject& body = GameObject::CreateTemplate("Avatar");
    BuildAvatar(body);
    body.AddComponent<CapsuleCollider>().SetHeight(1.8f);
    body.SetLayerInTree(Layer::Local);
    return &body;
});

TEST(Shocker, StunsWhomItHitsForAQuarterOfAMinuteAndThenSparesHim) {
    ActorRoom room(2);
    int views[2];
    for (int player = 0; player < 2; ++player) {
        auto as = room.As(player);
        const float z = player == 0 ? 0 : 6;
        views[player] = ViewOf(*Realtime().Instantiate("ShockedAvatar", {0, 1, z}, {}))->Id();
        // An invisible trigger, which must not stop the shot.
        auto& zone = GameObject::Create("Zone").AddComponent<SphereCollider>();
        zone.SetTrigger(true);
        zone.transform.SetPosition({0, 1.5f, 3});
    }
    room.RunSeconds(0.5);
    const auto isStunned = [&] {
        auto as = room.As(1);
        return TarnwickOnline::bl_PlayerReferences::LocalPlayer()->firstPersonController->BlockMovement;
    };
    {
        auto as = room.As(0);
        GameObject::Create("Gun").AddComponent<Shocker>().OnFireDown();
        EXPECT_FALSE(TarnwickOnline::bl_PlayerReferences::LocalPlayer()->firstPersonController->BlockMovement);
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(isStunned());
    room.RunSeconds(15);
    EXPECT_FALSE(isStunned());

    // Another device may send wrong values, and as often as it likes.
    int walks = 0;  // seconds
    for (int second = 0; second < 60; ++second) {
        if (second % 10 == 0) {
            auto as = room.As(0);
            NetworkView& victim = *Realtime().FindView(views[1]);
            for (const float seconds : {1e9f, -5.0f}) victim.Call("Stun", Target({victim.Owner()}), seconds, views[0]);
        }
        room.RunSeconds(1);
        walks += !isStunned();
    }
    EXPECT_GE(walks, 30);
    EXPECT_LT(walks, 60) << "another one counts again";
}

}  // namespace
}  // namespace game
