#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/ModeRules.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "game/economy/OtherGame.h"
#include "game/online/BuildersRoom.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/PlotsBuilder.h"
#include "modes/roleplay/plots/RPAreaPopup.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/session/Belongings.h"
#include "player/EraseMapButton.h"
#include "player/MessageOnTheScreen.h"
#include "player/ViewController.h"
#include "support/MakersServer.h"
#include "vehicles/IVehicle.h"
#include "world/BuildingBlock.h"

namespace game {
namespace {

std::string DeviceOf(int player) { return std::string(32, char('0' + player)); }

// Players of the role-play city in front of two plots, with coins for one. Each has his own device.
class PlotsRoom : public BuildersRoom {
public:
    explicit PlotsRoom(int players, const std::function<void(int)>& prepare = {}, room_server::Settings settings = {})
        : BuildersRoom(players, GameMode::KelvaryMod, std::move(settings)) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            Platform().device.id = DeviceOf(player);
            if (prepare) prepare(player);
            Furnish(player);
        }
        RunSeconds(1);
    }
    void Furnish(int player) {
        auto as = As(player);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
        TarnwickOnline::NetCore::LastSelectedRoom().MapName = "Rp_City";
        CoinsManager::ChangeCoins(300 - *CoinsManager::coins);
        std::vector<Ref<PlotArea>> plots;
        for (int number = 0; number < 2; ++number) {
            GameObject& place = GameObject::Create("Plot_" + std::to_string(number));
            place.GetTransform().SetPosition(Middle(number));
            GameObject::Create("Buyer", &place.GetTransform()).GetTransform().SetLocalPosition({0, 0, -7});
            plots.emplace_back(MakePlot(place, number, 10));
        }
        MakePlotKeeper(GameObject::Create("City"), plots);
    }
    static Vector3 Middle(int plot) { return {plot * 16.0f, 0, 10}; }
    PlotArea& Plot(int player, int plot) {
        auto as = As(player);
        PlotArea* found = nullptr;
        PlotArea::TryGetPlotAt(Middle(plot), found);
        return *found;
    }
    void Buy(int player, int plot) {
        auto as = As(player);
        Plot(player, plot).TryBuyForCurrentPlayer();
    }
    // The plot's owner as each device knows him: a player, -1 for nobody, -2 for somebody else.
    std::vector<int> OwnersOf(int plot) {
        std::vector<int> owners;
        for (int seenBy = 0; seenBy < Players(); ++seenBy) {
            const std::string& owner = Plot(seenBy, plot)._ownerId;
            owners.push_back(-1);
            for (int player = 0; player < Players(); ++player)
                if (!owner.empty() && owner == Client(player).Me().UserId()) owners.back() = player;
            if (!owner.empty() && owners.back() < 0) owners.back() = -2;
        }
        return owners;
    }
    int Coins(int player) {
        auto as = As(player);
        return *CoinsManager::coins;
    }
    std::string Says(int player) {
        auto as = As(player);
        MessageOnTheScreen* message = MessageOnTheScreen::Instance();
        return message ? message->message->GetText() : "";
    }
};

using Owners = std::vector<int>;

TEST(Plots, AreOfferedToWhoStandsBeforeThem) {
    PlotsRoom room(2);
    const auto popup = [&](int player) {
        auto as = room.As(player);
        const RPAreaPopup* shown = RPAreaPopup::Instance();
        return shown && shown->_popup->IsShown() ? shown->_description->GetText() : "";
    };
    const auto press = [&](int player, Ref<Button> UIOffer::*button) {
        {
            auto as = room.As(player);
            (*RPAreaPopup::Instance()->_popup.*button)->OnClick();
        }
        room.RunSeconds(1);
    };
    const auto stand = [&](int player, Vector3 place) {
        {
            auto as = room.As(player);
            room.Own(player).MoveTo(place);
        }
        room.RunSeconds(0.5);
    };
    stand(0, {-10, 0, 0});
    EXPECT_EQ(popup(0), "");
    stand(0, {0, 0, 3});
    EXPECT_EQ(popup(0), "This plot is available for purchase!\n\nPrice: <color=\"green\">$200</color>");
    press(0, &UIOffer::_rejectButton);
    EXPECT_EQ(popup(0), "") << "until he comes back";
    stand(0, {-10, 0, 0});
    stand(0, {0, 0, 3});
    press(0, &UIOffer::_confirmButton);
    EXPECT_EQ(popup(0), "You can sell this plot\n\nSale price: <color=\"green\">$100</color>");
    stand(1, {1, 0, 3});
    EXPECT_TRUE(popup(1).starts_with("This plot is owned by <color=#18A4CB>")) << popup(1);

    int view = 0;
    {
        auto as = room.As(0);
        view =
            ViewOf(GameObjectManager::Instance()
                       ->SpawnNewObjectInRealtimeNetwork(GameObjectType::WhiteCar, {0, 0.2f, 3}, {}, false, false, "")
                       ->gameObject)
                ->Id();
    }
    room.RunSeconds(2);
    {
        auto as = room.As(0);
        ViewController::Instance()->ActivateCar(*Realtime().FindView(view)->GetComponentInChildren<IVehicle>(true));
    }
    room.RunSeconds(1);
    EXPECT_EQ(popup(0), "") << "he drives by";
}

// The key that sells the plot may just have been pressed for something else.
TEST(Plots, AreSoldOnlyByWhoHasSaidSoTwice) {
    PlotsRoom room(1);
    auto as = room.As(0);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    const auto sayYes = [&](double after) {
        room.RunSeconds(after);
        Input().Press(Key::F1);
        room.RunSeconds(0.1);
        Input().Release(Key::F1);
        room.RunSeconds(0.1);
        return room.OwnersOf(0).front() == 0;
    };
    const auto come = [&] {
        room.Own(0).MoveTo({-10, 0, 0});
        room.RunSeconds(0.5);
        room.Own(0).MoveTo({0, 0, 3});
    };
    come();
    EXPECT_FALSE(sayYes(0.5));
    EXPECT_TRUE(sayYes(1)) << "he buys it";
    for (double moment = 0; moment < 2; moment += 0.2) {
        come();
        EXPECT_TRUE(sayYes(moment)) << moment;
    }
    EXPECT_EQ(RPAreaPopup::Instance()->_description->GetText(),
              "Sell it, with all that stands here?\n\nSale price: <color=\"green\">$100</color>");
    EXPECT_TRUE(sayYes(0.2)) << "he has pressed twice";
    EXPECT_FALSE(sayYes(1));
    EXPECT_EQ(room.Coins(0), 200);
}

TEST(Plots, TwoWhoWantTheSameOneAgreeWhoseItIs) {
    PlotsRoom room(3);
    room.SetLine(1, 0.2);
    room.Buy(0, 0);
    room.Buy(1, 0);
    room.RunSeconds(4);
    EXPECT_EQ(room.OwnersOf(0), Owners({0, 0, 0}));
    EXPECT_EQ(room.Coins(0), 100);
    EXPECT_EQ(room.Coins(1), 300) << "who came too late pays nothing";

    // The player has a plot, so he can't buy another. For selling it he gets half of the price back.
    room.Buy(0, 1);
    room.RunSeconds(1);
    EXPECT_EQ(room.Says(0), "First sell your old plot");
    EXPECT_EQ(room.OwnersOf(1), Owners({-1, -1, -1}));
    room.Buy(0, 0);
    room.RunSeconds(1);
    EXPECT_EQ(room.OwnersOf(0), Owners({-1, -1, -1}));
    EXPECT_EQ(room.Coins(0), 200);
}

TEST(Plots, CoinsThatAnotherGameHasSpentBuyNone) {
    PlotsRoom room(2);
    {
        auto as = room.As(0);
        SpendCoinsElsewhere();
    }
    room.Buy(0, 0);
    room.RunSeconds(1);
    EXPECT_EQ(room.OwnersOf(0), (Owners{-1, -1}));
    EXPECT_EQ(room.Coins(0), 0);
    room.Buy(1, 0);
    room.RunSeconds(1);
    EXPECT_EQ(room.OwnersOf(0), (Owners{1, 1}));
    EXPECT_EQ(room.Coins(1), 100);
}

TEST(Plots, ASlowLineCostsNeitherCoinsNorPlot) {
    PlotsRoom room(2);
    room.SetLine(1, 2.5);  // seconds each way
    room.Buy(1, 0);
    room.RunSeconds(4);
    EXPECT_EQ(room.Coins(1), 300);
    room.RunSeconds(6);
    EXPECT_EQ(room.OwnersOf(0), Owners({1, 1})) << "it is his all the same";
    EXPECT_EQ(room.Coins(1), 100);
}

// --- What stands on a plot ---

struct Placed {
    GameObjectType type;
    Vector3 place;
    float yaw, size;
};
const std::vector<Placed> house{{GameObjectType::FloorWooden, {0, 0, 10}, 0, 1},
                                {GameObjectType::BaseWallWooden, {0, 0.2f, 8}, 180, 1},
                                {GameObjectType::Cube, {3, 0, 12}, 0, 2},
                                {GameObjectType::Fridge, {1, 0.3f, 11}, 90, 1.5f}};

class BuiltPlot : public PlotsRoom {
public:
    using PlotsRoom::PlotsRoom;
    // The next evening: the owner's device has what was stored on it the evening before.
    BuiltPlot(int players, int owner, const std::string& stored, room_server::Settings settings = {})
        : PlotsRoom(
              players,
              [&](int player) {
                  if (player == owner) Files::Write(Files::Root() / "LandRegistry.json", stored);
              },
              std::move(settings)) {}

    void Build(int player, const std::vector<Placed>& things) {
        auto as = As(player);
        GameObjectManager& registry = *GameObjectManager::Instance();
        for (const auto& [type, place, yaw, size] : things) {
            const Task<GameObject*> original = registry.ConvertEnumToPrefab(type);
            RunUntil([&] { return original.IsDone(); });
            const Task<GameObject*> made = registry.SpawnNewObject(Ref<GameObject>(original.Result()), place,
                                                                   Quaternion::Euler(0, yaw, 0), false, false);
            RunUntil([&] { return made.IsDone(); });
            made.Result()->GetTransform().SetLocalScale(Vector3::One * size);
            if (auto* block = made.Result()->GetComponent<BuildingBlock>())
                CustomGameplayTools::InvokeActionForAllGameTypes("RestoreBlock", block, {"Block", 1, 0, 0, 1, size});
        }
        const auto kit = BrevaltCOnline::BuildingManager::Instance();
        if (things.size() > 3)
            kit->PlaceBuildingPart(kit->m_BuildingPartReferences.front().Get(), {-3, 0, 12}, {0, 90, 0}, Vector3::One);
        RunSeconds(1);
    }
    // Returns what stands on the first plot, as this player sees it.
    std::vector<std::string> OnPlot(int player) {
        auto as = As(player);
        std::vector<std::string> things;
        for (const SaveObject* save : FindComponents<SaveObject>()) {
            const Transform& place = save->transform;
            if (!Plot(player, 0).ContainsPosition(place.Position())) continue;
            things.push_back(Format("{0} at {1:0.0} {2:0.0}, {3:0} degrees, size {4:0.0}", NameOf(save->gameObjectType),
                                    place.Position().x, place.Position().z, place.EulerAngles().y,
                                    place.LocalScale().x));
            const auto* block = save->GetComponent<BuildingBlock>();
            if (block && block->blockMesh->materials.front()->color == Color(1, 0, 0)) things.back() += ", red";
            const auto* part = save->GetComponent<BuildingComponent>();
            if (part && !part->buildingInstalled) things.pop_back();  // a player is still looking for a place for it
        }
        for (const auto* part : FindComponents<BrevaltCOnline::BuildingPart>())
            if (Plot(player, 0).ContainsPosition(part->transform.Position()))
                things.push_back(
                    Format("{0}, {1:0} degrees", part->m_GeneralSettings.m_Name, part->transform.EulerAngles().y));
        std::ranges::sort(things);
        return things;
    }
    std::string Stored(int player) {
        auto as = As(player);
        return Files::Read(Files::Root() / "LandRegistry.json").value_or("");
    }
    // Returns what is stored on the player's device afterwards.
    std::string GoHome(int player) {
        {
            auto as = As(player);
            TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
        }
        RunSeconds(1);
        return Stored(player);
    }
};

TEST(Plots, StandTomorrowAsTheirOwnerLeftThem) {
    enum class Way { Menu, Window, CutLine };
    for (const Way way : {Way::Menu, Way::Window, Way::CutLine}) {
        SCOPED_TRACE(int(way));
        std::string stored;
        std::vector<std::string> built;
        {
            BuiltPlot today(2);
            today.Buy(1, 0);
            today.RunSeconds(1);
            today.Build(1, house);
            built = today.OnPlot(1);
            ASSERT_EQ(built.size(), house.size() + 1);
            EXPECT_EQ(today.OnPlot(0), built);
            if (way == Way::CutLine) today.RunSeconds(30);
            {
                auto as = today.As(1);
                if (way == Way::Menu) TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
                if (way == Way::Window) World::Current().Quit();
                if (way == Way::CutLine) Realtime().Disconnect();
            }
            today.RunSeconds(3);
            EXPECT_EQ(today.OnPlot(0), std::vector<std::string>()) << "his things go with him";
            EXPECT_EQ(today.Plot(0, 0)._ownerId, "");
            stored = today.Stored(1);
        }
        // The owner may have copied his data folder to a computer on which he had played before, which has another id.
        const int owner = way == Way::Window ? 2 : 1;
        BuiltPlot tomorrow(3, owner, stored);
        tomorrow.RunSeconds(3);
        for (int player = 0; player < 3; ++player) EXPECT_EQ(tomorrow.OnPlot(player), built) << player;
        EXPECT_EQ(tomorrow.OwnersOf(0), Owners({owner, owner, owner}));
        EXPECT_EQ(tomorrow.Coins(owner), 300) << "he has paid for it";
    }
}

TEST(Plots, StayStoredWithWhatAFullRoomRefusesToTake) {
    std::string stored;
    {
        BuiltPlot today(1);
        today.Buy(0, 0);
        today.RunSeconds(1);
        today.Build(0, house);
        stored = today.GoHome(0);
    }
    room_server::Settings full;
    full.limits.objects = 12;  // a quarter of it for one address
    BuiltPlot tomorrow(1, 0, stored, full);
    tomorrow.RunSeconds(3);
    EXPECT_LT(tomorrow.OnPlot(0).size(), house.size());
    EXPECT_EQ(tomorrow.GoHome(0), stored);
}

TEST(Plots, StandTomorrowWithoutTheWallsWhoseFloorTheirOwnerTookAway) {
    std::string stored;
    {
        BuiltPlot today(2);
        today.Buy(1, 0);
        today.RunSeconds(1);
        const auto kit = [&] {
            auto as = today.As(1);
            return BrevaltCOnline::BuildingManager::Instance();
        }();
        const std::pair<const char*, Vector3> parts[] = {
            {"Floor", {0, 0, 10}}, {"Wall", {0, 0.2f, 12}}, {"Fence", {0, 0, 6}}};
        for (const auto& [name, place] : parts) {
            auto as = today.As(1);
            kit->PlaceBuildingPart(kit->GetBuildingPartByName(name), place, {}, Vector3::One);
        }
        today.RunSeconds(8);
        {
            auto as = today.As(1);
            for (const auto& part : std::vector(kit->RegisteredBuildingParts()))
                if (part->m_GeneralSettings.m_Name == "Floor") kit->DestroyBuildingPart(part.Get());
        }
        today.RunSeconds(2);
        stored = today.GoHome(1);
    }
    BuiltPlot tomorrow(2, 1, stored);
    tomorrow.RunSeconds(4);
    EXPECT_EQ(tomorrow.OnPlot(0), std::vector<std::string>{"Fence, 0 degrees"});
}

// The wall has replaced an older one, so it comes after the floor in the file.
TEST(Plots, LoseTomorrowTheFloorWhoseNewWallIsTakenAway) {
    const auto kit = [] { return BrevaltCOnline::BuildingManager::Instance(); };
    std::string stored;
    {
        BuiltPlot today(1);
        today.Buy(0, 0);
        today.RunSeconds(1);
        for (const auto& [name, height] : {std::pair("Floor", 3.0f), {"Wall", 0.0f}})
            kit()->PlaceBuildingPart(kit()->GetBuildingPartByName(name), {0, height, 10}, {}, Vector3::One);
        today.RunSeconds(8);
        stored = today.GoHome(0);
    }
    BuiltPlot tomorrow(1, 0, stored);
    tomorrow.RunSeconds(4);
    ASSERT_EQ(tomorrow.OnPlot(0).size(), 2u);
    for (const auto& part : std::vector(kit()->RegisteredBuildingParts()))
        if (part->m_GeneralSettings.m_Name == "Wall") kit()->DestroyBuildingPart(part.Get());
    tomorrow.RunSeconds(8);
    EXPECT_EQ(tomorrow.OnPlot(0), std::vector<std::string>());
}

// Taking another profession clears the map in the same way.
TEST(Plots, KeepAllThatTheirOwnerHasPutThereWhenHeClearsTheMap) {
    using enum GameObjectType;
    std::string stored;
    std::vector<std::string> built;
    {
        BuiltPlot today(2);
        today.Buy(1, 0);
        today.RunSeconds(1);
        today.Build(1, {{WhiteCar, {-3, 0.3f, 10}, 0, 1}, {Mortar, {1, 0.3f, 8}, 0, 1}, {Fridge, {3, 0.3f, 12}, 0, 1}});
        today.RunSeconds(3);
        built = today.OnPlot(0);
        ASSERT_EQ(built.size(), 3u);
        today.Build(1, {{Fridge, {-20, 0.3f, 0}, 0, 1}});
        {
            auto as = today.As(1);
            FindComponent<EraseMapButton>(true)->EraseInstant();
        }
        today.RunSeconds(3);
        EXPECT_EQ(today.OnPlot(0), built);
        {
            auto as = today.As(1);
            const auto left = FindComponents<SaveObject>();
            EXPECT_EQ(left.size(), 3u) << "what stands elsewhere goes";
            EXPECT_EQ(std::ranges::count_if(
                          left, [](const auto* thing) { return ModeRules::Current().MayRemove(thing->gameObject); }),
                      2)
                << "the tool gun removes cars and bombs, but no furniture";
        }
        stored = today.GoHome(1);
    }
    BuiltPlot tomorrow(2, 1, stored);
    tomorrow.RunSeconds(4);
    EXPECT_EQ(tomorrow.OnPlot(0), built);
}

TEST(Plots, ALeaversCarGoesOnceNobodyDrivesIt) {
    BuiltPlot room(3);
    const int view = room.Place(0, GameObjectType::WhiteCar, {-6, 0, 4});
    ASSERT_TRUE(view);
    room.Build(0, {{GameObjectType::Fridge, {-20, 0.3f, 0}, 0, 1}});
    const auto drive = [&](bool on) {
        {
            auto as = room.As(2);
            ViewController* eyes = ViewController::Instance();
            on ? eyes->ActivateCar(*Realtime().FindView(view)->GetComponentInChildren<IVehicle>(true))
               : eyes->ActivateCharacter(false);
        }
        room.RunSeconds(2);
    };
    const auto things = [&](int player) {
        auto as = room.As(player);
        return FindComponents<SaveObject>().size();
    };
    drive(true);
    {
        auto as = room.As(0);
        TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
    }
    room.RunSeconds(3);
    for (int player : {1, 2}) EXPECT_EQ(things(player), 1u) << player;
    {
        auto as = room.As(2);
        const IVehicle* car = Realtime().FindView(view)->GetComponentInChildren<IVehicle>(true);
        EXPECT_TRUE(car && car->Active) << "he drives on";
    }
    drive(false);
    for (int player : {1, 2}) EXPECT_EQ(things(player), 0u) << player;
}

// The furniture gives way like everything else that its owner has placed, even beyond the border of the plot.
TEST(Plots, HaveTheirFurnitureBackInItsPlaceAfterTheirOwnerHasRunIntoIt) {
    BuiltPlot room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const Vector3 place = PlotsRoom::Middle(0) + Vector3(0, 0, 4);
    room.Build(0, {{GameObjectType::ShopChair, place, 90, 1}});
    room.RunSeconds(6);
    const std::vector<std::string> arranged = room.OnPlot(0);
    if (auto as = room.As(0); true) {
        room.Own(0).MoveTo(place + Vector3(0, 0.1f, -1.5f));
        room.Own(0).LookAlong(Quaternion::Identity);
        Input().Press(Key::W);
    }
    room.RunSeconds(2);
    EXPECT_TRUE(room.OnPlot(0).empty());
    BuiltPlot tomorrow(1, 0, room.GoHome(0));
    tomorrow.RunSeconds(3);
    EXPECT_EQ(tomorrow.OnPlot(0), arranged);
}

TEST(Plots, KeepWhatWasPushedAsideWhenSomethingElseIsPutInItsPlace) {
    BuiltPlot room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const Vector3 place = PlotsRoom::Middle(0);
    room.Build(0, {{GameObjectType::ShopChair, place, 90, 1}});
    room.RunSeconds(6);
    if (auto as = room.As(0); true) FindComponent<SaveObject>()->transform.SetPosition(place + Vector3(2, 0, 0));
    room.RunSeconds(1);
    room.Build(0, {{GameObjectType::Fridge, place, 0, 1}});
    room.RunSeconds(1);
    const std::vector<std::string> arranged = room.OnPlot(0);
    BuiltPlot tomorrow(1, 0, room.GoHome(0));
    tomorrow.RunSeconds(3);
    EXPECT_EQ(tomorrow.OnPlot(0), arranged);
}

// The record of a plot doesn't contain parts that were glued on. The next evening they are gone, but not what they were
// glued onto.
TEST(Plots, KeepAPlatformWithWhateverWasGluedOntoIt) {
    using enum GameObjectType;
    for (const GameObjectType platform : {PlatformCar, PlatformPlane}) {
        SCOPED_TRACE(std::string(NameOf(platform)));
        std::string stored;
        std::vector<std::string> built;
        {
            BuiltPlot today(1);
            today.Buy(0, 0);
            const int vehicle = today.Place(0, platform, {0, 0, 10});
            ASSERT_TRUE(vehicle);
            for (const auto type : {ToiletHelicopter, ToiletUfo, ToiletAstroDuchess, Ufo, Yanarbee, Crabplane}) {
                const int monster = today.Place(0, type, {-9, 0, 4});
                ASSERT_TRUE(monster) << NameOf(type);
                {
                    auto as = today.As(0);
                    auto& car = *Realtime().FindView(vehicle)->GetComponentInChildren<IVehicle>();
                    GameObject& flyer = today.Thing(0, monster)->gameObject;
                    flyer.GetTransform().SetPosition(today.PlaceOf(0, vehicle) + Vector3::Up * 2);
                    GameObjectManager::ConnectPropsToPlatform(car, flyer);
                }
                today.RunSeconds(0.5);
                ASSERT_FALSE(today.Thing(0, monster)) << NameOf(type);
            }
            today.RunSeconds(8);
            built = today.OnPlot(0);
            ASSERT_EQ(built.size(), 1u);
            stored = today.Stored(0);
        }
        BuiltPlot tomorrow(1, 0, stored);
        tomorrow.RunSeconds(4);
        EXPECT_EQ(tomorrow.OnPlot(0), built);
    }
}

TEST(Plots, StandOnceWhenTheirOwnerIsBackBeforeHeWasMissed) {
    BuiltPlot room(2);
    room.Buy(1, 0);
    room.RunSeconds(1);
    room.Build(1, house);
    room.RunSeconds(6);
    const int back = room.ComeLate();
    const auto share = [&] {
        auto as = room.As(back);
        Platform().device.id = DeviceOf(1);
        Files::Write(Files::Root() / "LandRegistry.json", room.Stored(1));
    };
    share();
    room.Furnish(back);
    room.RunSeconds(4);
    EXPECT_EQ(room.OnPlot(0), room.OnPlot(1));
    // The newcomer may also be a second game of the same player, who goes on building in the first one and closes it.
    room.Build(1, {{GameObjectType::Fridge, {3.5f, 0, 7}, 0, 1}});
    room.RunSeconds(6);
    share();
    const auto built = room.OnPlot(1);
    EXPECT_EQ(built.size(), house.size() + 2);
    {
        auto as = room.As(1);
        Realtime().Disconnect();
    }
    room.RunSeconds(5);
    EXPECT_EQ(room.OnPlot(0), built);
    EXPECT_EQ(room.Plot(0, 0)._ownerId, room.Client(back).Me().UserId());
}

// Otherwise the player would build on the sold plot in the other game, and lose that by the next day.
TEST(Plots, SoldInOneGameAreFreeInAnotherOfTheSamePlayer) {
    BuiltPlot room(2);
    room.Buy(1, 0);
    room.RunSeconds(1);
    const int waiting = room.ComeLate();
    {
        auto as = room.As(1);
        const Files::Path data = Files::Root();
        auto asWaiting = room.As(waiting);
        Platform().device.id = DeviceOf(1);
        Files::SetRoot(data);
    }
    room.Furnish(waiting);
    room.RunSeconds(4);
    room.Buy(1, 0);  // sells it
    room.RunSeconds(4);
    EXPECT_EQ(room.OwnersOf(0), Owners({-1, -1, -1}));
}

TEST(Plots, GoOnWhenTheHostLeaves) {
    BuiltPlot room(3);
    room.Buy(0, 1);
    room.Buy(1, 0);
    room.RunSeconds(1);
    room.Build(1, house);
    room.Build(0, {{GameObjectType::Fridge, {16, 0, 10}, 0, 1}, {GameObjectType::Bus, {-14, 0, 20}, 0, 1}});
    const auto built = room.OnPlot(1);
    {
        auto as = room.As(0);
        TarnwickOnline::NetCore::Instance()->ExitOnlineSessionToMainMenu();
    }
    room.RunSeconds(3);
    const int late = room.ComeLate();
    {
        auto as = room.As(late);
        Platform().device.id = "late";
    }
    room.Furnish(late);
    room.RunSeconds(3);
    for (const int player : {1, 2, late}) {
        SCOPED_TRACE(player);
        EXPECT_EQ(room.OnPlot(player), built);
        EXPECT_EQ(room.Plot(player, 0)._ownerId, room.Client(1).Me().UserId());
        EXPECT_EQ(room.Plot(player, 1)._ownerId, "");
        auto as = room.As(player);
        std::vector<GameObjectType> others;
        for (const SaveObject* save : FindComponents<SaveObject>())
            if (!room.Plot(player, 0).ContainsPosition(save->transform.Position()))
                others.push_back(save->gameObjectType);
        EXPECT_EQ(others, std::vector{GameObjectType::Bus}) << "public transport stays";
    }
}

TEST(Plots, AreSavedWheneverSomethingHasChangedOnThem) {
    BuiltPlot room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const auto stored = [&](GameObjectType type) {
        auto as = room.As(0);
        return room.Stored(0).find("\\\"type\\\":\\\"" + std::string(NameOf(type))) != std::string::npos;
    };
    // The plot of a player who builds without a pause is saved after half a minute at the latest.
    for (int i = 0; i < 8; ++i) {
        room.Build(0, {{GameObjectType::Fridge, {-4.0f + float(i), 0, 13}, 0, 1}});
        EXPECT_FALSE(stored(GameObjectType::Fridge)) << i;
        room.RunSeconds(3);
    }
    room.RunSeconds(2);
    EXPECT_TRUE(stored(GameObjectType::Fridge));
    // Things that are carried away or erased are no longer stored.
    {
        auto as = room.As(0);
        bool carried = false;
        for (SaveObject* save : FindComponents<SaveObject>())
            if (std::exchange(carried, true)) {
                Destroy(save->gameObject);
            } else {
                PlotAreaSaveManager::MovedByPlayer(save->gameObject);
                save->transform.SetPosition({0, 0, -10});
            }
    }
    room.RunSeconds(7);
    EXPECT_FALSE(stored(GameObjectType::Fridge));
}

// The same player has a second window open, in another room. There the fridge, which he had lifted, falls to the floor.
TEST(Plots, AreLeftToTheOtherGameOfTheirOwnerWhereNothingChanges) {
    std::string stored;
    {
        BuiltPlot today(1);
        today.Buy(0, 0);
        today.Build(0, house);
        {
            auto as = today.As(0);
            for (const SaveObject* save : FindComponents<SaveObject>())
                if (save->gameObjectType == GameObjectType::Fridge)
                    save->transform.SetPosition(save->transform.Position() + Vector3::Up * 0.3f);
        }
        stored = today.GoHome(0);
    }
    BuiltPlot idle(2, 0, stored);
    idle.RunSeconds(4);
    ASSERT_EQ(idle.OnPlot(0).size(), house.size() + 1);
    const std::string others = stored + " ";
    {
        auto as = idle.As(0);
        Files::Write(Files::Root() / "LandRegistry.json", others);
        World::Current().SetFocused(false);
    }
    idle.RunSeconds(10);
    EXPECT_EQ(idle.GoHome(0), others);
}

TEST(Plots, AreNeverReplacedByOthers) {
    std::string stored;
    {
        BuiltPlot today(1);
        today.Buy(0, 0);
        today.Build(0, house);
        today.RunSeconds(6);
        stored = today.Stored(0);
    }
    // In this room the plot belongs to a player who was there before.
    {
        BuiltPlot taken(1);
        taken.Buy(0, 0);
        taken.RunSeconds(1);
        const int late = taken.ComeLate();
        {
            auto as = taken.As(late);
            Platform().device.id = DeviceOf(0);
            Files::Write(Files::Root() / "LandRegistry.json", stored);
            auto other = taken.As(0);
            Platform().device.id = "another device";
            UserAndPlots::Change("OccupiedPlotAreas", [](auto& all) { all.front().userId = VeltroServer::ShownId(); });
        }
        taken.Settle();
        taken.Furnish(late);
        taken.RunSeconds(4);
        EXPECT_TRUE(taken.Says(late).starts_with("Your plot belongs to somebody else in this room."));
        EXPECT_TRUE(taken.OnPlot(late).empty());
        taken.Buy(late, 1);
        taken.RunSeconds(1);
        EXPECT_EQ(taken.Says(late), "First sell your old plot");
        EXPECT_EQ(taken.Coins(late), 300);
        EXPECT_EQ(taken.Stored(late), stored);
    }
    // Here one thing of the stored plot cannot be built. The player is told so, and what is stored stays.
    std::string unknown = stored;
    unknown.replace(unknown.find("Fridge"), 6, "Gone42");
    BuiltPlot partial(1, 0, unknown);
    partial.RunSeconds(3);
    EXPECT_EQ(partial.OnPlot(0).size(), house.size());
    EXPECT_TRUE(partial.Says(0).starts_with("Not everything on your plot could be built."));
    partial.Build(0, {{GameObjectType::Fridge, {0, 0, 13}, 0, 1}});
    partial.RunSeconds(8);
    EXPECT_EQ(partial.Stored(0), unknown);
}

TEST(Plots, AreFreeAgainWhenTheirOwnerAndTheHostLeaveTogether) {
    PlotsRoom room(3);
    room.Buy(1, 0);
    room.RunSeconds(1);
    room.SetLine(0, 2);  // the host never hears that the owner leaves
    for (const int leaver : {1, 0}) {
        room.Client(leaver).Disconnect();
        room.RunSeconds(1);
    }
    room.RunSeconds(3);
    const int late = room.ComeLate();
    room.Furnish(late);
    room.RunSeconds(1);
    room.Buy(late, 0);
    room.RunSeconds(1);
    for (const int player : {2, late}) EXPECT_EQ(room.Plot(player, 0)._ownerId, room.Client(late).Me().UserId());
}

TEST(Plots, BelongToWhoPaidWhateverStrangersWrite) {
    PlotsRoom room(3);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const std::string owner = room.Client(0).Me().UserId(), stranger = room.Client(1).Me().UserId();
    const auto list = [&] { return room.Client(2).CurrentRoom()->Get<std::string>("OccupiedPlotAreas"); };
    const std::string listed = list();
    EXPECT_NE(listed.find("[0]"), listed.npos);
    for (const engine::ValueTable& claim :
         {engine::ValueTable{{"PlotAreaOwner_0", stranger}, {"PlotAreaOwnerName_0", "me"}},
          {{"PlotAreaOwner_0", ""}, {"PlotAreaOwnerName_0", ""}},
          {{"PlotAreaOwnerName_0", "a fool"}},
          {{"PlotAreaOwner_1", owner}},  // with a second plot the owner could buy none
          {{"PlotAreaOwnerName_1", "a fool"}},
          {{"OccupiedPlotAreas", "[]"}}}) {
        room.Client(1).CurrentRoom()->SetProperties(claim);
        room.RunSeconds(3);
        EXPECT_EQ(room.OwnersOf(0), Owners({0, 0, 0}));
        EXPECT_EQ(room.OwnersOf(1), Owners({-1, -1, -1}));
        EXPECT_EQ(room.Plot(2, 0)._ownerName, room.Plot(0, 0)._ownerName);
        EXPECT_EQ(list(), listed);
    }
    // Once the owner has left, anybody can buy the plot.
    room.Client(0).Disconnect();
    room.RunSeconds(2);
    room.Buy(1, 0);
    room.RunSeconds(1);
    EXPECT_EQ(room.Plot(2, 0)._ownerId, stranger);
}

TEST(Plots, AreNotTheirsWhoOnlySoundLikeTheOwner) {
    PlotsRoom room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const std::string owner = room.Client(0).Me().UserId(), alike = owner + ":9";
    const int stranger = room.ComeLate([&] { Realtime().settings.userId = alike; });
    room.Furnish(stranger);
    room.RunSeconds(1);
    for (const int player : {0, stranger}) {
        auto as = room.As(player);
        EXPECT_TRUE(PlotArea::CanBuildAt(room.Middle(0), owner)) << player;
        EXPECT_FALSE(PlotArea::CanBuildAt(room.Middle(0), alike)) << player;
    }
    // A player who sells his plot can buy the next one at once, but nobody has two.
    room.Buy(0, 0);
    room.Buy(0, 1);
    room.RunSeconds(1);
    EXPECT_EQ(room.OwnersOf(0), Owners({-1, -1}));
    EXPECT_EQ(room.OwnersOf(1), Owners({0, 0}));
    room.Client(0).CurrentRoom()->SetProperties({{"PlotAreaOwner_0", owner}, {"PlotAreaOwnerName_0", "greedy"}});
    room.RunSeconds(1);
    EXPECT_EQ(room.OwnersOf(0), Owners({-1, -1}));
    room.Client(stranger).LeaveRoom();
    room.RunSeconds(1);
    auto as = room.As(0);
    EXPECT_TRUE(PlotArea::IsSamePlayerId(owner, alike)) << "another connection of his";
}

// The strangers ask honest devices to destroy the buildings, or take control of them.
TEST(Plots, StandAgainTomorrowWhateverStrangersTearDown) {
    BuiltPlot room(3);
    room.Buy(1, 0);
    room.RunSeconds(1);
    room.Build(1, house);
    room.RunSeconds(6);
    const auto built = room.OnPlot(1);
    {
        auto as = room.As(2);
        for (auto* shell : FindComponents<RealtimeAssetBundleHandler>())
            if (shell->GetComponentInChildren<BuildingComponent>()) shell->View().Call("DestroyMe", Target::All);
        for (auto* part : FindComponents<BrevaltCOnline::BuildingPart>())
            if (NetworkView* view = ViewOf(part->gameObject)) view->Call("Demolish", Target::All);
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.OnPlot(1), built);
    const std::string stored = room.Stored(1);
    {
        auto as = room.As(2);
        for (auto* shell : FindComponents<RealtimeAssetBundleHandler>()) shell->View().TakeOwnership();
    }
    room.RunSeconds(1);
    {
        auto as = room.As(2);
        for (auto* shell : FindComponents<RealtimeAssetBundleHandler>())
            if (shell->View().IsMine()) Realtime().DestroyForAll(shell->gameObject);
    }
    room.RunSeconds(8);
    EXPECT_LT(room.OnPlot(1).size(), built.size());
    const auto count = [](const std::string& text) {
        size_t found = 0;
        for (size_t at = 0; (at = text.find("\\\"type\\\"", at)) != text.npos; ++at) ++found;
        return found;
    };
    EXPECT_EQ(count(room.Stored(1)), count(stored));
    EXPECT_EQ(count(stored), house.size() + 1);
}

TEST(Plots, StandTomorrowWithTheFloorThatFellAsAGuestTookHisWallAway) {
    std::string stored;
    {
        BuiltPlot today(2);
        today.Buy(1, 0);
        today.RunSeconds(1);
        const auto build = [&](int player, const char* name, Vector3 place) {
            auto as = today.As(player);
            const auto kit = BrevaltCOnline::BuildingManager::Instance();
            return kit->PlaceBuildingPart(kit->GetBuildingPartByName(name), place, {0, 90, 0}, Vector3::One);
        };
        build(1, "Floor", {3.8f, 3.2f, 10});  // this floor reaches over the border, and nothing holds it
        today.RunSeconds(8);
        auto* wall = build(0, "Wall", {5.4f, 0.2f, 10});
        today.RunSeconds(1);
        {
            auto as = today.As(0);
            BrevaltCOnline::BuildingManager::Instance()->DestroyBuildingPart(wall);
        }
        today.RunSeconds(8);
        stored = today.GoHome(1);
    }
    BuiltPlot tomorrow(2, 1, stored);
    tomorrow.RunSeconds(4);
    EXPECT_EQ(tomorrow.OnPlot(0), std::vector<std::string>{"Floor, 90 degrees"});
}

// Only changes that the owner himself makes last.
TEST(Plots, StandTomorrowAsTheirOwnerBuiltThemWhoeverSpoilsThem) {
    constexpr int host = 0, owner = 1, guest = 2;
    enum class Does { CarriesOff, BlowsUp, Removes };
    struct Case {
        int who;
        Does what;
        bool fillsAgain;  // the owner then puts something else in the same place
        std::vector<GameObjectType> tomorrow;
    };
    using enum GameObjectType;
    const Vector3 place{1, 0.1f, 11};
    for (const Case& given :
         {Case{guest, Does::CarriesOff, false, {Barrel, Fridge}},
          Case{guest, Does::CarriesOff, true, {Barrel, Cabinet}}, Case{guest, Does::BlowsUp, false, {Barrel, Fridge}},
          Case{host, Does::Removes, false, {Barrel, Fridge}}, Case{host, Does::Removes, true, {Barrel, Cabinet}},
          Case{owner, Does::CarriesOff, false, {Barrel}}, Case{owner, Does::Removes, false, {Barrel}}}) {
        SCOPED_TRACE(std::to_string(given.who) + " " + std::to_string(int(given.what)));
        std::string stored;
        {
            BuiltPlot today(3);
            today.Buy(owner, 0);
            today.RunSeconds(1);
            today.Build(owner, {{Barrel, {-4, 0.1f, 8}, 0, 1}, {Fridge, place, 0, 1}});
            today.RunSeconds(8);
            const auto fridge = [&]() -> InteractableGravyObject* {
                for (auto* save : FindComponents<SaveObject>())
                    if (save->gameObjectType == Fridge) return save->GetComponent<InteractableGravyObject>();
                return nullptr;
            };
            {
                auto as = today.As(given.who);
                InteractableGravyObject& thing = *fridge();
                if (given.what == Does::CarriesOff) {
                    thing.TakeOver();
                    thing.SetHolded(true);
                } else if (given.what == Does::Removes) {
                    TakeAway(thing.gameObject);
                }
            }
            today.RunSeconds(1);
            if (given.what == Does::CarriesOff) {
                auto as = today.As(given.who);
                fridge()->transform.SetPosition({-12, 0.1f, 0});
                fridge()->SetHolded(false);
            } else if (given.what == Does::BlowsUp) {  // the blast reaches the fridge on its owner's device
                auto as = today.As(owner);
                fridge()->AddForceToRigidbody({-9, 6, -9}, ForceMode::VelocityChange);
            }
            today.RunSeconds(2);
            if (given.fillsAgain) today.Build(owner, {{Cabinet, place, 0, 1}});
            today.RunSeconds(7);
            stored = today.GoHome(owner);
        }
        BuiltPlot tomorrow(2, owner, stored);
        tomorrow.RunSeconds(4);
        auto as = tomorrow.As(owner);
        std::vector<GameObjectType> things;
        for (const SaveObject* save : FindComponents<SaveObject>()) {
            things.push_back(save->gameObjectType);
            if (things.back() == Fridge) {
                EXPECT_LT(Vector3::Distance(save->transform.Position(), place), 0.3f);
            }
        }
        std::ranges::sort(things, {}, [](GameObjectType type) { return NameOf(type); });
        EXPECT_EQ(things, given.tomorrow);
    }
}

TEST(Plots, HaveTomorrowOnlyTheLastOfWhatStoodInOnePlace) {
    constexpr int owner = 0, guest = 1;
    std::string stored;
    {
        BuiltPlot today(2);
        today.Buy(owner, 0);
        today.RunSeconds(1);
        for (int i = 0; i < 5; ++i) {
            today.Build(owner, {{GameObjectType::Fridge, {1, 0.1f, 11}, 0, 1}});
            {
                auto as = today.As(guest);
                auto* fridge = FindComponent<SaveObject>()->GetComponent<InteractableGravyObject>();
                fridge->TakeOver();
                today.RunSeconds(0.5);
                Remove(fridge->gameObject);
            }
            today.RunSeconds(1);
        }
        today.RunSeconds(8);
        EXPECT_EQ(today.OnPlot(owner).size(), 0u);
        stored = today.Stored(owner);
    }
    BuiltPlot tomorrow(2, owner, stored);
    tomorrow.RunSeconds(4);
    EXPECT_EQ(tomorrow.OnPlot(owner).size(), 1u);
}

// Of two players who own the same plot the second one has to wait. A player who only lost his line comes back to his
// plot. If both are games of one player, the second one finds what was built in the first.
TEST(Plots, RiseAMinuteAfterTheOtherOwnerHasLeft) {
    std::string bought, built;
    {
        BuiltPlot today(1);
        today.Buy(0, 0);
        today.RunSeconds(1);
        bought = today.Stored(0);
        today.Build(0, house);
        today.RunSeconds(6);
        built = today.Stored(0);
    }
    BuiltPlot room(2);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const int second = room.ComeLate();
    const auto store = [&](std::string plot) {
        auto as = room.As(second);
        Platform().device.id = "device of the second";
        const std::string before = DeviceOf(0);
        for (size_t at; (at = plot.find(before)) != plot.npos;) plot.replace(at, before.size(), Platform().device.id);
        Files::Write(Files::Root() / "LandRegistry.json", plot);
    };
    store(bought);
    room.Furnish(second);
    room.RunSeconds(4);
    EXPECT_TRUE(room[second].Logged(LogKind::Info, "told the player: Your plot belongs to somebody else in this room."))
        << "above the window in which he chooses his role";
    store(built);
    room.Client(0).Disconnect();
    room.PassSeconds(50);
    EXPECT_TRUE(room.OnPlot(1).empty());
    room.PassSeconds(20);
    EXPECT_EQ(room.OnPlot(1).size(), house.size() + 1);
    EXPECT_EQ(room.Plot(1, 0)._ownerId, room.Client(second).Me().UserId());
}

TEST(Plots, KeepOthersFromBuildingAndMonstersAway) {
    BuiltPlot room(2);
    room.Buy(0, 0);
    room.RunSeconds(1);
    const auto build = [&](int player, Vector3 place) {
        room.Select(player, GameObjectType::BaseWallWooden);
        room.LookAt(player, place);
        room.RunSeconds(1.5);
        room.Fire(player);
        room.RunSeconds(1);
    };
    build(1, {3, 0, 8});
    EXPECT_EQ(room.Says(1), "You can build only on your plot.");
    EXPECT_TRUE(room.OnPlot(0).empty());
    build(0, {-2, 0, 8});
    EXPECT_EQ(room.OnPlot(1).size(), 1u);
    // An actor that comes onto the plot is put beside it again.
    room.Build(1, {{GameObjectType::CameraMan, {-9, 0, 10}, 0, 1}});
    auto as = room.As(1);
    auto* actor = FindComponent<CombatActorBase>();
    ASSERT_TRUE(actor);
    actor->transform.SetPosition({-3, 0, 10});
    room.RunSeconds(1);
    EXPECT_FALSE(room.Plot(1, 0).ContainsPosition(actor->transform.Position()));
}

// The collider of an actor touches the border before its position is on the plot.
TEST(Plots, ActorsThatWalkOverTheBorderAreSentBack) {
    BuiltPlot room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    for (const GameObjectType type : {GameObjectType::GToilet, GameObjectType::ToiletHelicopter}) {
        room.Build(0, {{type, {-9, 0, 10}, 0, 1}});
        auto as = room.As(0);
        auto* actor = FindComponent<CombatActorBase>();
        float farthest = -9;
        for (int step = 0; step < 120; ++step) {
            actor->transform.SetPosition(actor->transform.Position() + Vector3::Right * 0.05f);
            room.RunSeconds(0.02);
            farthest = std::max(farthest, actor->transform.Position().x);
        }
        EXPECT_LT(farthest, -4.8f) << NameOf(type);
        Remove(actor->gameObject);
        room.RunSeconds(0.5);
    }
}

TEST(Plots, NothingIsBuiltThroughTheirFence) {
    BuiltPlot room(1);
    room.Buy(0, 0);
    room.RunSeconds(1);
    auto as = room.As(0);
    GameObject& fence = GameObject::Create("RPfanceBig-City");
    fence.GetTransform().SetPosition({0, 0.5f, 4});  // a metre outside the plot
    fence.AddComponent<BoxCollider>().SetSize({18, 0.8f, 0.08f});
    const auto mayBuild = [](GameObject& object, float z) {
        const Pose pose{{0, 0.01f, z}, Quaternion::Euler(0, 90, 0)};
        if (!object.IsTemplate()) object.GetTransform().SetPose(pose.position, pose.rotation);
        return ModeRules::Current().MayBuild(pose.position, &object, pose.rotation);
    };
    for (const GameObjectType type : {GameObjectType::Cube_1x2, GameObjectType::Fridge}) {
        const Task<GameObject*> load = GameObjectManager::Instance()->ConvertEnumToPrefab(type);
        room.RunUntil([&] { return load.IsDone(); });
        ASSERT_TRUE(load.Result()->IsTemplate());
        EXPECT_FALSE(mayBuild(*load.Result(), 4)) << NameOf(type);
        EXPECT_TRUE(mayBuild(*load.Result(), 5.2f)) << NameOf(type) << ": beside the fence";
    }
    for (const char* name : {"Wall", "Floor", "Roof"}) {
        const auto* original = BrevaltCOnline::BuildingManager::Instance()->GetBuildingPartByName(name);
        auto& ghost = *Instantiate(original->gameObject).GetComponent<BrevaltCOnline::BuildingPart>();
        ghost.ChangeState(BrevaltCOnline::BuildingPart::StateType::PREVIEW);
        EXPECT_FALSE(mayBuild(ghost.gameObject, 4.5f)) << name;
        EXPECT_TRUE(mayBuild(ghost.gameObject, 6.1f)) << name << ": beside the fence";
        Remove(ghost.gameObject);
    }
}

// --- The service that keeps the plots ---

constexpr const char *getPath = "/multiplayer/rp/getPlotData", *setPath = "/multiplayer/rp/setPlotData";

TEST(Plots, CostNothingWhileTheirServiceIsAway) {
    const WebServer::Answer troubles[] = {WebServer::Answer("", 503), WebServer::Answer("<html>Log in first</html>")};
    for (const WebServer::Answer& trouble : troubles) {
        SCOPED_TRACE(trouble.body);
        MakersServer server;
        server.AnswerInstead(getPath, trouble);
        server.AnswerInstead(setPath, trouble);
        PlotsRoom room(1, [&](int) { server.Introduce(); });
        room.RunSeconds(4);
        EXPECT_EQ(room.Says(0), "Your plot cannot be looked up at the moment. The game will try again.");
        const size_t asked = server.Requests().size();
        EXPECT_LT(asked, 6u) << "no flood";
        room.Buy(0, 0);
        room.RunSeconds(1);
        EXPECT_EQ(room.Says(0), "Plots cannot be sold now");
        EXPECT_EQ(room.Coins(0), 300);

        server.AnswerAgain(getPath);
        room.RunSeconds(31);
        room.Buy(0, 0);
        room.RunSeconds(5);
        EXPECT_EQ(room.Coins(0), 100);
        EXPECT_EQ(room.Says(0), "Your plot cannot be saved at the moment. The game will try again.");
        // The player sells the plot, and closes the game before the service has heard of it.
        room.Buy(0, 0);
        room.RunSeconds(1);
        EXPECT_EQ(room.Coins(0), 200);
    }
}

TEST(Plots, BoughtBesideAStoredOneLastForTheRoom) {
    MakersServer server;
    std::promise<void> answers;
    WebServer::Answer late(R"({"plot":1,"data":"{\"version\":1,\"plotIndex\":1,\"objects\":[]}"})");
    late.rest = answers.get_future();
    server.AnswerInstead(getPath, late);
    PlotsRoom room(1, [&](int) { server.Introduce(); });
    room.Buy(0, 0);
    room.RunSeconds(0.5);
    EXPECT_EQ(room.OwnersOf(0), Owners({0}));
    answers.set_value();
    room.RunSeconds(12);
    EXPECT_EQ(room.OwnersOf(0), Owners({0}));
    EXPECT_EQ(room.OwnersOf(1), Owners({-1}));
    room.Buy(0, 0);  // sells it
    room.RunSeconds(6);
    for (const auto& request : server.Requests()) EXPECT_NE(request.path, setPath) << "what is stored stays";
}

// Until the service answers, nobody knows whether the player has another plot. So the price is noted, to be paid back.
TEST(Plots, AreNotPaidForWhenTheGameEndsBeforeTheServiceHasAnswered) {
    MakersServer server;
    std::promise<void> never;
    WebServer::Answer late("[]");
    late.rest = never.get_future();
    server.AnswerInstead(getPath, late);
    constexpr const char* note = "UnansweredPlotPrice";
    int noted = 0;
    {
        PlotsRoom today(1, [&](int) { server.Introduce(); });
        today.Buy(0, 0);
        today.RunSeconds(0.5);
        EXPECT_EQ(today.Coins(0), 100);
        auto as = today.As(0);
        noted = Preferences().GetInt(note);
        EXPECT_NE(Files::Read(Files::Root() / "Preferences.json").value_or("").find(note), std::string::npos);
    }
    for (const bool hasWaited : {false, true}) {
        PlotsRoom tomorrow(1, [&](int) {
            if (!hasWaited) Preferences().SetInt(note, noted);
        });
        tomorrow.RunSeconds(1);
        EXPECT_EQ(tomorrow.Coins(0), hasWaited ? 300 : 500);
    }
}

TEST(Plots, ASaleIsToldToTheServiceInTheNextRunAtTheLatest) {
    MakersServer server;
    std::string unsaved;
    const auto plotOf = [&](PlotsRoom& room) {
        auto as = room.As(0);
        std::string answer = "nothing";
        VeltroServer::GetPlotData([&](auto given) { answer = given.value_or("failed"); });
        room.RunUntil([&] { return answer != "nothing"; });
        return answer.substr(0, 10);
    };
    {
        PlotsRoom today(1, [&](int) { server.Introduce(); });
        today.Buy(0, 0);
        today.RunSeconds(2);
        EXPECT_EQ(plotOf(today), "{\"plot\":0,");
        server.AnswerInstead(setPath, WebServer::Answer("", 503));
        today.Buy(0, 0);  // sells it
        today.RunSeconds(2);
        EXPECT_EQ(plotOf(today), "{\"plot\":0,");
        auto as = today.As(0);
        unsaved = Files::Read(Files::Root() / "UnsavedPlot.json").value_or("");
    }
    server.AnswerAgain(setPath);
    PlotsRoom tomorrow(1, [&](int) {
        server.Introduce();
        Files::Write(Files::Root() / "UnsavedPlot.json", unsaved);
    });
    tomorrow.RunSeconds(2);
    EXPECT_EQ(plotOf(tomorrow), "{\"plot\":-1");
    EXPECT_EQ(tomorrow.OwnersOf(0), Owners({-1}));
    auto as = tomorrow.As(0);
    EXPECT_FALSE(Files::Exists(Files::Root() / "UnsavedPlot.json"));
}

// One run of the game by the same player on the same device. The plot is as large as the map.
class CityOfOne : public TestWorld {
public:
    explicit CityOfOne(const std::filesystem::path& stored) : TestWorld(stored) {
        Platform().device.id = "c0ffee";
        SetUpCollisionLayers();
        GameObject& ground = GameObject::Create("Ground");
        ground.GetTransform().SetPosition({0, -0.5f, 0});
        ground.AddComponent<BoxCollider>().SetSize({400, 1, 400});
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
        plot = MakePlot(GameObject::Create("Plot_0"), 0, 400);
        MakePlotKeeper(GameObject::Create("City"), {plot});
        RunSeconds(0.5);
    }
    // Places of the things on the plot, by their type and size.
    std::map<std::string, Vector3> Things() const {
        std::map<std::string, Vector3> things;
        for (const PlotObjectData& each : PlotAreaSaveManager::Instance()->CollectPlotState(*plot).objects)
            things[each.type + Format(" {0:0.0}", each.sx)] = each.Position();
        return things;
    }
    Ref<PlotArea> plot;
};

TEST(Plots, KeepEverythingThatCanBePlaced) {
    const TemporaryFolder data;
    std::map<std::string, Vector3> built;
    {
        CityOfOne today(data.path);
        CoinsManager::ChangeCoins(today.plot->_price);
        ASSERT_TRUE(today.plot->TryBuyForCurrentPlayer());
        GameObjectManager& registry = *GameObjectManager::Instance();
        int count = 0;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& [type, row] : chapter.rows) {
                const Task<GameObject*> original = registry.ConvertEnumToPrefab(type);
                ASSERT_TRUE(today.RunUntil([&] { return original.IsDone(); })) << NameOf(type);
                if (!original.Result() || GameObjectManager::IsActorPrefab(*original.Result()) ||
                    !original.Result()->GetComponent<SaveObject>())
                    continue;
                const Vector3 place(float(count % 20) * 18 - 170, 0.2f, float(count / 20) * 18 - 170);
                const Task<GameObject*> made =
                    registry.SpawnNewObject(Ref<GameObject>(original.Result()), place, {}, false, false);
                ASSERT_TRUE(made.IsDone()) << NameOf(type);
                ++count;
            }
        EXPECT_GT(count, 100);
        today.RunSeconds(8);
        built = today.Things();
        EXPECT_GT(int(built.size()), count * 9 / 10) << "some explode";
        PlotAreaSaveManager::SaveCurrentPlot();
    }
    CityOfOne tomorrow(data.path);
    tomorrow.RunSeconds(8);
    EXPECT_TRUE(tomorrow.plot->IsOwned());
    const auto things = tomorrow.Things();
    for (const auto& [name, place] : built) {
        const auto found = things.find(name);
        if (found == things.end())
            ADD_FAILURE() << name << " is gone";
        else
            EXPECT_LT(Vector3::Distance(found->second, place), 0.3f) << name;
    }
    EXPECT_EQ(things.size(), built.size());
}

}  // namespace
}  // namespace game
