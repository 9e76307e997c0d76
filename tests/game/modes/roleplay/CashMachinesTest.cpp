#include <gtest/gtest.h>

#include "economy/CoinsManager.h"
#include "engine/physics/SphereCollider.h"
#include "engine/platform/Platform.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/ATM.h"
#include "modes/roleplay/ATM_UI.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "services/AdsManager.h"

namespace game {
namespace {

TEST(CashMachines, PayWhoStandsThereAndWatchesTheWholeAd) {
    using End = Ads::Behaviour::End;
    MatchRoom room(2, {.name = "room", .properties = {{"GameMode", "RolePlay"}}});
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        TarnwickOnline::bl_GameManager::Instance()->SpawnPlayer(TarnwickOnline::Team::None);
        GameObject& machine = GameObject::Create("Machine");
        machine.GetTransform().SetPosition({20, 0, 0});
        machine.AddComponent<ATM>().zone = machine.AddComponent<SphereCollider>([](SphereCollider& zone) {
            zone.SetTrigger(true);
            zone.SetRadius(2);
        });
        AdsManager::Initialize();
    }
    room.RunSeconds(4);
    const auto go = [&](int player, float x) {
        {
            auto as = room.As(player);
            NetPlayer::Instance()->MoveTo({x, 0.1f, 0});
        }
        room.RunSeconds(0.5);
    };
    const auto isOffered = [&](int player) {
        auto as = room.As(player);
        return FindComponent<ATM_UI>(true)->_atmOffer->IsShown();
    };
    const auto coins = [&] {
        auto as = room.As(0);
        return *CoinsManager::coins;
    };
    go(0, 20);
    EXPECT_TRUE(isOffered(0));
    EXPECT_FALSE(isOffered(1)) << "somebody else stands there";
    const int before = coins();
    for (const End end : {End::ClosedEarly, End::Rewarded}) {
        {
            auto as = room.As(0);
            Platform().ads.behaviour.end = end;
            ATM_UI::Instance()->_atmOffer->_confirmButton->OnClick();
        }
        room.RunSeconds(6);
        EXPECT_EQ(coins(), before + (end == End::Rewarded ? 25 : 0));
        EXPECT_EQ(isOffered(0), end != End::Rewarded);
    }
    go(0, 0);
    go(0, 20);
    EXPECT_TRUE(isOffered(0));
    {
        auto as = room.As(0);
        static_cast<TarnwickOnline::bl_PlayerHealthManager&>(*NetPlayer::Instance()->Health).KillInstant();
    }
    room.RunSeconds(1);
    EXPECT_FALSE(isOffered(0));
}

}  // namespace
}  // namespace game
