#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "economy/CoinsManager.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "game/online/MapRoom.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/ChangeProfessionPopup.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/police/FirefightingQuest.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "modes/roleplay/police/Policeman.h"
#include "modes/roleplay/quests/BusDriverQuest.h"
#include "modes/roleplay/quests/BusDriverQuestGenerator.h"
#include "modes/roleplay/quests/BusSpawner.h"
#include "modes/roleplay/quests/CourierQuest.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_GameManager.h"
#include "player/ChangeWeaponPanel.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/PointerManager.h"
#include "player/PositionSwitcher.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "world/FireField.h"
#include "world/LooseThing.h"

namespace game {
namespace {

using enum RolesConfig::RoleType;
using JobState = QuestBase::QuestState;

QuestManager& Jobs() { return *QuestManager::Instance(); }
QuestsScreen& JobsScreen() { return *Jobs().questsScreen; }
int CoinsNow() { return *CoinsManager::coins; }

// Players of the role-play city, each with a profession.
template <class Room> class Workers : public Room {
public:
    using Room::Room;

    template <class F> auto On(int player, F action) {
        auto as = this->As(player);
        return action();
    }
    void Come(int player, RolesConfig::RoleType type) {
        On(player, [&] {
            CoinsManager::ChangeCoins(1000 - CoinsNow());
            RPStartWindow::Instance()->SelectProfession(*RolesConfig::Instance().GetRoleByType(type));
            RPStartWindow::Instance()->OnContinueButtonClick();
        });
        this->RunSeconds(1);
        On(player, [&] { ASSERT_TRUE(NetPlayer::Instance()); });
    }
    void Become(int player, RolesConfig::RoleType type) {
        On(player, [&] {
            if (NetPlayer::OwnRole()->type == type) return;
            RPStartWindow::Instance()->SelectProfession(*RolesConfig::Instance().GetRoleByType(type));
            RPStartWindow::Instance()->SetNewRole(type);
        });
        this->RunSeconds(0.2);
    }
    // Takes the job that is offered.
    QuestBase& Take(int player) {
        auto as = this->As(player);
        JobsScreen().ConfirmOrRejectQuest(true);
        return *Jobs().activeQuests.back();
    }
    QuestBase& Take(int player, const std::string& id) {
        On(player, [&] { Jobs().SuggestQuestById(id); });
        return Take(player);
    }
    template <class Condition> bool Wait(int player, double seconds, Condition condition) {
        return this->RunUntil([&] { return On(player, condition); }, seconds);
    }
    int Copies(int by) {
        return On(by, [] { return int(FindComponents<QuestBase>(true).size()); });
    }
};

// Workers on level ground, without any place to work.
class WorkersRoom : public Workers<MatchRoom> {
public:
    explicit WorkersRoom(int players) : Workers(players, {.name = "room", .properties = {{"GameMode", "RolePlay"}}}) {
        for (int player = 0; player < players; ++player) Come(player, Courier);
    }
};

bool IsOffered() { return JobsScreen().IsQuestSuggesting(); }

// --- Offers ---

TEST(Jobs, AreOfferedToWhoIsReadyToWork) {
    WorkersRoom room(1);
    EXPECT_FALSE(room.Wait(0, 3, IsOffered)) << "he looks round first";
    ASSERT_TRUE(room.Wait(0, 3, IsOffered));
    EXPECT_TRUE(room.Wait(0, 30, [] { return !IsOffered(); })) << "an offer does not stay for ever";
    ASSERT_TRUE(room.Wait(0, 7, IsOffered));

    // A player at rest is offered no jobs. At work again, he soon is.
    room.On(0, [] { Jobs().SetRoleplayWorkState(false); });
    EXPECT_FALSE(room.On(0, IsOffered));
    EXPECT_FALSE(room.Wait(0, 12, IsOffered));
    room.On(0, [] { Jobs().SetRoleplayWorkState(true); });
    ASSERT_TRUE(room.Wait(0, 1, IsOffered));

    // Without a restaurant the courier has nothing to fetch, and fails. After a job the next offer takes longer.
    const float pause = room.On(0, [] { return NetPlayer::OwnRole()->questsFrequency; });
    EXPECT_EQ(room.Take(0).State, JobState::InProgress);
    ASSERT_TRUE(room.Wait(0, 1, [] { return Jobs().activeQuests.empty(); }));
    room.On(0, [] {
        EXPECT_TRUE(JobsScreen().questFinishedPopUp.questFailedPopUp.pivot->ActiveInHierarchy());
        EXPECT_TRUE(JobsScreen().objectivesTxts.empty());
        EXPECT_GT(JobsScreen().suggestQuestPopUp.positionSwitcher->transform.SiblingIndex(),
                  JobsScreen().questFinishedPopUp.positionSwitcher->transform.SiblingIndex())
            << "a result would hide the next offer";
    });
    EXPECT_FALSE(room.Wait(0, pause - 2, IsOffered));
    EXPECT_TRUE(room.Wait(0, 4, IsOffered));

    // Offers can be answered with a gamepad, too.
    room.On(0, [] { Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop")); });
    room.RunSeconds(0.5);
    const int pad = room.On(0, [] { return Input().PlugIn("Gamepad", "Pad"); });
    const auto press = [&](Key button) {
        room.On(0, [&] { Input().Press(button, pad); });
        room.RunSeconds(0.1);
        room.On(0, [&] { Input().Release(button, pad); });
        room.RunSeconds(0.1);
    };
    press(Key::PadStart);
    press(Key::PadB);
    EXPECT_TRUE(room.On(0, IsOffered)) << "this B only ends the free choice";
    press(Key::PadX);
    EXPECT_TRUE(room.Wait(0, 1, [] {
        return JobsScreen().questFinishedPopUp.questFailedPopUp.pivot->ActiveInHierarchy();
    })) << "he has taken it";
}

TEST(Jobs, TwoThatFailTogetherBringOneOffer) {
    WorkersRoom room(1);
    const auto offers = [&] {  // number of offers within a minute, each rejected at once
        int count = 0;
        for (int i = 0; i < 60; ++i) {
            room.RunSeconds(1);
            room.On(0, [&] {
                if (!IsOffered()) return;
                ++count;
                JobsScreen().ConfirmOrRejectQuest(false);
            });
        }
        return count;
    };
    room.On(0, [] { Jobs().shorQuestTime = true; });
    const int usual = offers();
    EXPECT_GE(usual, 8);
    for (int i = 0; i < 2; ++i) room.Take(0, "CourierQuest");
    room.On(0, [] { Jobs().FailAllQuests(); });
    EXPECT_LE(std::abs(offers() - usual), 1);
}

TEST(Jobs, EndWithTheLifeOfWhoDoesThem) {
    WorkersRoom room(2);
    room.RunSeconds(4);  // until the players can be hurt
    const auto begin = [&] {
        return room.On(0, [] {
            const auto data = *QuestsConfig::Instance().GetQuestById("BusDriverQuest");
            GameObject& stop = GameObject::Create("Route");
            stop.SetTag("BusRoute");
            stop.AddComponent<BusRoute>().BusStopPoints.emplace_back(stop.AddComponent<BusStopPoint>());
            Jobs().currentSuggestedQuestData = data;
            Jobs().ConfirmQuest();
            return Jobs().activeQuests.back();
        });
    };
    const auto failed = [&](const Ref<QuestBase>& quest) {
        return room.On(0, [&] { return quest->State == JobState::Failed; });
    };
    // A job ends with the player's first life, and with his second one as well.
    for (int life = 0; life < 2; ++life) {
        const auto quest = begin();
        EXPECT_FALSE(failed(quest));
        room.On(0, [] { TarnwickOnline::bl_GameManager::Instance()->Suicide(false); });
        room.Settle();
        EXPECT_TRUE(failed(quest));
        room.RunSeconds(4);
        room.On(0, [] { LocalPlayer::OnRespawnAsked->Raise(); });
        room.RunSeconds(2);
        room.On(0, [] {
            const auto& result = *JobsScreen().questFinishedPopUp.positionSwitcher;
            EXPECT_EQ(result.GetComponent<CanvasRect>()->AnchoredPosition(), result.openPos)
                << "the death screen lay over it";
        });
        room.RunSeconds(3);
    }
    const auto quest = begin();
    room.On(0, [] { RPStartWindow::Instance()->SetNewRole(Medic); });
    EXPECT_TRUE(failed(quest));
    EXPECT_GT(room.Copies(1), 0);
    room.RunSeconds(16);
    EXPECT_EQ(room.Copies(1), 0);

    // A player who leaves takes his job with him, on all devices. Here he is the host, too.
    begin();
    room.Settle();
    EXPECT_EQ(room.Copies(1), 1);
    room.On(0, [] { Realtime().LeaveRoom(); });
    room.Settle();
    EXPECT_EQ(room.Copies(1), 0);
}

// The player keeps his own gun meanwhile, and holds it again when the last of these jobs has ended.
TEST(Jobs, LendTheirToolsOnlyForAsLongAsTheyNeedThem) {
    WorkersRoom room(1);
    room.Become(0, Military);
    room.RunSeconds(1);
    const auto tool = [&] {
        room.RunSeconds(0.5);
        return room.On(0, [] { return NetPlayer::Instance()->InHand(); });
    };
    EXPECT_EQ(tool(), HandTool::Firearm);
    const int gun = room.On(0, [] { return NetPlayer::Instance()->Weapons->GetCurrentGunID(); });
    const std::vector<Ref<QuestBase>> jobs{room.Take(0, "ManoeuvreFiresQuest"), room.Take(0, "ManoeuvreFiresQuest")};
    EXPECT_EQ(tool(), HandTool::WaterGun);
    room.On(0, [&] { jobs[0]->FailQuest(); });
    EXPECT_EQ(tool(), HandTool::WaterGun);
    room.On(0, [&] { jobs[1]->FailQuest(); });
    EXPECT_EQ(tool(), HandTool::GravityGun);
    room.On(0, [] { ChangeWeaponPanel::Instance()->MainGunButtn_OnClick(); });
    EXPECT_EQ(tool(), HandTool::Firearm);
    EXPECT_EQ(room.On(0, [] { return NetPlayer::Instance()->Weapons->GetCurrentGunID(); }), gun);

    room.Take(0, "ManoeuvreFiresQuest");
    EXPECT_EQ(tool(), HandTool::WaterGun);
    room.Become(0, BusDriver);
    EXPECT_EQ(tool(), HandTool::Firearm) << "that of the new role";
}

// --- In the city ---

class CityOfWork : public Workers<MapRoom> {
public:
    explicit CityOfWork(int players)
        : Workers("Rp_City", players, {.name = "room", .properties = {{"GameMode", "RolePlay"}}}) {
        for (int player = 0; player < players; ++player) Come(player, Courier);
        Wait(0, 60, [] { return Navigation().IsBuilt(); });
    }
    // Moves the player to each place to which the arrows lead him.
    void GoToTargets(int player, const QuestBase& quest) {
        const auto stage = quest.objectives[size_t(quest.currentObjectiveIndex)];
        auto targets = stage->subObjectives;
        if (targets.empty()) targets = {stage};
        for (const auto& target : targets) {
            EXPECT_FALSE(target->TargetPosition == Vector3::Zero);
            On(player, [&] {
                EXPECT_TRUE(CourierQuest::CanReachTarget(target->TargetPosition));
                NetPlayer::Instance()->MoveTo(target->TargetPosition + Vector3::Up * 0.1f);
            });
            RunSeconds(0.2);
        }
    }
};

// The host's device moves it until somebody else takes it.
TEST(RolePlayCity, LetsHostAndGuestTakeWhatLiesAbout) {
    CityOfWork room(2);
    for (const int player : {1, 0}) {
        const LooseThing& thing = room.First<LooseThing>(player);
        auto as = room.As(player);
        EXPECT_EQ(thing.View().IsMine(), player == 0);
        EXPECT_TRUE(NetPlayer::Instance()->WeaponGravyGun->MayTake(*thing.GetComponentInChildren<Collider>(true)));
    }
}

// The friend's device simulates the things from then on.
TEST(RolePlayCity, LeavesAPlayersThingsToHimAfterHeHasLookedAtAnotherWindow) {
    WorkersRoom room(2);
    const auto place = [&](GameObjectType type, Vector3 at) {
        const int view = room.On(1, [&] {
            auto* registry = GameObjectManager::Instance();
            return registry->SpawnNewObjectInRealtimeNetwork(type, at, {}, true, false, "")->View().Id();
        });
        room.RunSeconds(2);
        return view;
    };
    const int car = place(GameObjectType::PlatformCar, {0, 0.3f, 15}),
              fridge = place(GameObjectType::Fridge, {8, 0, 15});
    room[1].SetFocused(false);
    room.RunSeconds(1);
    room[1].SetFocused(true);
    for (const int player : {0, 1}) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        const NetworkView &ofCar = *Realtime().FindView(car), &ofFridge = *Realtime().FindView(fridge);
        ASSERT_TRUE(ofFridge.Owner() == 1 && ofCar.Owner() == 1);
        auto& thing = *ofFridge.GetComponentInChildren<InteractableGravyObject>();
        NetPlayer::Instance()->MoveTo(
            ofCar.GetComponentInChildren<CarEnterTrigger>()->transform.Position().WithY(0.1f));
        room.RunSeconds(0.5);
        EXPECT_EQ(bool(MainUIManager::Instance()->inCarButton->ActiveCarTrigger), player == 1);
        EXPECT_EQ(NetPlayer::Instance()->WeaponGravyGun->MayTake(*thing.GetComponentInChildren<Collider>()),
                  player == 1);
        GameObjectManager::ConnectPropsToPlatform(*ofCar.GetComponentInChildren<IVehicle>(), thing.gameObject);
        EXPECT_EQ(bool(thing.GetComponent<GluedPart>()), player == 1);
    }
}

// Otherwise a player who comes into the city could stand in the middle of a fire.
TEST(Jobs, LieFarFromWherePlayersStart) {
    CityOfWork room(1);
    auto as = room.As(0);
    const Bounds start = TarnwickOnline::Map::Instance()->Spawner->bounds;
    std::set<int> quarters;
    for (int i = 0; i < 1000; ++i) {
        const Vector3 place = QuestBase::GetRandomPointOnMap(5);
        ASSERT_GE(Vector3::Distance(start.ClosestPoint(place), place), 30) << i;
        quarters.insert((place.x > 0) + 2 * (place.z > 0));
    }
    EXPECT_EQ(quarters.size(), 4u);
}

TEST(Jobs, ACourierIsPaidForEachCustomer) {
    CityOfWork room(1);
    auto& quest = dynamic_cast<CourierQuest&>(room.Take(0, "CourierQuest"));
    const int reward = room.On(0, [] { return Jobs().CurrentReward(); }), before = room.On(0, CoinsNow);
    const auto line = [&] { return room.On(0, [&] { return JobsScreen().objectivesTxts.at(&quest)->GetText(); }); };
    const auto pointers = [&] {
        room.RunSeconds(0.1);
        return room.On(0, [] { return Jobs().pointerManager->GetComponentsInChildren<PointerIcon>().size(); });
    };
    const std::string fetch = quest.questData.objectives[0].target, deliver = quest.questData.objectives[1].target;
    EXPECT_EQ(line(), fetch);
    EXPECT_EQ(pointers(), 1u);
    const GameObject& mark = quest.targetRestaurantPoint->GetTransform().Child(0).gameObject;
    EXPECT_TRUE(mark.ActiveSelf());
    room.GoToTargets(0, quest);
    EXPECT_FALSE(mark.ActiveSelf());
    const int customers = quest.deliveryPoints;
    EXPECT_EQ(line(), deliver + ": 0/" + std::to_string(customers));
    EXPECT_EQ(pointers(), size_t(customers));
    room.On(0, [&] { NetPlayer::Instance()->MoveTo(quest.objectives[1]->subObjectives[0]->TargetPosition); });
    room.RunSeconds(0.1);
    EXPECT_EQ(line(), deliver + ": 1/" + std::to_string(customers));
    EXPECT_EQ(pointers(), size_t(customers - 1));
    room.GoToTargets(0, quest);
    EXPECT_EQ(quest.State, JobState::Completed);
    EXPECT_EQ(room.On(0, CoinsNow), before + customers * reward);
    room.On(0, [&] {
        const auto& done = JobsScreen().questFinishedPopUp.questComplitedPopUp;
        EXPECT_TRUE(done.pivot->ActiveInHierarchy());
        EXPECT_EQ(done.questRewardTxt->GetText(), std::to_string(customers * reward));
    });
}

// Does each kind of job as it is meant to be done, whatever the job is called.
class Worker {
public:
    Worker(CityOfWork& room, QuestBase& quest) : room(room), quest(quest) {}
    void Finish() {
        if (quest.GetComponent<CourierQuest>()) {
            room.GoToTargets(0, quest);
            room.GoToTargets(0, quest);
        } else if (auto* fires = quest.GetComponent<FirefightingQuest>()) {
            room.GoToTargets(0, quest);
            room.On(0, [&] {
                for (const auto& fire : std::vector(fires->fireFields))
                    for (int i = 0; i < 200 && fire && fire->hp > 0; ++i) fire->PutOutFire();
            });
        } else if (quest.GetComponent<BusDriverQuest>()) {
            Drive();
        } else if (quest.questData.questForRole == Killer) {
            room.Wait(0, 2, [&] { return quest.State == JobState::InProgress; });
            room.On(0, [] { NetPlayer::Instance()->OnKill(*Realtime().CurrentRoom()->Find(2)); });
        } else {
            room.On(0, [&] { quest.CompleteQuest(); });  // an arrest, which the tests of the police try
        }
        room.RunSeconds(0.2);
    }

private:
    void Drive() {
        for (size_t stop = 0; stop < quest.objectives.size(); ++stop) {
            EXPECT_EQ(quest.currentObjectiveIndex, int(stop));
            room.On(0, [&] {
                auto& car = *ViewController::Instance()->activeCarController;
                car.transform.SetPosition(quest.objectives[stop]->TargetPosition + Vector3::Up * 0.5f);
                car.RB->SetVelocity({});
            });
            room.RunSeconds(1.5);
        }
    }

    CityOfWork& room;
    QuestBase& quest;
};

void BoardBus() {
    for (auto* bus : FindComponents<BusDriverQuestGenerator>())
        if (bus->_carEnterTrigger) return void(bus->_carEnterTrigger->TryEnterCar());
}

TEST(Jobs, EachOfTheTableCanBeDoneAndPays) {
    CityOfWork room(2);
    const auto quests = room.On(0, [] { return QuestsConfig::Instance().quests; });
    std::set<RolesConfig::RoleType> professions;
    for (const QuestsConfig::QuestData& row : quests) {
        SCOPED_TRACE(row.questID);
        professions.insert(row.questForRole);
        for (const std::string* text : {&row.questName, &row.description, &row.completeMessage, &row.failMessage})
            EXPECT_FALSE(text->empty());
        room.Become(0, row.questForRole);
        if (row.questID == "BusDriverQuest") {
            room.On(0, BoardBus);
            ASSERT_TRUE(room.Wait(0, 3, IsOffered)) << "in the bus at once";
        } else if (row.questID == "PolicemanQuest") {
            room.On(0, [] { NetPlayer::Instance()->policeman->lastCriminal = 2; });
        }
        const int before = room.On(0, CoinsNow), level = room.On(0, [&] {
            return RolesConfig::GetOrCreateRolePlayerData(row.questForRole).questsCompliedTotal;
        });
        const Ref<QuestBase> quest(room.Take(0, row.questID));
        EXPECT_EQ(quest->questData.questID, row.questID);
        Worker(room, *quest).Finish();
        EXPECT_TRUE(!quest || quest->State == JobState::Completed);
        room.On(0, [&] {
            EXPECT_GT(CoinsNow(), before);
            EXPECT_EQ(RolesConfig::GetOrCreateRolePlayerData(row.questForRole).questsCompliedTotal, level + 1);
            EXPECT_TRUE(Jobs().activeQuests.empty());
        });
    }
    EXPECT_EQ(professions.size(), 9u);
}

// --- Buses ---

int Buses() { return int(FindComponents<BusDriverQuestGenerator>().size()); }

TEST(Buses, StandThereOnceWhoeverIsTheHost) {
    WorkersRoom room(2);
    const auto park = [&](int player) {
        auto as = room.As(player);
        GameObject::Create("Buses").AddComponent<BusSpawner>([](BusSpawner& buses) {
            for (const float x : {-15.0f, 0.0f, 15.0f}) {
                Transform& place = GameObject::Create("BusPoint").GetTransform();
                place.SetPosition({x, 0.2f, 20});
                buses._busPoints.emplace_back(place);
            }
        });
    };
    park(0);
    park(1);
    room.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_EQ(room.On(player, Buses), 3);
    room.On(0, [] { Realtime().LeaveRoom(); });
    room.RunSeconds(8);  // a new host makes sure that there are buses
    EXPECT_EQ(room.On(1, Buses), 3);
    const int late = room.ComeLate();
    park(late);
    room.RunSeconds(8);
    EXPECT_EQ(room.On(late, Buses), 3);
    room.On(1, [] { Realtime().LeaveRoom(); });
    room.RunSeconds(8);
    EXPECT_EQ(room.On(late, Buses), 3);
}

TEST(Buses, OfferRoundsOnlyToTheDriverAndNotToColleaguesWhoRideAlong) {
    CityOfWork room(2);
    for (const int player : {0, 1}) {
        room.Become(player, BusDriver);
        room.On(player, BoardBus);
        room.RunSeconds(1);
    }
    const auto sits = [&](int player) {
        return room.On(player, [] { return bool(ViewController::Instance()->vehicle); });
    };
    EXPECT_TRUE(sits(0) && sits(1));
    EXPECT_TRUE(room.Wait(0, 3, IsOffered));
    EXPECT_FALSE(room.Wait(1, 6, IsOffered));
}

TEST(Buses, OfferTheirDriverRoundsUntilHeIsOutHoweverThatCameAbout) {
    CityOfWork room(1);
    // Players of other professions are asked at the door whether they want to become drivers, as long as there is a
    // bus.
    const auto isAsked = [&] {
        room.RunSeconds(1);
        return room.On(0,
                       [] { return ChangeProfessionPopup::Instance()->_popup->_canvasGroup->gameObject.ActiveSelf(); });
    };
    const Ref<BusDriverQuestGenerator> bus(room.On(0, [] { return FindComponent<BusDriverQuestGenerator>(); }));
    const Vector3 door = bus->_carEnterTrigger->transform.Position();
    for (const Vector3 place : {door, Vector3(0, 1, 0), door}) {  // as if the player went through portals
        room.On(0, [&] { NetPlayer::Instance()->MoveTo(place); });
        EXPECT_EQ(isAsked(), place == door);
    }
    room.On(0, [&] { Realtime().DestroyForAll(bus->transform.Parent()->gameObject); });
    EXPECT_FALSE(isAsked());

    room.Become(0, BusDriver);
    room.RunSeconds(2);
    const std::vector<std::function<void()>> waysOut = {
        [] { FindComponent<VehicleExitButton>(true)->ExitCar(); },
        [] { ViewController::Instance()->ActivateCharacter(false); },
        [] { TarnwickOnline::bl_GameManager::Instance()->Suicide(false); },
        [] {
            Realtime().DestroyForAll(ViewController::Instance()->activeCarController->transform.Parent()->gameObject);
        },
    };
    for (size_t way = 0; way < waysOut.size(); ++way) {
        SCOPED_TRACE(way);
        room.On(0, BoardBus);
        ASSERT_TRUE(room.Wait(0, 2, IsOffered));
        room.On(0, [] { EXPECT_EQ(Jobs().currentSuggestedQuestData->questID, "BusDriverQuest"); });
        room.On(0, [] { JobsScreen().ConfirmOrRejectQuest(false); });
        EXPECT_FALSE(room.Wait(0, 4, IsOffered));
        ASSERT_TRUE(room.Wait(0, 2, IsOffered));
        QuestBase& quest = room.Take(0);
        EXPECT_EQ(quest.State, JobState::InProgress);
        room.On(0, waysOut[way]);
        room.RunSeconds(0.2);
        EXPECT_EQ(quest.State, JobState::Failed);
        room.On(0, [] {
            for (const auto* stop : FindComponents<BusStopPoint>()) EXPECT_FALSE(stop->_fx->ActiveSelf());
        });
        EXPECT_FALSE(room.Wait(0, 8, [] {
            return IsOffered() && Jobs().currentSuggestedQuestData->questID == "BusDriverQuest";
        })) << "on foot";
        if (way == 2) {
            room.On(0, [] { LocalPlayer::OnRespawnAsked->Raise(); });
            room.RunSeconds(2);
        }
    }
}

}  // namespace
}  // namespace game
