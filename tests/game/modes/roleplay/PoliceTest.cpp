#include <gtest/gtest.h>

#include "catalogue/MainKelvaryPanel.h"
#include "core/FixedViews.h"
#include "core/Layers.h"
#include "economy/CoinsManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/ChangeProfessionPopup.h"
#include "modes/roleplay/Disguise.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/houses/PropertyManager.h"
#include "modes/roleplay/police/FirefightingQuest.h"
#include "modes/roleplay/police/KillerQuest.h"
#include "modes/roleplay/police/PoliceLight.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "modes/roleplay/police/Policeman.h"
#include "modes/roleplay/police/PolicemanQuest.h"
#include "modes/roleplay/police/PrisonManager.h"
#include "modes/roleplay/police/QuestFireField.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/lobby/GameMode.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/DeathScreenMain.h"
#include "player/MainUIManager.h"
#include "player/PointerManager.h"
#include "player/PositionSwitcher.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/VehicleSeats.h"

namespace game {
namespace {

using enum RolesConfig::RoleType;

// Players of the role-play city, each with his role, and a prison with its exit at (20, 0, 20).
class PoliceRoom : public MatchRoom {
public:
    explicit PoliceRoom(const std::vector<RolesConfig::RoleType>& roles)
        : MatchRoom(int(roles.size()), {.name = "room"}, {}, GameMode::RolePlay) {
        for (int player = 0; player < Players(); ++player) MoveIn(player, roles[size_t(player)]);
        RunSeconds(4);  // until the players can be hurt
    }
    int ComeLater(RolesConfig::RoleType role) {
        const int player = AddPlayer();
        Furnish(player);
        {
            auto as = As(player);
            MakePrison();
            Realtime().SetQueuePaused(true);
        }
        Join();
        Enter(player);
        {
            auto as = As(player);
            Realtime().SetQueuePaused(false);
        }
        RunSeconds(1);
        MoveIn(player, role);
        RunSeconds(1);
        return player;
    }
    void MoveIn(int player, RolesConfig::RoleType role) {
        auto as = As(player);
        if (!PrisonManager::Instance()) MakePrison();
        DeathScreenMain::CloseWindows();  // the one in which players choose their role
        Revive(player);
        ViewOf(NetPlayer::Instance()->gameObject)->Call("SetRole", Target::All.LatestOnly(), int(role), false);
    }
    void Revive(int player) {
        auto as = As(player);
        TarnwickOnline::bl_GameManager::Instance()->SpawnPlayer(TarnwickOnline::Team::None);
        RunSeconds(0.3);
    }
    void Kill(int victim, int by) {
        {
            auto as = As(by);
            Hit hit{.amount = 1000, .cause = TarnwickOnline::DamageCause::Player, .from = Realtime().Me().Nickname()};
            hit.by = Own(by);
            Seen(victim, by).TakeHit(hit);
        }
        Settle();
    }
    void Go(int player, Vector3 place) {
        {
            auto as = As(player);
            NetPlayer::Instance()->MoveTo(place);
        }
        RunSeconds(0.5);
    }
    // A guest claims something about an object that all devices have.
    template <class... Args> void Claim(int by, NetworkView& view, const char* method, const Args&... args) {
        {
            auto as = As(by);
            view.Call(method, Target::All.Buffered(), args...);
        }
        Settle();
    }
    PrisonManager& Prison(int by) {
        auto as = As(by);
        return *PrisonManager::Instance();
    }
    // Numbers of the prisoners in each cell, as this player's device knows them.
    std::vector<std::vector<int>> Cells(int by) {
        std::vector<std::vector<int>> cells;
        for (const auto& jail : Prison(by).jails) cells.push_back(jail.prisoners);
        return cells;
    }
    bool IsOffered(int player) {
        auto as = As(player);
        const QuestsScreen& screen = *QuestManager::Instance()->questsScreen;
        return screen.IsQuestSuggesting() && screen.suggestQuestPopUp.positionSwitcher->gameObject.ActiveSelf();
    }
    void Answer(int player, bool yes) {
        {
            auto as = As(player);
            QuestManager::Instance()->questsScreen->ConfirmOrRejectQuest(yes);
        }
        Settle();
    }
    size_t Jobs(int player) {
        auto as = As(player);
        return QuestManager::Instance()->activeQuests.size();
    }
    float Stars(int player) {
        auto as = As(player);
        return PoliceManager::Instance()->CurrentWantedRating;
    }
    void Handcuff(int player) {
        {
            auto as = As(player);
            NetPlayer::Instance()->policeman->SetHandcuff();
        }
        Settle();
    }

private:
    static void MakePrison() {
        GameObject& prison = GameObject::Create("Prison");
        prison.AddComponent<NetworkView>().SetId(FixedView::Prison);
        GameObject& exit = GameObject::Create("Exit", &prison.GetTransform());
        exit.GetTransform().SetPosition({20, 0, 20});
        prison.AddComponent<PrisonManager>([&](PrisonManager& made) { made.exitPoint = exit.GetTransform(); });
    }
};

const Vector3 exitOfPrison(20, 0, 20);

// The first player kills the second. Two policemen chase him, and one catches him. He dies in his cell and comes back
// there.
TEST(Police, ChasesAMurdererIntoHisCell) {
    PoliceRoom room({Killer, Courier, Policeman, Policeman});
    room.Kill(1, 0);
    EXPECT_NEAR(room.Stars(0), 3, 0.1f);
    EXPECT_EQ(room.Stars(1), 0);
    EXPECT_FALSE(room.IsOffered(1));
    for (int police : {2, 3}) {
        ASSERT_TRUE(room.IsOffered(police));
        room.Answer(police, true);
        EXPECT_EQ(room.Jobs(police), 1u);
    }

    // The button shows while the policeman looks at a criminal near him.
    room.Go(2, {0, 0, -9});
    const auto button = [&] {
        auto as = room.As(2);
        return MainUIManager::Instance()->HandCuffButton->gameObject.ActiveSelf();
    };
    EXPECT_FALSE(button());
    room.Handcuff(2);
    EXPECT_FALSE(room.Own(0).IsInPrison) << "too far";
    room.Go(2, {0, 0, -4});
    EXPECT_TRUE(button());

    int coins = 0;
    {
        auto as = room.As(2);
        coins = *CoinsManager::coins;
        const Button& cuffs = *MainUIManager::Instance()->HandCuffButton;
        EXPECT_TRUE(cuffs.transform.Find("HandCuffAim")->gameObject.ActiveSelf()) << "he looks at him";
    }
    room.Handcuff(2);
    for (int by : {0, 1, 2, 3}) {
        EXPECT_TRUE(by == 1 || room.Seen(0, by).IsInPrison);
        EXPECT_EQ(room.Cells(by)[0], std::vector<int>{1});
    }
    EXPECT_EQ(room.Stars(0), 0);
    EXPECT_FALSE(button());
    for (int police : {2, 3}) {
        auto as = room.As(police);
        EXPECT_TRUE(QuestManager::Instance()->activeQuests.empty());
    }
    {
        auto as = room.As(2);
        EXPECT_GT(*CoinsManager::coins, coins);
    }
    const auto isInCell = [&] {
        auto as = room.As(0);
        const Vector3 cell = PrisonManager::Instance()->jails[0].jailTransform->Position();
        return Vector3::Distance(NetPlayer::Instance()->transform.Position(), cell) < 2;
    };
    EXPECT_TRUE(isInCell());
    room.Go(0, {0, 0, 0});
    EXPECT_TRUE(isInCell()) << "no portal leads out";
    room.Kill(0, 3);
    room.Revive(0);
    room.RunSeconds(1);
    EXPECT_TRUE(isInCell());
    EXPECT_TRUE(room.Seen(0, 3).IsInPrison);
    EXPECT_EQ(room.Cells(3)[0], std::vector<int>{1});

    const int late = room.ComeLater(Courier);
    EXPECT_TRUE(room.Seen(0, late).IsInPrison);
    EXPECT_EQ(room.Cells(late)[0], std::vector<int>{1});
    room.RunSeconds(30);
    for (int by : {0, 2, late}) {
        EXPECT_FALSE(room.Seen(0, by).IsInPrison);
        EXPECT_TRUE(room.Cells(by)[0].empty());
    }
    EXPECT_LT(Vector3::Distance(room.Own(0).transform.Position(), exitOfPrison), 1);
}

TEST(Police, CannotArrestWhoHasRunAwayWhateverOthersAreNear) {
    PoliceRoom room({Killer, Courier, Policeman, Courier});
    room.Kill(1, 0);
    room.Answer(2, true);
    room.Go(3, {0, 0, -5});
    room.Go(2, {0, 0, -4});
    const auto button = [&] {
        auto as = room.As(2);
        return MainUIManager::Instance()->HandCuffButton->gameObject.ActiveSelf();
    };
    EXPECT_TRUE(button());
    room.Go(0, {0, 0, 30});
    EXPECT_FALSE(button());
    room.Handcuff(2);
    EXPECT_FALSE(room.Own(0).IsInPrison);
}

TEST(Police, ChasesWhoMurdersTheOnlyPolicemanOnceThatOneIsBack) {
    PoliceRoom room({Killer, Policeman});
    room.Kill(1, 0);
    room.RunSeconds(5);
    room.MoveIn(1, Policeman);
    room.RunSeconds(1);
    ASSERT_TRUE(room.IsOffered(1));
    room.Answer(1, true);
    EXPECT_EQ(room.Jobs(1), 1u);
}

TEST(Police, FindsAMurdererWhoWasDeadWhenTheChaseBegan) {
    PoliceRoom room({Killer, Courier, Policeman});
    room.Kill(1, 0);
    {
        auto as = room.As(0);
        TarnwickOnline::bl_GameManager::Instance()->Suicide(false);
    }
    room.RunSeconds(0.5);
    room.Answer(2, true);
    const auto arrow = [&] {
        auto as = room.As(2);
        return QuestManager::Instance()->pointerManager->NextTarget();
    };
    EXPECT_FALSE(arrow());
    room.Revive(0);
    room.Settle();
    ASSERT_TRUE(arrow());
    EXPECT_LT(Vector3::Distance(*arrow(), room.Own(0).transform.Position()), 2);
}

TEST(Police, IsAskedAboutEachMurdererOneAfterTheOther) {
    PoliceRoom room({Killer, Killer, Killer, Courier, Policeman});
    for (int murderer : {0, 1, 2}) {
        room.Kill(3, murderer);
        room.Revive(3);
        room.RunSeconds(4);
    }
    const auto leave = [&](int player) {
        auto as = room.As(player);
        Realtime().LeaveRoom();
    };
    leave(1);
    const auto isReady = [&] {
        auto as = room.As(4);
        const auto& offer = QuestManager::Instance()->questsScreen->suggestQuestPopUp;
        return room.IsOffered(4) && offer.popUp.pivot->GetComponent<CanvasGroup>()->interactable;
    };
    for (size_t chased : {1, 2}) {
        ASSERT_TRUE(isReady());
        room.Answer(4, true);
        EXPECT_EQ(room.Jobs(4), chased);
        room.RunSeconds(0.2);
        EXPECT_FALSE(isReady()) << "he may still be pressing the button for the one before";
        room.RunSeconds(1);
    }
    EXPECT_FALSE(room.IsOffered(4)) << "the third murderer has left";
}

TEST(Police, AsksAPolicemanOnceHeHasClosedTheWindowThatHidesTheQuestion) {
    const auto openRoles = [](bool on) {
        RPStartWindow& roles = *RPStartWindow::Instance();
        on ? roles.ShowWindow() : roles.CancelRoleChanging();
    };
    const auto openCatalogue = [](bool on) {
        MainKelvaryPanel& catalogue = *FindComponent<MainKelvaryPanel>(true);
        on ? catalogue.Show() : catalogue.Hide();
    };
    const auto openOffer = [](bool on) {
        ChangeProfessionPopup& offer = *ChangeProfessionPopup::Instance();
        on ? offer.Show(BusDriver) : offer.Hide();
    };
    const auto openHouses = [](bool on) {
        PropertyManager::Instance()->propertyScreen.positionSwitcher->gameObject.SetActive(on);
    };
    for (void (*open)(bool) : {+openRoles, +openCatalogue, +openOffer, +openHouses}) {
        PoliceRoom room({Killer, Courier, Policeman});
        const auto switchWindow = [&](bool on) {
            auto as = room.As(2);
            open(on);
        };
        switchWindow(true);
        room.Kill(1, 0);
        room.RunSeconds(20);
        EXPECT_FALSE(room.IsOffered(2));
        switchWindow(false);
        room.RunSeconds(0.5);
        room.Answer(2, true);
        auto as = room.As(2);
        EXPECT_TRUE(NetPlayer::Instance()->policeman->questsAndCriminals.contains(1));
    }
}

TEST(Killers, LookLikeThePieceOfFurnitureThatTheyChoose) {
    PoliceRoom room({Killer, Courier});
    const auto choose = [&](int player, GameObjectType thing) {
        bool wears = false;
        {
            auto as = room.As(player);
            wears = Disguise::Choose(thing);
        }
        room.Settle();
        return wears;
    };
    const auto isSeen = [&](int by, const Transform* part) {
        auto as = room.As(by);
        return part && std::ranges::any_of(part->GetComponentsInChildren<Renderer>(), &Renderer::Enabled);
    };
    const auto expectFridge = [&](int by, bool worn) {
        const NetPlayer& killer = room.Seen(0, by);
        const Transform* costume = killer.transform.Find("Costume");
        EXPECT_EQ(isSeen(by, &killer.view->GetTransform()), !worn) << by;
        EXPECT_EQ(isSeen(by, costume), worn) << by;
        EXPECT_EQ(killer.GetComponent<TarnwickOnline::bl_NamePlateDrawer>()->Enabled(), !worn) << by;
        if (!worn) return;
        const float lowest = costume->GetComponentInChildren<Renderer>()->GetBounds().Min().y;
        EXPECT_NEAR(lowest, killer.transform.Position().y, 0.01f) << by;
    };
    EXPECT_FALSE(choose(1, GameObjectType::Fridge)) << "a courier places it";
    EXPECT_FALSE(choose(0, GameObjectType::BaseWall)) << "he builds his house";
    expectFridge(1, false);
    EXPECT_TRUE(choose(0, GameObjectType::Sofa) && choose(0, GameObjectType::Fridge));
    expectFridge(1, true);
    EXPECT_FALSE(room.Own(0).transform.Find("Costume")) << "it would stand before his eyes";
    const int late = room.ComeLater(Courier);
    expectFridge(late, true);
    EXPECT_TRUE(choose(0, GameObjectType::Fridge));
    expectFridge(1, false);

    EXPECT_TRUE(choose(0, GameObjectType::Fridge));
    const Ref<GameObject> body = room.Seen(0, 1).view;
    room.Kill(0, 1);
    EXPECT_TRUE(isSeen(1, &body->GetTransform())) << "the dead look like themselves";
    room.MoveIn(0, Killer);
    room.RunSeconds(0.5);
    expectFridge(1, false);
    EXPECT_TRUE(choose(0, GameObjectType::Fridge));
    room.Claim(0, *ViewOf(room.Own(0).gameObject), "SetRole", int(Courier), false);
    room.Settle();
    expectFridge(1, false);
}

// A player can neither accuse another one nor set him free.
TEST(Police, BelievesNobodyAboutOthers) {
    PoliceRoom room({Killer, Courier, Policeman, Medic});
    const auto badge = [&](int by) -> NetworkView& { return *ViewOf(room.Seen(2, by).gameObject); };
    const auto viewOf = [&](int player) { return room.Own(player).ViewId(); };
    room.Claim(3, badge(3), "SuggestPoliceCallQuest", viewOf(1));
    EXPECT_FALSE(room.IsOffered(2)) << "he accuses somebody";

    room.Kill(1, 0);
    room.Claim(3, badge(3), "FailPoliceCallQuest", viewOf(0));
    room.Claim(3, badge(3), "OnCriminalPutInPrison", viewOf(3), viewOf(0));
    EXPECT_TRUE(room.IsOffered(2)) << "he protects a murderer";
    room.Answer(2, true);
    room.Claim(3, badge(3), "FailPoliceCallQuest", viewOf(0));
    room.Claim(3, badge(3), "OnCriminalPutInPrison", viewOf(3), viewOf(0));
    EXPECT_EQ(room.Jobs(2), 1u);

    const auto prison = [&](int by) -> NetworkView& { return room.Prison(by).View(); };
    room.Claim(3, prison(3), "AddPriosner", 2, 0);
    EXPECT_TRUE(room.Cells(2)[0].empty());
    room.Go(2, {0, 0, -3});
    room.Handcuff(2);
    room.Claim(3, prison(3), "RemovePriosner", 1);
    EXPECT_EQ(room.Cells(2)[0], std::vector<int>{1});
}

// A call ends when there is no longer a reason for it, also while it is only offered.
TEST(Police, GivesUpWhenThereIsNobodyToCatch) {
    PoliceRoom room({Killer, Courier, Policeman, Killer});
    const auto shorten = [&](int player) {
        auto as = room.As(player);
        PoliceManager::Instance()->oneStarTime = 2;
    };
    shorten(0);
    room.Kill(1, 0);
    room.RunSeconds(3);
    EXPECT_NEAR(room.Stars(0), 1.5f, 0.2f);
    EXPECT_TRUE(room.IsOffered(2));
    room.RunSeconds(3.5);
    EXPECT_EQ(room.Stars(0), 0);
    EXPECT_FALSE(room.IsOffered(2)) << "the stars have run out";

    room.Revive(1);
    room.RunSeconds(4);
    room.Kill(1, 0);
    room.Answer(2, true);
    room.Kill(0, 3);
    EXPECT_EQ(room.Jobs(2), 1u) << "dying does not help him";
    room.Answer(2, false);
    room.RunSeconds(7);
    EXPECT_EQ(room.Jobs(2), 0u);

    room.Revive(0);
    room.Revive(1);
    room.RunSeconds(4);
    room.Kill(1, 3);
    EXPECT_TRUE(room.IsOffered(2));
    {
        auto as = room.As(3);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(0.5);
    EXPECT_FALSE(room.IsOffered(2)) << "he has left";
}

// A wanted player can hide neither in a car nor behind the window of the professions, and a stun doesn't shorten his
// time in prison.
TEST(Police, TakesCriminalsOutOfTheirCars) {
    PoliceRoom room({Killer, Courier, Policeman});
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        GameObject& car = GameObject::Create("Car");
        car.GetTransform().SetPosition({-8, 0.5f, 0});
        auto& view = car.AddComponent<NetworkView>();
        view.SetId(400);
        car.AddComponent<TarnwickOnline::VehicleSeats>()._seats.resize(1);
        car.AddComponent<Trundor::CarController>();
    }
    room.Kill(1, 0);
    room.Answer(2, true);
    {
        auto as = room.As(0);
        ViewController::Instance()->ActivateCar(*FindComponent<Trundor::CarController>());
    }
    room.RunSeconds(1);
    ASSERT_TRUE(room.Seen(0, 2).InsideVehicle);
    room.Go(2, {-8, 0, -4});
    {
        auto as = room.As(2);
        EXPECT_TRUE(MainUIManager::Instance()->HandCuffButton->gameObject.ActiveSelf());
    }
    room.Handcuff(2);
    EXPECT_TRUE(room.Seen(0, 2).IsInPrison);
    EXPECT_FALSE(room.Seen(0, 2).InsideVehicle);
    EXPECT_LT(Vector3::Distance(room.Own(0).transform.Position(), {18.5f, 0, 23}), 1.5f);
    room.Claim(2, *ViewOf(room.Seen(0, 2).gameObject), "Stun", 15.0f, 0);
    room.RunSeconds(20);
    EXPECT_TRUE(room.Own(0).IsInPrison);
    room.RunSeconds(12);
    EXPECT_FALSE(room.Own(0).IsInPrison);
}

// A soldier with a borrowed water gun is stunned while he gets into a car. Then he is jailed, by a policeman who names
// a place deep under the ground as his cell. A friend's car at the wall of his cell gives him nothing back.
TEST(Prison, LeavesNobodyHisWeaponsAndEverybodyHisLegs) {
    PoliceRoom room({Military, Policeman});
    for (int player : {0, 1}) {
        auto as = room.As(player);
        GameObject& car = GameObject::Create("Car");
        car.AddComponent<NetworkView>().SetId(400);
        car.AddComponent<TarnwickOnline::VehicleSeats>()._seats.resize(1);
        car.AddComponent<Trundor::CarController>();
    }
    const auto getIn = [&] {
        {
            auto as = room.As(0);
            ViewController::Instance()->ActivateCar(*FindComponent<Trundor::CarController>());
        }
        room.RunSeconds(1);
    };
    const auto isArmed = [&] {
        auto as = room.As(0);
        const Transform& screen = MainUIManager::Instance()->mainPlayScreen->GetTransform();
        return screen.Find("WeaponPanel")->gameObject.ActiveSelf() && screen.Find("Catalogue")->gameObject.ActiveSelf();
    };
    {
        auto as = room.As(0);
        NetPlayer::Instance()->Stun(10, 0);
        auto& door = FindComponent<Trundor::CarController>()->gameObject.AddComponent<CarEnterTrigger>();
        EXPECT_FALSE(door.TryEnterCar()) << "he lies there";
    }
    getIn();
    {
        auto as = room.As(0);
        ASSERT_TRUE(NetPlayer::Instance()->InsideVehicle);
        ViewController::Instance()->ActivateCharacter(false);
        EXPECT_FALSE(TarnwickOnline::bl_PlayerReferences::LocalPlayer()->firstPersonController->BlockMovement);
        QuestManager::Instance()->SuggestQuestById("ManoeuvreFiresQuest");
        PoliceManager::Instance()->SetMaxWantedRating();
    }
    room.Answer(0, true);
    EXPECT_TRUE(isArmed());
    room.Claim(1, *ViewOf(room.Seen(0, 1).gameObject), "PutInTheJail", Vector3(0, -300, 0), 30);
    room.RunSeconds(1);
    EXPECT_EQ(room.Jobs(0), 0u);
    EXPECT_EQ(room.Own(0).InHand(), HandTool::Melee);
    EXPECT_FALSE(isArmed());
    getIn();
    EXPECT_FALSE(room.Own(0).InsideVehicle);
    EXPECT_FALSE(isArmed());
    EXPECT_LT(Vector3::Distance(room.Own(0).transform.Position(), {20, 0, 23}), 2.5f);
    room.RunSeconds(30);
    EXPECT_TRUE(isArmed());
}

TEST(Prison, FillsItsCellsEvenlyAndForgetsWhoLeft) {
    PoliceRoom room({Policeman, Killer, Killer, Killer, Killer});
    std::vector<Vector3> places;
    for (const auto& jail : room.Prison(1).jails) places.push_back(jail.jailTransform->Position());
    EXPECT_EQ(places, (std::vector<Vector3>{{18.5f, 0, 23}, {20, 0, 23}, {21.5f, 0, 23}}));
    for (int killer : {1, 2, 3, 4}) {
        {
            auto as = room.As(killer);
            PoliceManager::Instance()->SetMaxWantedRating();
        }
        auto as = room.As(0);
        EXPECT_TRUE(PrisonManager::Instance()->PutInTheJail(&room.Seen(killer, 0), 30));
        room.Settle();
    }
    EXPECT_EQ(room.Cells(3), (std::vector<std::vector<int>>{{2, 5}, {3}, {4}}));
    for (int leaver : {1, 0}) {  // a prisoner, and the host who has jailed them all
        auto as = room.As(leaver);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Cells(3), (std::vector<std::vector<int>>{{5}, {3}, {4}}));
    const int late = room.ComeLater(Courier);
    EXPECT_EQ(room.Cells(late), (std::vector<std::vector<int>>{{5}, {3}, {4}}));
}

TEST(KillerQuest, CountsOnlyTheOneWhoWasNamed) {
    PoliceRoom room({Killer, Courier, Medic});
    const auto start = [&] {
        auto as = room.As(0);
        auto* jobs = QuestManager::Instance();
        jobs->SuggestQuestById("KillerQuest");
        room.Answer(0, true);
        return Ref<KillerQuest>(dynamic_cast<KillerQuest*>(jobs->activeQuests.at(0).Get()));
    };
    auto as = room.As(0);
    Ref<KillerQuest> quest = start();
    const int target = quest->targetPlayer - 1, other = 3 - target;
    ASSERT_TRUE(target == 1 || target == 2);
    room.Kill(target, other);
    room.Revive(target);
    room.RunSeconds(4);
    EXPECT_EQ(quest->State, QuestBase::QuestState::InProgress) << "dying does not save him";
    const int coins = *CoinsManager::coins;
    room.Kill(target, 0);
    room.RunSeconds(0.1);
    EXPECT_GT(*CoinsManager::coins, coins);
    EXPECT_EQ(room.Jobs(0), 0u);

    quest = start();
    room.Revive(target);
    room.RunSeconds(4);
    const int paid = *CoinsManager::coins, wrong = 4 - quest->targetPlayer;
    room.Kill(wrong, 0);
    room.RunSeconds(0.1);
    EXPECT_EQ(room.Jobs(0), 0u);
    EXPECT_EQ(*CoinsManager::coins, paid);
}

// All players see the fires and can put them out. A player who comes late sees those that still burn. When their
// firefighter leaves, the fires go, too.
TEST(FirefightingQuest, EndsWithTheLastFireWhoeverPutsItOut) {
    PoliceRoom room({Courier, Firefighter, Medic});
    Ref<FirefightingQuest> quest;
    {
        auto as = room.As(1);
        QuestManager::Instance()->SuggestQuestById("FirefightingQuest");
        room.Answer(1, true);
        quest = Ref<FirefightingQuest>(
            dynamic_cast<FirefightingQuest*>(QuestManager::Instance()->activeQuests.at(0).Get()));
        ASSERT_TRUE(quest);
        NetPlayer::Instance()->MoveTo(quest->transform.Position() + Vector3::Right * 15);
    }
    const auto firesOf = [&](int player) {
        auto as = room.As(player);
        std::vector<QuestFireField*> fires = FindComponents<QuestFireField>();
        return fires;
    };
    const size_t all = size_t(quest->fireFieldsAmount);
    room.Settle();
    EXPECT_EQ(firesOf(0).size(), all);
    const auto quench = [&](int player, QuestFireField& fire) {
        auto as = room.As(player);
        for (int splash = 0; splash < 10; ++splash) fire.PutOutFire();
        room.Settle();
    };
    quench(0, *firesOf(0).front());
    quench(1, *firesOf(1).back());
    const int late = room.ComeLater(Courier);
    for (int player : {0, 1, 2, late}) EXPECT_EQ(firesOf(player).size(), all - 2);

    {
        auto as = room.As(2);
        ViewOf(firesOf(2).front()->gameObject)->Call("SpawnFireField", Target::All, Vector3(1, 0, 1), Vector3::Up);
    }
    room.Settle();
    EXPECT_EQ(firesOf(0).size(), all - 2) << "only the firefighter's own device lays fires";
    const Vector3 burning = firesOf(0).front()->transform.Position();
    room.Claim(1, quest->View(), "SetPosition", Vector3(0, 0, 5));
    EXPECT_EQ(firesOf(0).front()->transform.Position(), burning) << "nobody chases others with them";
    const auto stand = [&](Vector3 place) {
        auto as = room.As(2);
        const float before = NetPlayer::Instance()->HitPoints();
        NetPlayer::Instance()->MoveTo(place);
        room.RunSeconds(1.2);
        return before - NetPlayer::Instance()->HitPoints();
    };
    const QuestFireField& fire = *firesOf(2).front();
    EXPECT_NEAR(stand(fire.transform.Position()), 2 * fire.damage, 1.5f);
    stand({0, 0, 0});

    while (!firesOf(2).empty()) quench(2, *firesOf(2).front());
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Jobs(1), 0u);
    EXPECT_FALSE(quest);

    {
        auto as = room.As(1);
        QuestManager::Instance()->SuggestQuestById("FirefightingQuest");
        room.Answer(1, true);
    }
    EXPECT_EQ(firesOf(0).size(), all);
    for (int job = 0; job < 4; ++job) {
        auto as = room.As(1);
        GameObject& further = *Realtime().Instantiate("QuestPrefabs/FirefightingQuest", {}, {});
        for (size_t i = 0; i < all; ++i)
            ViewOf(further)->Call("SpawnFireField", Target::All, Vector3(float(i), 0, 1), Vector3::Up);
    }
    room.Settle();
    EXPECT_EQ(firesOf(0).size(), 3 * all) << "however many jobs a firefighter begins";
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    EXPECT_EQ(firesOf(0).size(), 0u);
}

// Fires behind closed walls can't be put out, so the job would never end.
TEST(FirefightingQuest, LaysNoFireInAHouseThatPlayersHaveBuilt) {
    PoliceRoom room({Firefighter});
    auto as = room.As(0);
    const Vector3 house(30, 0, 0);
    for (const Vector3 side : {Vector3::Forward, Vector3::Back, Vector3::Left, Vector3::Right}) {
        GameObject& wall = GameObject::Create("Wall");
        wall.SetLayer(Layer::GravyGunObject);
        wall.GetTransform().SetPose(house + side * 3 + Vector3::Up * 1.5f, Quaternion::LookRotation(side));
        wall.AddComponent<BoxCollider>().SetSize({6, 3, 0.2f});
    }
    for (int job = 0; job < 50; ++job) {
        GameObject& object = *Realtime().Instantiate("QuestPrefabs/FirefightingQuest", house + Vector3::Left * 9, {});
        auto& quest = *object.GetComponent<FirefightingQuest>();
        quest.InitFireFields();
        for (const auto& fire : quest.fireFields) {
            const Vector3 place = fire->transform.Position() - house;
            EXPECT_FALSE(std::abs(place.x) < 2.9f && std::abs(place.z) < 2.9f);
        }
        Realtime().DestroyForAll(object);
        room.Settle();
    }
}

TEST(PoliceLight, FlashesInTurnAndWailsForItsDriver) {
    TestWorld world;
    GameObject& car = GameObject::Create("Car");
    GameObject& bar = GameObject::Create("Bar", &car.GetTransform());
    auto& light = bar.AddComponent<PoliceLight>();
    for (const char* name : {"Red", "Blue"})
        light.lights.emplace_back().light = GameObject::Create(name, &bar.GetTransform());
    light.switchTime = 1;
    world.RunFrames(2);
    const auto seen = [&] {
        std::string lamps;
        for (int i = 0; i < 8; ++i) {
            lamps += light.lights[0].light->ActiveSelf() ? 'r' : light.lights[1].light->ActiveSelf() ? 'b' : '-';
            world.RunSeconds(0.25);
        }
        return lamps;
    };
    EXPECT_EQ(seen(), "--------");
    light.SwitchActive(true);
    world.RunSeconds(0.1);
    EXPECT_EQ(seen(), "r-r-b-b-");
    light.SwitchActive(false);
    EXPECT_EQ(seen(), "--------");
}

}  // namespace
}  // namespace game
