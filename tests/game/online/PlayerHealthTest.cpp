#include <gtest/gtest.h>

#include "core/Hit.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/physics/Collider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "game/online/MatchRoom.h"
#include "online/lobby/GameMode.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_HitBoxManager.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_ProjectileBase.h"
#include "player/CharacterHealth.h"

// Players of a room hurt each other, die, and come back.
namespace game::TarnwickOnline {
namespace {

constexpr double safe = 3.5;  // seconds after a spawn, when the player can be hurt

class FightRoom : public MatchRoom {
public:
    explicit FightRoom(int players) : MatchRoom(players) { RunSeconds(safe); }

    bl_PlayerHealthManager* Health(int player, int by) {
        auto as = As(by);
        NetPlayer* body = NetPlayer::Of(player + 1);
        return body ? body->GetComponent<bl_PlayerHealthManager>() : nullptr;
    }
    void Shoot(int shooter, int victim, int damage, const DamageCause cause = DamageCause::Player) {
        auto as = As(shooter);
        DamageData hit;
        hit.Damage = damage;
        hit.From = Realtime().Me().Nickname();
        hit.Cause = cause;
        hit.Direction = Own(shooter).transform.Position();
        hit.ActorViewID = Own(shooter).ViewId();
        Health(victim, shooter)->DoDamage(hit, nullptr);
    }
    using MatchRoom::Seen;
    // The player's health on each device, or "-" where he has no body.
    std::string Seen(int player) {
        std::string seen;
        for (int by = 0; by < Players(); ++by) {
            const auto* health = Health(player, by);
            seen += (by ? " " : "") + (health ? std::to_string(health->GetHealth()) : "-");
        }
        return seen;
    }
    std::string Counts(int player) {
        auto as = As(0);
        const Player& counted = *Realtime().CurrentRoom()->Find(player + 1);
        return std::to_string(bl_Extensions::GetKills(counted)) + "/" +
               std::to_string(bl_Extensions::GetDeaths(counted));
    }
};

TEST(PlayerHealth, KillsAndDeathsCountOnceAlsoBetweenPlayersOfOneName) {
    FightRoom room(3);
    int kills = 0, reports = 0;
    std::optional<Vector3> from;
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        Realtime().Me().SetNickname("Bob");
        room.Own(player).OnKill.Add([&](Player& killed) { kills += killed.Number() == 2 ? 1 : 100; });
    }
    {
        auto as = room.As(1);
        CharacterHealth::OnDamageReported->Add([&](const DamageReport& report) { ++reports, from = report.from; });
    }
    room.Settle();
    room.Shoot(2, 1, 30);
    room.Settle();
    EXPECT_EQ(room.Seen(1), "70 70 70");
    ASSERT_TRUE(from) << "he sees where it came from";
    EXPECT_LT((*from - Vector3(6, 0, 0)).Length(), 1);

    room.Shoot(2, 1, 150);  // both at once: the server decides whose kill it was
    room.Shoot(0, 1, 150);
    room.Settle();
    EXPECT_EQ(room.Seen(1), "- - -");
    EXPECT_EQ(reports, 2);
    EXPECT_EQ(kills, 1);
    EXPECT_EQ(room.Counts(1), "0/1");
    const std::string killers = room.Counts(0) + " " + room.Counts(2);
    EXPECT_TRUE(killers == "0/0 1/0" || killers == "1/0 0/0") << killers;
    {
        auto as = room.As(1);
        LocalPlayer::OnRespawnAsked->Raise();
    }
    room.Settle();
    EXPECT_EQ(room.Seen(1), "100 100 100");
    room.Shoot(0, 1, 50);
    room.Settle();
    EXPECT_EQ(room.Seen(1), "100 100 100") << "for his first seconds he is safe";
}

// Monsters and traps strike without aiming.
TEST(PlayerHealth, WhoIsStruckSeesFromWhereWhateverStrikesHim) {
    FightRoom room(2);
    std::optional<Vector3> from;
    const Vector3 place(3, 0, -5);
    {
        auto as = room.As(1);
        CharacterHealth::OnDamageReported->Add([&](const DamageReport& report) { from = report.from; });
    }
    {
        auto as = room.As(0);
        Transform& monster = GameObject::Create("Monster").GetTransform();
        monster.SetPosition(place);
        room.Seen(1, 0).TakeHit({.amount = 10, .by = monster});
    }
    room.Settle();
    EXPECT_EQ(room.Seen(1), "90 90");
    ASSERT_TRUE(from);
    EXPECT_EQ(*from, place);
}

TEST(PlayerHealth, MonstersAndAccidentsAreNobodysKills) {
    FightRoom room(2);
    room.Shoot(0, 1, 100, DamageCause::Bot);
    {
        auto as = room.As(1);
        room.Health(1, 1)->SetHealth(50, false);
    }
    room.Settle();
    EXPECT_EQ(room.Seen(1), "- -");
    EXPECT_EQ(room.Counts(0) + " " + room.Counts(1), "0/0 0/1");
    {
        auto as = room.As(0);
        NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;  // there nobody hurts his own team
        EXPECT_TRUE(room.Health(0, 0)->Suicide());
    }
    room.Settle();
    EXPECT_EQ(room.Seen(0), "- -");
    EXPECT_EQ(room.Counts(0), "0/1");
}

// Messages about hits and about recovery cross each other on their way.
TEST(PlayerHealth, IsTheSameOnAllDevicesAlsoOnABadLineAndForWhoComesLate) {
    FightRoom room(3);
    room.SetLine(1, 0.15, 0.05, 0.1);
    room.Shoot(0, 1, 60);
    room.RunSeconds(4.2);
    for (int i = 0; i < 6; ++i) {
        room.Shoot(i % 2 * 2, 1, 5);
        room.RunSeconds(0.15);
    }
    const int late = room.ComeLate();
    room.Shoot(late, 1, 7);
    room.RunSeconds(1.5);  // lost messages are sent again
    const std::string seen = room.Seen(1);
    const std::string one = seen.substr(0, seen.find(' '));
    EXPECT_EQ(seen, one + " " + one + " " + one + " " + one);
    EXPECT_LT(std::stoi(one), 100);
    room.RunSeconds(8);
    EXPECT_EQ(room.Seen(1), "100 100 100 100") << "he gets well";
}

TEST(PlayerHealth, WhoComesLateKnowsWhoIsHiddenInAVehicle) {
    FightRoom room(2);
    room.Shoot(0, 1, 40);
    room.Settle();
    {
        auto as = room.As(1);
        ViewOf(room.Own(1).gameObject)->Call("EnterVehicle", Target::All.LatestOnly("vehicle"));
    }
    room.Settle();
    room.ComeLate();
    EXPECT_EQ(room.Seen(1), "60 60 60");
}

TEST(PlayerHealth, AHeadShotHurtsMore) {
    FightRoom room(2);
    {
        auto as = room.As(0);
        const auto* boxes = room.Seen(1, 0).GetComponent<bl_HitBoxManager>();
        ASSERT_EQ(boxes->hitBoxes.size(), 11u);
        DamageData hit;
        hit.Damage = 20;
        for (const Ref<bl_HitBox>& box : boxes->hitBoxes)
            if (box->Bone == bl_HitBox::BodyPart::Head || box->Bone == bl_HitBox::BodyPart::LowerLeg)
                box->ReceiveDamage(hit);
    }
    room.Settle();
    EXPECT_EQ(room.Seen(1), "20 20");
}

// A bullet flies in steps of some metres: wherever such a step ends, the bullet must hit the head.
TEST(PlayerHealth, AHeadIsHitFromAnyDistance) {
    FightRoom room(2);
    const bl_HitBox* head = nullptr;
    for (const Ref<bl_HitBox>& box : room.Seen(1, 0).GetComponent<bl_HitBoxManager>()->hitBoxes)
        if (box->Bone == bl_HitBox::BodyPart::Head) head = box.Get();
    int expected = 100;
    for (float distance = 5; distance < 9; distance += 0.5f) {
        auto as = room.As(0);
        expected -= int(head->DamageMultiplier);
        const Vector3 from = head->GetComponent<Collider>()->GetBounds().center + Vector3::Back * distance;
        BulletData shot;
        shot.Damage = 1;
        shot.Speed = 150;
        shot.IsLocalPlayer = true;
        shot.ActorViewID = room.Own(0).ViewId();
        bl_ObjectPooling::Instance()
            ->Instantiate("bullet", from, {})
            ->GetComponent<bl_ProjectileBase>()
            ->InitProjectile(shot);
    }
    room.Settle();
    EXPECT_EQ(room.Seen(1), std::to_string(expected) + " " + std::to_string(expected));
}

// Messages that a hostile player sends about others.
TEST(PlayerHealth, StrangersDoNoMoreThanAGunCan) {
    FightRoom room(3);
    room.Shoot(0, 1, 50);
    room.Settle();
    const auto say = [&](const char* method, const auto&... args) {
        auto as = room.As(2);
        ViewOf(room.Seen(1, 2).gameObject)->Call(method, Target({1, 2}), args...);
    };
    Player* nobody = nullptr;
    say("PickUpHealth", 1000);
    say("RegainHealth", 1000);
    say("RpcSyncHealth", 1);
    for (int damage : {-1000, INT32_MIN, 0})
        say("SyncDamage", damage, "Bob", DamageCause::Player, Vector3(), false, 0, nobody);
    say("SyncDamage", 1000, "Bob", DamageCause::InstantKill, Vector3(), false, 0, nobody);
    say("SyncDamage", 1000, "Bob", 77, Vector3(), false, 0, nobody);
    say("RPC_SyncSkin", SkinsSelectionConfig::SkinCategoryTypes::Skins, 1, 0);
    room.Settle();
    for (int by : {0, 1}) {
        EXPECT_EQ(room.Health(1, by)->GetHealth(), 50);
        auto as = room.As(by);
        const auto* skin = room.Seen(1, by).GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true);
        EXPECT_EQ(skin->SelectedSkin(), 0);
    }
    // A kill that is claimed in the name of another player counts for nobody.
    std::string name;
    {
        auto as = room.As(0);
        name = Realtime().Me().Nickname();
    }
    say("SyncDamage", 1000, name, DamageCause::Player, Vector3(), false, INT32_MAX, nobody);
    room.Settle();
    EXPECT_EQ(room.Counts(0) + " " + room.Counts(2), "0/0 0/0");
}

// Otherwise a player who claims for ever to watch an ad could fight without being hurt.
TEST(PlayerHealth, WhoWatchesAnAdIsNotStruckAndStrikesNobody) {
    FightRoom room(2);
    const auto fight = [&](bool watches) {
        {
            auto as = room.As(0);
            Realtime().Me().Set("IsWatchingAd", watches);
        }
        room.Settle();
        room.Shoot(0, 1, 30);
        room.Shoot(1, 0, 30);
        room.Settle();
        return room.Seen(0) + " " + room.Seen(1);
    };
    EXPECT_EQ(fight(true), "100 100 100 100");
    EXPECT_EQ(fight(false), "70 70 70 70");
}

// Shots hit a player as high as this, whatever he wears.
TEST(PlayerSkins, StandOnTheGroundAndAreNoHigherThanWhatShotsHit) {
    FightRoom room(2);
    const NetPlayer& body = room.Seen(1, 0);
    auto as = room.As(0);
    auto* wardrobe = body.view->GetComponent<SkinManagement::LoadCharacterSkin>();
    for (const auto& skin : SkinsSelectionConfig::Instance().GetCategoryByType(wardrobe->categoryType)->skins) {
        SCOPED_TRACE(skin.name);
        wardrobe->SetSkin(skin.skinId, 0);
        room.RunSeconds(0.1);
        const Bounds figure = wardrobe->GetComponentInChildren<SkinnedMeshRenderer>(true)->GetBounds();
        EXPECT_LT(figure.Max().y, 2);
        EXPECT_GT(figure.Max().y, 1.8);
        EXPECT_NEAR(figure.Min().y, 0, 0.07);
    }
}

TEST(PlayerSkins, AreSeenByAllAndByWhoComesLate) {
    FightRoom room(2);
    int earned = 0;
    {
        auto as = room.As(1);
        using Category = PlayerSkinManager::Category;
        const auto& skins = SkinsSelectionConfig::Instance().GetCategoryByType(Category::Skins)->skins;
        const auto skin =
            std::ranges::find_if(skins, [](auto& each) { return each.skinId && !each.RerwardId.empty(); });
        ASSERT_TRUE(skin != skins.end());
        earned = skin->skinId;
        room.Own(1).gameObject.SetActive(false);  // as while he drives
        PlayerSkinManager::WearReward(Category::Skins, skin->RerwardId);
        room.Own(1).gameObject.SetActive(true);
    }
    room.Settle();
    room.ComeLate();
    for (int by : {0, 1, 2}) {
        auto as = room.As(by);
        for (int player : {0, 1}) {
            const NetPlayer& body = room.Seen(player, by);
            const auto* skin = body.GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true);
            EXPECT_EQ(skin->SelectedSkin(), player == 1 ? earned : 0)
                << "player " << player << " as " << by << " sees him";
        }
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
