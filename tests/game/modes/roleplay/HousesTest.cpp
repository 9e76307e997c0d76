#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/VeltroServer.h"
#include "economy/CoinsManager.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/physics/SphereCollider.h"
#include "game/economy/OtherGame.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/PlayersPropertie.h"
#include "modes/roleplay/houses/HouseDoor.h"
#include "modes/roleplay/houses/Property.h"
#include "modes/roleplay/houses/PropertyButton.h"
#include "modes/roleplay/houses/PropertyManager.h"
#include "modes/roleplay/houses/PropertyPlot.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_GameManager.h"
#include "player/MainUIManager.h"
#include "support/MakersServer.h"

namespace game {
namespace {

constexpr const char* addHouse = "/rest/v1/rpc/Kelvary-PlayerPropertyAdd";

// The plots stand in a row, 30 m from each other, small, medium and large in turn. Players buy from 10 m in front of
// them.
class HousesRoom : public MatchRoom {
public:
    explicit HousesRoom(int players, int ready = 1)
        : MatchRoom(players, {.name = "room", .properties = {{"GameMode", "RolePlay"}}}) {
        for (int player = 0; player < players; ++player) AddPlots(player);
        for (int player = 0; player < ready; ++player) Come(player);
        RunSeconds(4);  // until the players can be hurt
    }

    template <class F> auto On(int player, F action) {
        auto as = As(player);
        return action(*PropertyManager::Instance());
    }
    void AddPlots(int player) {
        auto as = As(player);
        GameObject::Create("Land").AddComponent<BoxCollider>([](BoxCollider& land) {
            land.SetCenter({400, -0.5f, 0});
            land.SetSize({900, 1, 60});
        });
        for (int i = 0; i < int(PropertyManager::plotCount); ++i) {
            GameObject& place = GameObject::Create("Plot");
            place.GetTransform().SetPosition(PlotAt(i));
            GameObject& spot = GameObject::Create("Buyer", &place.GetTransform());
            spot.GetTransform().SetLocalPosition({0, 0, 10});
            place.AddComponent<PropertyPlot>([&](PropertyPlot& plot) {
                plot.propertyPlotId = i;
                plot.size = PropertyConfig::PropertySize(i % 3);
                plot.buyPoint = spot.GetTransform();
                plot.zone = spot.AddComponent<SphereCollider>([](SphereCollider& zone) {
                    zone.SetTrigger(true);
                    zone.SetRadius(1.5f);
                });
            });
        }
    }
    void Come(int player) {
        auto as = As(player);
        CoinsManager::ChangeCoins(1000 - *CoinsManager::coins);
        TarnwickOnline::bl_GameManager::Instance()->SpawnPlayer(TarnwickOnline::Team::None);
    }
    static Vector3 PlotAt(int plot) { return {30.0f * float(plot), 0, 0}; }
    void Go(int player, Vector3 place) {
        On(player, [&](auto&) { NetPlayer::Instance()->MoveTo(place); });
        RunSeconds(0.5);
    }
    void GoToBuy(int player, int plot) { Go(player, PlotAt(plot) + Vector3(float(player), 0.1f, 10)); }
    // Buys the house as the player does it on the screen, which has to be open.
    void Buy(int player, int house) {
        On(player, [&](PropertyManager& houses) {
            for (const PropertyConfig& each : houses.propertyConfigs)
                if (each.propertyId == house) houses.ShowBuyPopUp(each);
            houses.ConfirmPurchase();
        });
        RunUntil([] { return false; }, 0.5);
    }
    // The houses by their plots, as this player sees them: "0:2 " is house 2 on plot 0.
    std::string Seen(int player) {
        return On(player, [](PropertyManager& houses) {
            std::string all;
            for (const auto& plot : houses.propertyPlots)
                if (const auto& house = plot->spawnedHouse)
                    all += std::to_string(plot->propertyPlotId) + ":" +
                           std::to_string(house->GetComponent<Property>()->propertyId) + " ";
            return all;
        });
    }
    // Prices of the houses that the screen offers, with "[" before a marked group; "closed" when the screen is not
    // open.
    std::string Offered(int player) {
        return On(player, [](PropertyManager& houses) -> std::string {
            const auto& screen = houses.propertyScreen;
            if (!screen.positionSwitcher->gameObject.ActiveInHierarchy()) return "closed";
            std::string prices;
            for (const auto& group : screen.contentGroups) {
                prices += group.border->ActiveSelf() ? "[" : "";
                for (const auto* entry : group.parent->gameObject.GetComponentsInChildren<PropertyButton>())
                    prices += entry->priceTxt->GetText() + " ";
            }
            return prices;
        });
    }
    int Coins(int player) {
        return On(player, [](auto&) { return *CoinsManager::coins; });
    }
    std::string Stored(int player) {
        const auto answer = std::make_shared<std::string>("none");
        On(player, [&](auto&) {
            VeltroServer::GetPlayersPropertiesAll([answer](auto text) { *answer = text.value_or("no answer"); });
        });
        RunSeconds(0.2);
        return *answer;
    }
};

TEST(Houses, AreChosenOnTheirPlotsAndRiseForEverybody) {
    HousesRoom room(2);
    EXPECT_EQ(room.Offered(0), "closed");
    room.GoToBuy(0, 0);
    EXPECT_EQ(room.Offered(0), "[150 200 260 ") << "a small plot";
    room.GoToBuy(0, 2);
    EXPECT_EQ(room.Offered(0), "[150 200 260 [600 500 700 [1500 1800 2200 ");
    room.Buy(0, 7);
    EXPECT_EQ(room.Coins(0), 1000) << "he cannot afford it";
    room.Buy(0, 1);
    room.RunSeconds(1.5);
    for (const int player : {0, 1}) EXPECT_EQ(room.Seen(player), "2:1 ");
    EXPECT_EQ(room.Coins(0), 850);
    EXPECT_EQ(room.Offered(0), "closed");
    EXPECT_EQ(room.Stored(0), R"({"2":"1"})");
    room.GoToBuy(0, 0);
    EXPECT_EQ(room.Offered(0), "[200 260 ") << "he has the first";

    const int late = room.ComeLate();
    room.AddPlots(late);
    room.RunSeconds(2);
    EXPECT_EQ(room.Seen(late), "2:1 ");
    room.On(late, [](PropertyManager& houses) {
        EXPECT_FALSE(houses.Owns(2));
        const std::string plots = Realtime().CurrentRoom()->Get<std::string>("OccupiedPlots");
        EXPECT_EQ(plots.find(VeltroServer::deviceId()), plots.npos);
        EXPECT_NE(plots.find("[2]"), plots.npos) << plots;
    });
}

TEST(Houses, WhoOwnsAllThatFitOnAPlotIsToldSo) {
    HousesRoom room(1);
    for (const auto& [plot, house] : {std::pair(0, 1), {3, 2}, {6, 3}}) {
        room.GoToBuy(0, plot);
        room.Buy(0, house);
        room.RunSeconds(1.5);
    }
    room.GoToBuy(0, 9);
    EXPECT_EQ(room.Offered(0), "closed");
    EXPECT_TRUE(room[0].Logged(LogKind::Info, "told the player: You own every house that fits here."));
    room.GoToBuy(0, 10);
    EXPECT_EQ(room.Offered(0), "[600 500 700 ") << "a medium plot";
}

TEST(Houses, AreExchangedByTheirOwnerFromWithin) {
    HousesRoom room(2, 2);
    room.GoToBuy(0, 1);
    room.Buy(0, 1);
    room.RunSeconds(1.5);
    const auto button = [&](int player) {
        return room.On(player,
                       [](auto&) { return MainUIManager::Instance()->changeHouseButton->gameObject.ActiveSelf(); });
    };
    room.Go(1, HousesRoom::PlotAt(1) + Vector3(1, 0.3f, 0));
    EXPECT_FALSE(button(1)) << "a guest";
    room.Go(0, HousesRoom::PlotAt(1) + Vector3(0, 0.3f, 0));
    ASSERT_TRUE(button(0));
    EXPECT_EQ(room.Offered(0), "closed");
    room.On(0, [](auto&) { MainUIManager::Instance()->changeHouseButton->OnClick(); });
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Offered(0), "[200 260 [600 500 700 ");
    room.Buy(0, 5);
    room.RunSeconds(1.5);
    for (const int player : {0, 1}) {
        EXPECT_EQ(room.Seen(player), "1:5 ");
        EXPECT_GT(room.Own(player).transform.Position().z, 8) << "nobody is walled in";
        EXPECT_FALSE(button(player));
    }
    EXPECT_EQ(room.Stored(0), R"({"1":"5"})");
}

TEST(Houses, CostNothingWhenTheServerDoesNotAnswer) {
    MakersServer server;
    HousesRoom room(2);
    room.On(0, [&](auto&) { server.Introduce(); });
    server.AnswerInstead(addHouse, WebServer::Answer("out of order", 500));
    const auto waitForCoins = [&](int coins) {
        EXPECT_TRUE(room.RunUntil([&] { return room.Coins(0) == coins; }, 30)) << room.Coins(0);
    };
    room.GoToBuy(0, 0);
    room.Buy(0, 2);
    waitForCoins(1000);
    EXPECT_TRUE(room[0].Logged(LogKind::Info, "told the player: The house could not be registered."))
        << "above the window of the houses";
    EXPECT_EQ(room.Seen(0) + room.Seen(1), "");
    EXPECT_EQ(room.Offered(0), "[150 200 260 ");
    server.AnswerAgain(addHouse);
    room.Buy(0, 2);
    EXPECT_TRUE(room.RunUntil([&] { return room.Seen(1) == "0:2 "; }, 30));
    EXPECT_EQ(room.Coins(0), 800);

    // The coins also come back when the player has left meanwhile.
    server.AnswerInstead(addHouse, WebServer::Answer("out of order", 500));
    room.GoToBuy(0, 3);
    room.On(0, [&](PropertyManager& houses) {
        houses.ShowBuyPopUp(houses.propertyConfigs[0]);
        houses.ConfirmPurchase();
        EXPECT_EQ(*CoinsManager::coins, 650);
        DestroyNow(houses.gameObject);
    });
    const auto coins = [&] {
        auto as = room.As(0);
        return *CoinsManager::coins;
    };
    EXPECT_TRUE(room.RunUntil([&] { return coins() == 800; }, 30));
}

TEST(Houses, AreNotPaidForWhenTheGameEndsBeforeTheServerHasAnswered) {
    MakersServer server;
    HousesRoom room(1);
    room.GoToBuy(0, 0);
    const int unanswered = room.On(0, [&](PropertyManager& houses) {
        server.Introduce();
        houses.ShowBuyPopUp(houses.propertyConfigs[0]);
        houses.ConfirmPurchase();
        EXPECT_EQ(*CoinsManager::coins, 850);
        return Preferences().GetInt("UnansweredHousePrice");
    });
    const int tomorrow = room.ComeLate([&] { Preferences().SetInt("UnansweredHousePrice", unanswered); });
    const int usual = room.ComeLate();
    EXPECT_EQ(room.Coins(tomorrow), room.Coins(usual) + 150);
}

TEST(Houses, RiseOneAfterTheOtherForSomebodyWhoCannotDecide) {
    HousesRoom room(2);
    std::set<const GameObject*> seen;
    for (int i = 0; i < 60; ++i) {
        room.On(1, [&](PropertyManager& houses) {
            ViewOf(houses.gameObject)->Call("SpawnHouse", Target::All, i % 2 + 1, 0);
        });
        room.RunSeconds(0.05);
        room.On(0, [&](PropertyManager& houses) { seen.insert(houses.propertyPlots[0]->spawnedHouse.Get()); });
    }
    EXPECT_LT(seen.size(), 7u);
    room.RunSeconds(2);
    for (const int player : {0, 1}) EXPECT_EQ(room.Seen(player), "0:2 ");
}

TEST(Houses, AreNotSoldToWhoComesSecond) {
    HousesRoom room(2, 2);
    for (const int player : {0, 1}) room.GoToBuy(player, 0);
    EXPECT_EQ(room.Offered(1), "[150 200 260 ");
    room.Buy(0, 1);
    room.RunSeconds(1.5);
    EXPECT_EQ(room.Offered(1), "closed");
    room.Buy(1, 2);
    EXPECT_EQ(room.Coins(1), 1000);
    EXPECT_EQ(room.Seen(1), "0:1 ");
}

TEST(Houses, ArePaidForOnlyByTheFirstOfTwoWhoBuyAPlotAtOnce) {
    HousesRoom room(2, 2);
    const auto confirm = [&](int player, int house) {
        room.On(player, [&](PropertyManager& houses) {
            for (const PropertyConfig& each : houses.propertyConfigs)
                if (each.propertyId == house) houses.ShowBuyPopUp(each);
            houses.ConfirmPurchase();
        });
    };
    for (const int player : {0, 1}) room.GoToBuy(player, 0);
    for (const int player : {0, 1}) confirm(player, player + 1);
    room.RunUntil([] { return false; }, 1);
    room.RunSeconds(1);
    const std::string seen = room.Seen(0);
    EXPECT_TRUE(seen == "0:1 " || seen == "0:2 ") << seen;
    EXPECT_EQ(room.Seen(1), seen);
    const int loser = seen == "0:1 " ? 1 : 0;
    EXPECT_EQ(room.Coins(loser), 1000);
    EXPECT_EQ(room.Stored(loser), "[]");
    EXPECT_EQ(room.Coins(1 - loser), loser == 1 ? 850 : 800);
    // The loser can buy another plot. If he leaves before the room has answered, his coins come back as well.
    room.GoToBuy(loser, 3);
    confirm(loser, 1);
    room.Client(loser).LeaveRoom();
    room.RunUntil([] { return false; }, 1);
    EXPECT_EQ(room.Coins(loser), 1000);
}

// A device that hangs hears of the whole purchase of somebody else in one frame, together with its own.
TEST(Houses, ArePaidForOnlyOnceAlsoIfADeviceHangs) {
    for (int framesBetween = 0; framesBetween < 4; ++framesBetween) {
        SCOPED_TRACE(framesBetween);
        HousesRoom room(2, 2);
        for (const int player : {0, 1}) room.GoToBuy(player, 0);
        const auto confirm = [&](int player) {
            room.On(player, [&](PropertyManager& houses) {
                houses.ShowBuyPopUp(houses.propertyConfigs[player]);
                houses.ConfirmPurchase();
            });
        };
        confirm(0);
        for (int i = 0; i < framesBetween; ++i) room.Step();
        confirm(1);
        for (int i = 0; i < 30; ++i) {
            room[0].RunFrames(1);
            room.Server().Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // for the service that stores the houses
        }
        EXPECT_EQ(room.Seen(0), "0:1 ");
        room.RunSeconds(1);
        EXPECT_EQ(room.Coins(1), 1000);
        EXPECT_EQ(room.Stored(1), "[]");
    }
}

TEST(Houses, StayTheirOwnersWhateverStrangersSay) {
    HousesRoom room(2, 2);
    room.GoToBuy(0, 2);
    room.Buy(0, 4);
    const auto say = [&](int house, int plot) {
        room.On(1, [&](PropertyManager& houses) {
            ViewOf(houses.gameObject)->Call("SpawnHouse", Target::All, house, plot);
        });
        room.RunSeconds(1.2);
    };
    say(7, 2);
    for (const int player : {0, 1}) EXPECT_EQ(room.Seen(player), "2:4 ") << "it is somebody's";
    say(4, 3);
    EXPECT_EQ(room.Seen(0), "2:4 ") << "too large for the plot";
    for (const int plot : {3, 4, 5}) say(1, plot);
    EXPECT_EQ(room.Seen(0), "2:4 3:1 ") << "nobody has one house on every plot";
    // A player who has replaced a house by another one may build the first one again elsewhere.
    say(2, 3);
    say(1, 4);
    for (const int player : {0, 1}) EXPECT_EQ(room.Seen(player), "2:4 3:2 4:1 ");
}

TEST(Houses, CanBeBoughtAlthoughAStrangerClaimsAllPlots) {
    HousesRoom room(2, 2);
    room.On(1, [](PropertyManager& houses) {
        for (int plot = 0; plot < int(PropertyManager::plotCount); ++plot)
            ViewOf(houses.gameObject)->Call("NoteBuyer", Target::All, plot);
    });
    room.GoToBuy(0, 3);
    room.Buy(0, 1);
    room.RunSeconds(1.5);
    EXPECT_EQ(room.Seen(1), "3:1 ");
}

TEST(Houses, CoinsThatAnotherGameHasSpentBuyNone) {
    HousesRoom room(1);
    room.GoToBuy(0, 0);
    room.On(0, [](auto&) { SpendCoinsElsewhere(); });
    room.Buy(0, 1);
    room.RunSeconds(1.5);
    EXPECT_EQ(room.Seen(0), "");
    EXPECT_EQ(room.Coins(0), 0);
    EXPECT_EQ(room.On(0, [](auto&) { return Preferences().GetInt("UnansweredHousePrice"); }), 0);
}

TEST(Houses, RiseOnClearedGround) {
    HousesRoom room(1);
    const auto wall = room.On(0, [](auto&) {
        GameObject& wall = GameObject::Create("Wall");
        wall.GetTransform().SetPosition(HousesRoom::PlotAt(1) + Vector3::Up);
        wall.AddComponent<BoxCollider>();
        auto& body = wall.AddComponent<Body>();
        body.SetKinematic(true);
        wall.AddComponent<InteractableGravyObject>().fixKinematic = true;
        return Ref<GameObject>(wall);
    });
    const auto crate = room.On(0, [](auto&) {
        GameObject& crate = GameObject::Create("Crate");
        crate.GetTransform().SetPosition(HousesRoom::PlotAt(1) + Vector3(2, 1, 0));
        crate.AddComponent<BoxCollider>();
        crate.AddComponent<Body>();
        return Ref<GameObject>(crate);
    });
    room.GoToBuy(0, 1);
    EXPECT_TRUE(wall);
    room.Buy(0, 1);
    EXPECT_FALSE(wall);
    EXPECT_GT(Vector3::Distance(crate->GetTransform().Position(), HousesRoom::PlotAt(1)), 5) << "it is moved outside";
}

// All devices must know that the buyer has removed the wall. Otherwise it would stand in the house the next evening.
TEST(Houses, TakeTheWallsOnTheirGroundAwayForTheirBuyer) {
    using namespace BrevaltCOnline;
    HousesRoom room(2, 2);
    std::vector<int> takers(2);
    for (const int player : {0, 1})
        room.On(player, [&](auto&) {
            const auto kit = BuildingManager::Instance();
            if (player == 0)
                kit->PlaceBuildingPart(kit->GetBuildingPartByName("Wall"), HousesRoom::PlotAt(1), {}, Vector3::One);
            kit->OnDestroyingBuildingPartEvent.Add(
                [&taker = takers[player]](BuildingPart* part) { taker = part->takenAwayBy.value_or(-1); });
        });
    room.GoToBuy(1, 1);
    room.Buy(1, 1);
    EXPECT_EQ(takers, std::vector(2, room.Client(1).Me().Number()));
}

// Each evening the house rises anew, mostly after the porch that its owner has built at it. The porch may also come
// from the file of a friend. What somebody has built on the empty ground meanwhile would stand in the rooms.
TEST(Houses, LeaveThePorchOfAnOwnerWhoComesBack) {
    using namespace BrevaltCOnline;
    HousesRoom room(1);
    const auto build = [&](int player, float aside) {
        auto as = room.As(player);
        const auto kit = BuildingManager::Instance();
        const Vector3 place = HousesRoom::PlotAt(4) + Vector3(aside, 0, 0);
        return Ref<BuildingPart>(kit->PlaceBuildingPart(kit->GetBuildingPartByName("Floor"), place, {}, Vector3::One));
    };
    const auto ofFriend = build(0, -5), inTheWay = build(0, 0);
    std::optional<int> taker;  // would take the part out of the builder's file for good
    room.On(0, [&](auto&) {
        BuildingManager::Instance()->OnDestroyingBuildingPartEvent.Add(
            [&](BuildingPart* part) { taker = part->takenAwayBy; });
    });
    const int owner =
        room.ComeLate([] { Realtime().Me().Set("PlayersPropertie", R"([{"plotId":4,"propertyId":3}])"); });
    const auto own = build(owner, 5), ownInside = build(owner, 2);
    room.AddPlots(owner);
    room.RunSeconds(3);
    for (const int player : {0, owner}) EXPECT_EQ(room.Seen(player), "4:3 ");
    EXPECT_TRUE(ofFriend);
    EXPECT_TRUE(own);
    EXPECT_TRUE(ownInside);
    EXPECT_FALSE(inTheWay);
    EXPECT_FALSE(taker);
}

// Otherwise a friend could shut him in or out. Everything else of others stays where it is.
TEST(Houses, LetTheirOwnersTakeWhatStandsInTheirDoor) {
    HousesRoom room(3, 3);
    room.GoToBuy(0, 1);
    room.Buy(0, 1);
    room.RunSeconds(2);
    const Vector3 door =
        room.On(0, [](auto&) { return FindComponent<HouseDoor>()->leaf->GetBounds().center.WithY(0); });
    const auto place = [&](GameObjectType type, Vector3 at) {
        const int view = room.On(1, [&](auto&) {
            auto* registry = GameObjectManager::Instance();
            return registry->SpawnNewObjectInRealtimeNetwork(type, at, {}, false, false, "")->View().Id();
        });
        room.RunSeconds(2);
        return view;
    };
    const auto thing = [&](int player, int view) {
        return room.On(player, [&](auto&) {
            return Realtime().FindView(view)->template GetComponentInChildren<InteractableGravyObject>(true);
        });
    };
    const auto mayTake = [&](int player, int view) {
        return room.On(player, [&](auto&) {
            Collider& touched = *thing(player, view)->template GetComponentInChildren<Collider>();
            return NetPlayer::Instance()->WeaponGravyGun->MayTake(touched);
        });
    };
    const int fridge = place(GameObjectType::Fridge, door + Vector3(0, 0.1f, 0.8f)),
              elsewhere = place(GameObjectType::Fridge, door + Vector3(0, 0.1f, 5));
    EXPECT_EQ((std::vector{mayTake(0, fridge), mayTake(2, fridge), mayTake(0, elsewhere)}),
              (std::vector{true, false, false}));
    // The fridge still belongs to the friend when the owner has put it aside.
    room.On(0, [&](auto&) { thing(0, fridge)->TakeOver(); });
    room.RunSeconds(1);
    EXPECT_TRUE(mayTake(1, fridge));
}

// The owner's device knows from the lobby what he owns. Plots and houses that the game doesn't know are left alone.
TEST(Houses, StandAgainWhenTheirOwnerComesIntoARoomAndStayWhenHeLeaves) {
    HousesRoom room(1);
    const int owner = room.ComeLate([] {
        Realtime().Me().Set("PlayersPropertie", R"([{"plotId":4,"propertyId":3},{"plotId":8,"propertyId":9},)"
                                                R"({"plotId":99,"propertyId":1},{"plotId":5,"propertyId":99}])");
    });
    room.AddPlots(owner);
    room.RunSeconds(2);
    for (const int player : {0, owner}) EXPECT_EQ(room.Seen(player), "4:3 8:9 ");
    EXPECT_TRUE(room.On(owner, [](PropertyManager& houses) { return houses.Owns(8); }));
    room.Client(owner).LeaveRoom();
    room.RunSeconds(1);
    const int late = room.ComeLate();
    room.AddPlots(late);
    room.RunSeconds(2);
    for (const int player : {0, late}) EXPECT_EQ(room.Seen(player), "4:3 8:9 ");
}

// When two players own houses for the same plot, the first one keeps it, also if his line breaks and he comes back.
TEST(Houses, OfWhoComesSecondRiseAMinuteAfterTheFirstHasLeft) {
    for (const bool comesBack : {false, true}) {
        SCOPED_TRACE(comesBack);
        HousesRoom room(1);
        const auto come = [&](const char* houses) {
            const int player = room.ComeLate([&] { Realtime().Me().Set("PlayersPropertie", houses); });
            room.AddPlots(player);
            room.RunSeconds(3);
            return player;
        };
        constexpr const char *firsts = R"([{"plotId":4,"propertyId":3}])",
                             *seconds = R"([{"plotId":4,"propertyId":2}])";
        const int first = come(firsts), second = come(seconds);
        for (const int player : {0, second}) EXPECT_EQ(room.Seen(player), "4:3 ");
        EXPECT_TRUE(room[second].Logged(engine::LogKind::Info, "Somebody else has your house's plot"));
        room.Client(first).Disconnect();
        room.PassSeconds(40);
        EXPECT_EQ(room.Seen(0), "4:3 ");
        if (comesBack) come(firsts);
        room.PassSeconds(40);
        for (const int player : {0, second}) EXPECT_EQ(room.Seen(player), comesBack ? "4:3 " : "4:2 ");
    }
}

}  // namespace
}  // namespace game
