#include <gtest/gtest.h>

#include "online/session/DamageData.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_MathUtility.h"
#include "support/TestRoom.h"

namespace game::TarnwickOnline {
namespace {

TEST(MatchRecords, AHitTravelsAsATableAndBadOnesAreRefused) {
    DamageData hit;
    hit.Damage = 35;
    hit.GunID = -2;
    hit.ActorViewID = 1007;
    hit.Cause = DamageCause::InstantKill;
    hit.From = "Ann";
    hit.Direction = {1, 2, 3};
    const ValueTable table = hit.GetAsHashtable();
    const auto read = DamageData::FromHashtable(table);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->GetAsHashtable(), table);

    for (const char* key : {"d", "gi", "vi", "c"}) {
        ValueTable bad = table;
        bad.Set(key, "much");
        EXPECT_FALSE(DamageData::FromHashtable(bad)) << key;
        bad.Remove(key);
        EXPECT_FALSE(DamageData::FromHashtable(bad)) << key;
    }
    ValueTable unknown = table;
    unknown.Set("c", 2);  // no cause has this number
    EXPECT_FALSE(DamageData::FromHashtable(unknown));
}

// Properties of the wrong kind, which any peer may write, count as missing.
TEST(MatchRecords, PropertiesOfTheWrongKindCountAsMissing) {
    TestRoom room(1);
    room.Join({.name = "room",
               .properties = {{"rGm", 7}, {"rTs1", "much"}, {"rRgLct", "soon"}, {"rG", true}, {"rGpr", "Rounds"}}});
    auto as = room.As(0);
    const Room& joined = *Realtime().CurrentRoom();
    EXPECT_EQ(bl_Extensions::GetGameMode(joined), GameModeSettings::GameMode::FFA);
    EXPECT_EQ(bl_Extensions::GetRoomScore(joined, Team::Team1), 0);
    EXPECT_EQ(bl_Extensions::GetRedGreenLight_CurrentTime(joined), -1);
    const ZarvekRoomInfo info = bl_Extensions::GetRoomInfo(joined);
    EXPECT_EQ(info.goal, 9999999);
    EXPECT_EQ(info.roundStyle, RoundStyle::Rounds);
    EXPECT_FALSE(info.withBots);

    Player& me = Realtime().Me();
    me.SetProperties({{"Kills", "many"}, {"Team", "team1"}});
    EXPECT_EQ(bl_Extensions::GetKills(me), 0);
    EXPECT_EQ(bl_Extensions::GetPlayerTeam(me), Team::None);
    bl_Extensions::SetPlayerTeam(me, Team::Team2);
    EXPECT_EQ(bl_Extensions::GetPlayerTeam(me), Team::Team2);
}

// Two players score at the same moment, and no point is lost.
TEST(MatchRecords, TeamScoresAddUp) {
    TestRoom room(2);
    room.Join();
    for (int player : {0, 1, 0}) {
        auto as = room.As(player);
        bl_Extensions::SetTeamScore(*Realtime().CurrentRoom(), Team::Team2, 1);
    }
    room.Settle();
    auto as = room.As(1);
    EXPECT_EQ(bl_Extensions::GetRoomScore(*Realtime().CurrentRoom(), Team::Team2), 3);
}

TEST(MatchRecords, AnglesAndSprings) {
    using M = bl_MathUtility;
    EXPECT_FLOAT_EQ(M::WrapAngle(270), -90);
    EXPECT_FLOAT_EQ(M::ClampAngle(-400, -90, 90), -40);
    EXPECT_FLOAT_EQ(M::Clamp360Angle(100, 350, 20), 20);
    EXPECT_FLOAT_EQ(M::Clamp360Angle(300, 350, 20), 350);
    EXPECT_FLOAT_EQ(M::Clamp360Angle(5, 350, 20), 5);
    EXPECT_NEAR(M::AngleSigned(Vector3::Forward, Vector3::Right, Vector3::Up), 90, 0.01f);
    EXPECT_NEAR(M::Spring(0.0f, 1.0f, 1), 1, 1e-4f);
    const Quaternion steep = M::ClampRotationAroundAxis(Quaternion::Euler(80, 0, 0), -30, 30, M::Axis::X);
    EXPECT_NEAR(steep.EulerAngles().x, 30, 0.01f);
    for (float damping : {5.0f, 26.0f, 60.0f}) {  // the spring swings, settles at once, or creeps
        bl_Spring spring;
        spring.damping = damping;
        spring.SetValues(0, 2);
        EXPECT_NEAR(spring.Evaluate(0), 0, 1e-4f);
        EXPECT_NEAR(spring.Evaluate(5), 2, 0.01f) << damping;
    }
}

TEST(MatchRecords, EachGunHasItsPlaceInTheData) {
    TestWorld world;
    const bl_GameData& data = bl_GameData::Instance();
    EXPECT_EQ(data.GetWeapon(8).Type, GunType::GravyGun);
    EXPECT_EQ(data.GetWeapon(17).Type, GunType::Shocker);
    EXPECT_FALSE(data.GetWeapon(4).Active || data.GetWeapon(6).Active);
    EXPECT_EQ(&data.GetWeapon(int(data.AllWeapons.size())), &data.AllWeapons[0]);
    EXPECT_EQ(data.GetWeaponID("Pistol"), 1);
    EXPECT_EQ(data.GetWeaponID("Feather"), -1);
}

}  // namespace
}  // namespace game::TarnwickOnline
