#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "game/online/MatchRoom.h"
#include "online/lobby/GameMode.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerRagdollBase.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {
namespace {

// Records the damage of each fall.
class FallRecorder : public bl_PlayerHealthManagerBase {
public:
    std::vector<int> falls;
    void DoDamage(const DamageData&, GameObject*) override {}
    void DoFallDamage(int damage) override { falls.push_back(damage); }
    void DoCustomDamage(int, DamageCause) override {}
    void SetHealth(int, bool) override {}
    int GetHealth() const override { return 100; }
    int GetMaxHealth() const override { return 100; }
    bool IsDeath() const override { return false; }
};

struct AvatarMotion : testing::Test {
    MatchRoom room{2};
    NetPlayer& own = room.Own(0);
    bl_FirstPersonController& legs = *own.Controller;
    FallRecorder* health = nullptr;

    AvatarMotion() {
        auto as = room.As(0);
        health = &GameObject::Create("Health").AddComponent<FallRecorder>();
        own.GetComponent<bl_PlayerReferences>()->playerHealthManager = *health;
    }
    float Height() const { return own.transform.Position().y; }
    // Drops the player from `height` metres above the ground. Returns the damage of the fall, or -1 for none.
    int FallFrom(float height) {
        health->falls.clear();
        {
            auto as = room.As(0);
            legs.MoveToInstantly(own.transform.Position().WithY(height));
        }
        room.RunSeconds(3);
        return health->falls.empty() ? -1 : health->falls.back();
    }
};

TEST_F(AvatarMotion, HurtsWhoFallsFarAndNeverAtHisFirstLanding) {
    EXPECT_EQ(FallFrom(9), -1) << "he may have been put into the air";
    EXPECT_NEAR(FallFrom(9), 60, 2);
    EXPECT_EQ(FallFrom(2.5f), -1);
    // Flying up onto a roof is no fall, and neither is being moved away in mid-air.
    {
        auto as = room.As(0);
        health->falls.clear();
        GameObject& roof = GameObject::Create("Roof");
        roof.AddComponent<BoxCollider>().SetSize({10, 1, 10});
        roof.GetTransform().SetPosition({0, 7.5f, 0});
        legs.MoveToInstantly({0, 8.2f, 0});
    }
    room.RunSeconds(1);
    EXPECT_NEAR(Height(), 8, 0.1f);
    {
        auto as = room.As(0);
        legs.MoveToInstantly({20, 20, 0});
        room.RunSeconds(0.6);
        legs.MoveToInstantly({20, 0.2f, 0});
    }
    room.RunSeconds(1);
    EXPECT_TRUE(health->falls.empty());
}

TEST_F(AvatarMotion, WhoBrakesWithTheJetpackLandsSoftly) {
    FallFrom(2);
    for (const float brakesAt : {1.0f, 8.0f}) {
        health->falls.clear();
        {
            auto as = room.As(0);
            legs.MoveToInstantly({0, 12, 0});
        }
        ASSERT_TRUE(room.RunUntil([&] { return Height() < brakesAt; }));
        for (int frame = 0; frame < 10; ++frame) {
            {
                auto as = room.As(0);
                own.OnTryJeckPack(5);
            }
            room.Step();
        }
        room.RunSeconds(2);
        EXPECT_EQ(health->falls.empty(), brakesAt == 1) << brakesAt;
    }
}

TEST_F(AvatarMotion, TwoInOneSpotStepApart) {
    for (int player : {0, 1}) {
        auto as = room.As(player);
        room.Own(player).Controller->MoveToInstantly({5, 0.1f, 5});
    }
    float highest = 0;
    for (int frame = 0; frame < 180; ++frame) {
        room.Step();
        for (int player : {0, 1}) highest = std::max(highest, room.Own(player).transform.Position().y);
    }
    EXPECT_LT(highest, 0.3f);
    const Vector3 apart = room.Own(0).transform.Position() - room.Own(1).transform.Position();
    EXPECT_GT(apart.Length(), 0.5f);
    EXPECT_LT((room.Own(0).transform.Position() - Vector3(5, 0, 5)).Length(), 3);
}

TEST_F(AvatarMotion, JumpsAgainInMidAirButNotWhenBossesAreFought) {
    const auto highest = [&] {
        float top = 0;
        for (int frame = 0; frame < 90; ++frame) {
            if (frame == 25) {
                auto as = room.As(0);
                legs.DoJump();
            }
            room.Step();
            top = std::max(top, Height());
        }
        room.RunSeconds(1);
        return top;
    };
    {
        auto as = room.As(0);
        legs.DoJump();
    }
    EXPECT_GT(highest(), 2.2f);
    {
        auto as = room.As(0);
        NetCore::LastSelectedRoom().Mode = GameMode::KillOrDie;
        legs.DoJump();
    }
    const float once = highest();
    EXPECT_GT(once, 1.2f);
    EXPECT_LT(once, 2.2f);
}

TEST_F(AvatarMotion, TheViewRisesEvenlyOnStairs) {
    const Transform* eyes = nullptr;
    {
        auto as = room.As(0);
        eyes = &own.Eyes()->transform;
        for (int step = 1; step <= 15; ++step) {
            GameObject& box = GameObject::Create("Step");
            box.GetTransform().SetPosition({0, 0.09f * float(step), 10 + 0.3f * float(step)});
            box.AddComponent<BoxCollider>().SetSize({4, 0.18f * float(step), 10});
        }
        Input().Press(Key::W);
    }
    float height = eyes->Position().y, speed = 0, roughest = 0;
    for (int frame = 0; frame < 80; ++frame) {
        room.Step();
        const float now = (eyes->Position().y - height) * 60;
        height = eyes->Position().y;
        roughest = std::max(roughest, std::abs(now - speed));
        speed = now;
    }
    EXPECT_GT(Height(), 1.5f);
    EXPECT_LT(roughest, 2.5f) << "metres a second, from one picture to the next";
}

TEST_F(AvatarMotion, StopsWhoIsStunnedButLetsHimFall) {
    {
        auto as = room.As(0);
        Input().Press(Key::W);
        legs.DoJump();
        room.RunSeconds(0.3);
        own.SwitchMovement(false);
    }
    EXPECT_GT(Height(), 1);
    room.RunSeconds(1.5);
    EXPECT_NEAR(Height(), 0, 0.1f);
    const Vector3 place = own.transform.Position();
    {
        auto as = room.As(0);
        legs.DoJump();
        room.RunSeconds(0.5);
    }
    EXPECT_LT((own.transform.Position() - place).Length(), 0.05f);
}

TEST_F(AvatarMotion, TurnsWithWhatTurnsHim) {
    auto as = room.As(0);
    own.LookAlong(Quaternion::Euler(-40, 90, 0));
    room.RunSeconds(0.2);
    EXPECT_NEAR(own.transform.Rotation().EulerAngles().y, 90, 0.1f);
    EXPECT_NEAR(legs.mouseLook.VerticalAngle(), -40, 0.1f);
    own.transform.SetRotation(Quaternion::Euler(0, 120, 0));  // as a train turns its passengers
    room.RunSeconds(0.2);
    EXPECT_NEAR(own.transform.Rotation().EulerAngles().y, 120, 0.1f);
}

// The line loses every tenth packet, and the others take 150 ms.
TEST_F(AvatarMotion, LooksSmoothOverABadLine) {
    room.SetLine(1, 0.15, 0.02, 0.1);
    Transform& copy = room.Seen(0, 1).transform;
    int jerks = 0;
    constexpr int rounds = 3, frames = 300;
    for (int round = 0; round < rounds; ++round) {
        {
            auto as = room.As(0);
            legs.MoveToInstantly({0, 0.1f, -28});
            Input().Press(Key::W);
        }
        room.RunSeconds(1);
        const float usual = legs.Velocity.z / 60;
        for (int frame = 0; frame < frames; ++frame) {
            const float before = copy.Position().z;
            room.Step();
            const float way = copy.Position().z - before;
            EXPECT_GT(way, -0.01f) << "back";
            EXPECT_LT(way, 3 * usual) << "a jump";
            jerks += std::abs(way - usual) > 0.6f * usual;
        }
    }
    EXPECT_LT(jerks, rounds * frames / 50);
}

TEST_F(AvatarMotion, ShowsTheOthersWhereHeLooksAndHowHeFalls) {
    NetPlayer& copy = room.Seen(0, 1);
    const auto& parts = *copy.GetComponent<bl_PlayerReferences>();
    Animator& body = *parts.playerAnimations->Animator;
    const auto turn = [&](float pitch) {
        {
            auto as = room.As(0);
            own.LookAlong(Quaternion::Euler(pitch, 0, 0));
        }
        room.RunSeconds(1);
    };
    for (const float pitch : {-50.0f, 40.0f}) {
        turn(pitch);
        const bl_NetworkGun* gun = parts.playerNetwork->CurrenGun();
        ASSERT_TRUE(gun);
        const float up = body.GetBone(HumanBone::Head)->Forward().y, aim = gun->transform.Forward().y;
        EXPECT_GT(up * -pitch, 10) << "his head follows";
        EXPECT_GT(aim * -pitch, 10) << "and his gun";
    }
    Transform& figure = body.transform;
    {
        auto as = room.As(1);
        parts.playerRagdoll->Ragdolled({});
    }
    room.RunSeconds(2);
    EXPECT_FALSE(figure.Parent());
    EXPECT_LT(body.GetBone(HumanBone::Head)->Position().y, 0.9f);
    const Ref<GameObject> fallen(figure.gameObject);
    room.RunSeconds(bl_GameData::Instance().PlayerRespawnTime);
    EXPECT_FALSE(fallen);
}

TEST_F(AvatarMotion, ShowsTheOthersHowHeDrawsAndHoldsHisGun) {
    NetPlayer& copy = room.Seen(0, 1);
    const Animator& body = *copy.GetComponent<bl_PlayerReferences>()->playerAnimations->Animator;
    const auto height = [&] { return copy.GetComponent<bl_PlayerNetwork>()->CurrenGun()->transform.Position().y; };
    {
        auto as = room.As(0);
        own.ChangeWeapon(0);
    }
    float lowest = 10;
    for (int frame = 0; frame < 60; ++frame) {
        room.Step();
        lowest = std::min(lowest, height());
    }
    EXPECT_LT(lowest, height() - 0.2f) << "he draws it";
    {
        auto as = room.As(1);
        copy.EnterVehicle();
        room.RunSeconds(0.5);
        copy.ExitVehicle();
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(body.CurrentState(1).Is("Holding"));
    EXPECT_EQ(body.GetInt("GunType"), int(GunType::Machinegun));
}

TEST_F(AvatarMotion, ShowsTheOthersOneWayToHisBeltForEachMagazineOrSingleRound) {
    const Transform& hand =
        *room.Seen(0, 1).GetComponent<bl_PlayerReferences>()->playerAnimations->Animator->GetBone(HumanBone::LeftHand);
    for (const auto& [id, expected] : {std::pair(0, 1), {2, 6}}) {  // a rifle, and a shotgun with six rounds
        {
            auto as = room.As(0);
            own.ChangeWeapon(id);
        }
        room.RunSeconds(1);
        bl_Gun& gun = *own.Weapons->CurrentGun;
        {
            auto as = room.As(0);
            gun.SetAmmunition(0, 90);
            gun.Reload();
        }
        int ways = 0;
        bool wasDown = false;
        for (; gun.isReloading; room.Step()) {
            const bool isDown = hand.Position().y < 1;
            ways += isDown && !wasDown;
            wasDown = isDown;
        }
        EXPECT_EQ(ways, expected) << gun.Info().Name;
    }
}

TEST_F(AvatarMotion, ShowsTheOthersHisFeetFlatOnASlopingRoofThatPlayersHaveBuilt) {
    const Vector3 place = own.transform.Position() + Vector3(0, 2, 10);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        GameObject& roof = GameObject::Create("Roof");
        roof.SetLayer(Layer::GravyGunObject);
        roof.GetTransform().SetPose(place, Quaternion::Euler(0, 0, 25));
        roof.AddComponent<BoxCollider>().SetSize({8, 1, 8});
    }
    {
        auto as = room.As(0);
        own.MoveTo(place + Vector3::Up);
    }
    room.RunSeconds(2);
    const Animator& body = *room.Seen(0, 1).GetComponent<bl_PlayerReferences>()->playerAnimations->Animator;
    for (const LimbTarget& foot : {body.leftFoot, body.rightFoot}) {
        EXPECT_EQ(foot.positionWeight, 1);
        EXPECT_NEAR(Vector3::Angle(foot.rotation * Vector3::Up, Vector3::Up), 25, 1);
    }
}

}  // namespace

// The view turns by the mean of the last inputs, so it goes on turning for a moment after the last one.
TEST(MouseLookTest, SmoothsWhatThePlayerDoes) {
    TestWorld world;
    MouseLook look;
    Transform& body = GameObject::Create("body").GetTransform();
    look.Init(body, GameObject::Create("eyes", &body).GetTransform());
    const float expected[] = {1, 1.5f, 1.5f, 1.375f, 1.34375f};
    float before = 0;
    look.Move(1, 0);
    const float step = body.LocalRotation().EulerAngles().y;  // degrees for one unit of input
    before = step;
    for (int i = 1; i < 5; ++i) {
        look.Move(1, 0);
        const float now = body.LocalRotation().EulerAngles().y;
        EXPECT_NEAR((now - before) / step, expected[i], 0.01f);
        before = now;
    }
    for (int i = 0; i < 2000; ++i) look.Move(0, 10);
    EXPECT_FLOAT_EQ(look.VerticalAngle(), -90);
}

}  // namespace game::TarnwickOnline
