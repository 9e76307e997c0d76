#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "core/ShownName.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/ui/CanvasBrush.h"
#include "game/online/MatchRoom.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_ItemManager.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/hud/NamePlates.h"
#include "online/session/hud/bl_AFK.h"
#include "online/session/hud/bl_KillFeedUI.h"
#include "player/MainUIManager.h"
#include "vehicles/CarController.h"
#include "world/GuidedMissile.h"

// Tests what players of a room see on the screen beside the game itself.
namespace game {
namespace {

using namespace TarnwickOnline;

// --- Name plates ---

// Widths of the bars on the name plates that one device draws, in the order of the plates.
std::vector<int> Bars(const Camera* camera = bl_NamePlateDrawer::TargetCamera()) {
    std::vector<int> widths;
    for (bl_NamePlateDrawer* plate : FindComponents<bl_NamePlateDrawer>()) {
        Painter painter;
        CanvasBrush brush(painter);
        plate->FindPlace(*camera, 1);
        plate->DrawName(brush);
        plate->DrawBar(brush);
        float left = INFINITY, right = -INFINITY;
        for (const auto& batch : painter.Batches())
            for (size_t i = batch.vertices.size() - std::min<size_t>(6, batch.vertices.size());
                 !batch.texture && i < batch.vertices.size(); ++i) {
                left = std::min(left, batch.vertices[i].position.x);
                right = std::max(right, batch.vertices[i].position.x);
            }
        if (!painter.Batches().empty()) widths.push_back(right > left ? int(std::lround(right - left)) : 0);
    }
    return widths;
}

TEST(NamePlates, ShowNameAndHealthOfOthers) {
    MatchRoom room(3);
    auto as = room.As(0);
    LocalPlayer* me = LocalPlayer::Instance();
    me->MoveTo({3, 0, -8});
    room.RunSeconds(0.2);
    EXPECT_EQ(Bars(), std::vector({100, 100})) << "not his own";
    me->TurnTo(180);
    room.RunSeconds(0.1);
    EXPECT_TRUE(Bars().empty()) << "they stand behind him";
    me->TurnTo(0);
    me->MoveTo({3, 0, -28});
    room.RunSeconds(0.2);
    EXPECT_EQ(Bars(), std::vector({0, 0})) << "far away only a sign is left";
    me->MoveTo({3, 0, -8});
    room.RunSeconds(0.2);
    bl_EventHandler::onRoundEnd->Raise();
    EXPECT_TRUE(Bars().empty());
    bl_EventHandler::onMatchStart->Raise();
    EXPECT_EQ(Bars().size(), 2u);
    bl_NamePlateDrawer::BlockDraw = true;
    EXPECT_TRUE(Bars().empty());
}

TEST(NamePlates, AreSeenThroughTheCameraOfAGuidedMissile) {
    MatchRoom room(2);
    auto as = room.As(0);
    LocalPlayer::Instance()->MoveTo({3, 0, -8});
    LocalPlayer::Instance()->TurnTo(180);
    room.RunSeconds(0.1);
    GameObject& missile = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile"), {3, 3, -20}, {});
    missile.SetActive(true);
    missile.GetComponent<GuidedMissile>()->ActivateMissile();
    room.RunSeconds(0.1);
    EXPECT_EQ(Bars(), std::vector({100})) << "his friend is ahead of the missile, and behind himself";
}

TEST(NamePlates, AreSeenByTheDead) {
    MatchRoom room(3);
    room.RunSeconds(3);  // until the players can be hurt
    auto as = room.As(0);
    LocalPlayer::Instance()->MoveTo({3, 0, -8});
    room.RunSeconds(0.2);
    ASSERT_TRUE(NetPlayer::Instance()->GetComponent<bl_PlayerHealthManager>()->KillInstant("a monster"));
    room.RunSeconds(1);
    ASSERT_FALSE(NetPlayer::Instance());
    ASSERT_TRUE(bl_NamePlateDrawer::TargetCamera());
    EXPECT_EQ(Bars(), std::vector({100, 100}));
}

TEST(NamePlates, StaySmallWhateverIsWrittenOnThem) {
    TestWorld world;
    PlayOnline();
    const Camera& eyes = GameObject::Create("Camera").AddComponent<Camera>();
    auto& plate = GameObject::Create("Craft").AddComponent<bl_NamePlateDrawer>();
    plate.transform.SetPosition({0, 0, 8});
    plate.SetName(ShownName(std::string(5000, 'W'), "Player"));
    Painter painter;
    CanvasBrush brush(painter);
    plate.FindPlace(eyes, 1);
    plate.DrawName(brush);
    std::vector<float> places;
    for (const auto& batch : painter.Batches())
        for (const auto& vertex : batch.vertices) places.push_back(vertex.position.x);
    ASSERT_FALSE(places.empty());
    EXPECT_LT(std::ranges::max(places) - std::ranges::min(places), 900);
}

TEST(NamePlates, TellWhoWatchesAnAd) {
    MatchRoom room(2);
    const auto sign = [&] {
        auto as = room.As(0);
        const auto* icon = room.Seen(1, 0).GetComponentInChildren<NamePlateAdsIconRotator>(true);
        return icon && icon->gameObject.ActiveInHierarchy();
    };
    {
        auto as = room.As(0);
        LocalPlayer::Instance()->MoveTo({3, 0, -6});
    }
    EXPECT_FALSE(sign());
    for (const bool watches : {true, false}) {
        {
            auto as = room.As(1);
            Realtime().Me().Set("IsWatchingAd", watches);
        }
        room.Settle();
        EXPECT_EQ(sign(), watches);
    }
}

TEST(NamePlates, HaveBarsForActorsAndCars) {
    TestWorld world;
    PlayOnline();
    GameObject::Create("Camera").AddComponent<Camera>().gameObject.SetTag("MainCamera");
    GameObject& actor = GameObject::Create("Actor");
    actor.GetTransform().SetPosition({0, 0, 8});
    auto& health = actor.AddComponent<CombatActorHealth>();
    health.maxHP = 200;
    health.currentHp = 50;
    actor.AddComponent<bl_NamePlateDrawer>().SetName("Gunman");
    EXPECT_EQ(Bars(), std::vector({25}));
    health.currentHp = 900;
    EXPECT_EQ(Bars(), std::vector({100}));
    actor.GetComponent<bl_NamePlateDrawer>()->SetEnabled(false);
    EXPECT_TRUE(Bars().empty());
    const auto* original =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::VehicleHellicopter));
    GameObject& craft = Instantiate(*original, Vector3(0, 0, 12), {});
    craft.AddComponent<bl_NamePlateDrawer>().SetName("Pilot");
    EXPECT_EQ(Bars(), std::vector({0})) << "no empty bar over what has no hit points";
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    EXPECT_FALSE(bl_NamePlateDrawer::TargetCamera());
}

// --- The list of kills ---

TEST(KillFeed, ShowsTheNewestOnTopAndUsesItsLinesAgain) {
    MatchRoom room(1);
    auto as = room.As(0);
    const auto feed = bl_KillFeedUI::Instance();
    const auto lines = [&] {
        std::string names;
        for (const bl_KillFeedUIBinding* line : feed->GetComponentsInChildren<bl_KillFeedUIBinding>())
            names += line->KillerText->GetText();
        return names;
    };
    for (const char* killer : {"a", "b", "c", "d", "e", "f", "g"}) {
        KillFeed kill;
        kill.Killer = killer;
        feed->SetKillFeed(kill);
    }
    EXPECT_EQ(lines(), "gfedcb");
    GameObject& screen = *feed->gameObject.Parent();
    screen.SetActive(false);
    room.RunSeconds(9);
    screen.SetActive(true);
    room.RunSeconds(0.1);
    EXPECT_EQ(lines(), "") << "also when he was dead meanwhile";
}

TEST(KillNotice, LiesBelowTheOfferOfTheGunThatFell) {
    MatchRoom room(1);
    auto as = room.As(0);
    const Transform& screen = MainUIManager::Instance()->mainPlayScreen->GetTransform();
    EXPECT_LT(screen.Find("KillNotice")->SiblingIndex(), screen.Find("InteractButton")->SiblingIndex());
}

// --- Items that are taken and come back ---

class KitRoom : public MatchRoom {
public:
    explicit KitRoom(int players) : MatchRoom(players) {
        for (int player = 0; player < players; ++player) AddKit(player);
    }
    void AddKit(int player) {
        auto as = As(player);
        if (!bl_ItemManager::Instance()) GameObject::Create("Items").AddComponent<bl_ItemManager>();
        GameObject::Create("Kit").AddComponent<bl_NetworkItem>([](bl_NetworkItem& kit) {
            kit.isInitializated = true;
            kit.ItemName = "Kit 1";
        });
        RunSeconds(0.1);
    }
    bl_NetworkItem& Kit(int player) {
        auto as = As(player);
        return *FindComponent<bl_NetworkItem>(true);
    }
    bool IsThere(int player) { return Kit(player).gameObject.ActiveSelf(); }
};

TEST(Items, VanishForAllAndComeBackAlsoWhenTheHostLeaves) {
    KitRoom room(3);
    {
        auto as = room.As(1);
        room.Kit(1).SetActiveSync(false);
    }
    room.Settle();
    for (int player : {0, 1, 2}) EXPECT_FALSE(room.IsThere(player)) << player;
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(8);
    EXPECT_FALSE(room.IsThere(2));
    room.RunSeconds(6);
    EXPECT_TRUE(room.IsThere(1) && room.IsThere(2));
    {
        auto as = room.As(1);
        for (bl_NetworkItem* kit : {&room.Kit(1)}) kit->itemAuthority = bl_NetworkItem::ItemAuthority::MasterClientOnly;
        auto other = room.As(2);
        Realtime().RaiseEvent(PropertiesKeys::NetworkItemChange, ValueTable{{"name", "Kit 1"}, {"active", 0}},
                              Target::All);
    }
    room.Settle();
    EXPECT_TRUE(room.IsThere(1)) << "he is not the host";
}

// --- Players who do nothing ---

TEST(Idle, PlayersAreWarnedAndThenGoHome) {
    MatchRoom room(1);
    auto as = room.As(0);
    bl_AFK& monitor = *FindComponent<bl_AFK>();
    monitor.AFKTimeLimit = 20;
    room.RunSeconds(12);
    EXPECT_TRUE(monitor.afkText->gameObject.ActiveSelf());
    Input().MoveMouse({1, 0});
    room.RunSeconds(0.1);
    EXPECT_FALSE(monitor.afkText->gameObject.ActiveSelf());
    room.RunSeconds(18);
    EXPECT_TRUE(Realtime().InRoom());
    room.RunSeconds(4);
    EXPECT_FALSE(Realtime().InRoom());
}

// As soon as the player who has opened the room looks at another window, another player becomes host.
TEST(Idle, WhoHasOpenedAPrivateLobbyMayRest) {
    MatchRoom room(2, {.name = "lobby", .properties = {{"RoomKind", "PrivateLobby"}, {"GameStarted", true}}});
    room[0].SetFocused(false);
    room.RunSeconds(3);
    room[0].SetFocused(true);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_EQ(Realtime().IsHost(), player == 1);
        FindComponent<bl_AFK>()->AFKTimeLimit = 20;
    }
    for (int time = 0; time < 2; ++time) {
        if (auto as = room.As(1); true) Input().MoveMouse({1, 0});
        room.RunSeconds(13);
    }
    for (int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_TRUE(Realtime().InRoom()) << player;
    }
}

}  // namespace
}  // namespace game
