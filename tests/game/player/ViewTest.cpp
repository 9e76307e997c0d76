#include "engine/data/Resources.h"
#include "engine/ui/Widgets.h"
#include "game/player/PlayScreen.h"
#include "modes/roleplay/police/PoliceLight.h"
#include "modes/roleplay/quests/QuestBase.h"
#include "modes/roleplay/quests/QuestObjective.h"
#include "online/session/NetCore.h"
#include "online/vehicles/Car_Turret.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/PointerManager.h"
#include "player/RespawnButton.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/GameController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/VehicleSeats.h"
#include "world/Bomb.h"
#include "world/CarKamikadze.h"
#include "world/GuidedMissile.h"

using namespace engine;
using namespace game;
using TarnwickOnline::VehicleSeats;

namespace {

// A car with one seat, and a door beside which the player gets out.
struct ParkedCar {
    explicit ParkedCar(PlayScreen& screen) {
        GameObject& object = GameObject::Create("Car");
        object.SetTag("Vehicles");
        object.GetTransform().SetPosition(screen.player.transform.Position() + Vector3(0, 0, 5));
        auto& made = object.AddComponent<Trundor::CarController>();
        made.Seats = object.AddComponent<VehicleSeats>();
        made.Seats->_seats.resize(1);
        GameObject& door = GameObject::Create("Door", &object.GetTransform());
        door.GetTransform().SetLocalPosition({-2, 0, 0});
        car = Ref<Trundor::CarController>(made);
        trigger = Ref<CarEnterTrigger>(door.AddComponent<CarEnterTrigger>());
        trigger->ExitPosition = door.GetTransform();
    }
    void Offer() const { MainUIManager::Instance()->inCarButton->Activate(*trigger); }

    Ref<Trundor::CarController> car;
    Ref<CarEnterTrigger> trigger;
};

}  // namespace

TEST(ViewController, WhoIsReloadingGetsInAsSoonAsTheHandsAreFree) {
    PlayScreen screen;
    const ParkedCar parked(screen);
    parked.Offer();
    screen.player.OnTryPlayReload({.action = nullptr, .phase = ActionPhase::Performed, .value = {}});
    ASSERT_FALSE(screen.player.CanChangeWeapon());
    screen.Tap("InCarButton");
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
    EXPECT_TRUE(screen.RunUntil([&] { return parked.car->playerIn; }, 4));
}

TEST(ViewController, TheButtonsLeadIntoACarWithAFreeSeatAndOutAgain) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const ParkedCar parked(screen);
    parked.car->Seats->TakeSeat(7, -1, 1);
    parked.Offer();
    screen.Tap("InCarButton");
    EXPECT_FALSE(view.IsLocalVehicleViewActive());
    EXPECT_TRUE(FindTapPoint("ShootButton"));

    parked.car->Seats->LeaveSeat(7);
    parked.Offer();
    screen.Tap("InCarButton");
    EXPECT_EQ(view.activeCarController, parked.car);
    const auto& vehicles = *Trundor::GameController::Instance();
    EXPECT_EQ(view.currentCamera, vehicles.Player1->baseCamera);
    EXPECT_TRUE(view.currentCamera->gameObject.ActiveInHierarchy());
    EXPECT_TRUE(parked.car->playerIn);
    EXPECT_FALSE(parked.car->Seats->IsAnySeatAvailable());
    EXPECT_FALSE(FindTapPoint("ShootButton"));
    EXPECT_FALSE(FindTapPoint("InCarButton"));

    screen.Tap("VehicleExitButton");
    EXPECT_FALSE(view.IsLocalVehicleViewActive());
    EXPECT_EQ(view.currentCamera, screen.player.cameraWorld);
    EXPECT_FALSE(vehicles.Player1);
    EXPECT_TRUE(parked.car->Seats->IsAnySeatAvailable());
    EXPECT_TRUE(FindTapPoint("ShootButton"));
    EXPECT_LT(Vector3::Distance(screen.player.transform.Position().WithY(0),
                                parked.trigger->ExitPosition->Position().WithY(0)),
              1);
}

TEST(ViewController, AVehicleCanBeDrivenAgainAfterADeathInItAndItsEndThrowsThePlayerOut) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const ParkedCar parked(screen);
    parked.Offer();
    screen.Tap("InCarButton");
    screen.player.characterHealth->TakeDamageDisabled(1000);
    screen.RunFrames(2);
    screen.Tap("RespawnWithBazookaButton");
    screen.RunRealSeconds(1);
    EXPECT_FALSE(view.IsLocalVehicleViewActive());
    EXPECT_TRUE(Trundor::GameController::Instance()->gameObject.ActiveSelf());
    ASSERT_TRUE(parked.car);

    parked.Offer();
    screen.Tap("InCarButton");
    EXPECT_EQ(view.activeCarController, parked.car);
    EXPECT_FALSE(parked.car->BlockControl);
    EXPECT_TRUE(FindTapPoint("VehicleExitButton"));
    screen.RunRealSeconds(2);
    screen.player.characterHealth->TakeDamageDisabled(10);
    EXPECT_EQ(screen.player.characterHealth->health, 90) << "the protection after a death has ended";

    Destroy(parked.car->gameObject);
    screen.RunFrames(2);
    EXPECT_EQ(view.currentCamera, screen.player.cameraWorld);
    EXPECT_TRUE(FindTapPoint("ShootButton"));
    EXPECT_FALSE(FindTapPoint("VehicleExitButton"));
}

TEST(ViewController, PlayersWhoGoOnWhileEveryoneSleepsStandBesideTheirVehicle) {
    PlayScreen screen;
    const ParkedCar parked(screen);
    parked.Offer();
    screen.Tap("InCarButton");
    screen.player.characterHealth->TakeDamageDisabled(1000);
    GameObject::Create("Go on while everyone sleeps").AddComponent<ContinueWithBazookaButton>().Respawn();
    screen.RunRealSeconds(0.5);
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
    EXPECT_TRUE(FindTapPoint("ShootButton"));
}

TEST(ViewController, SpecialCarsHaveButtonsOfTheirOwn) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const ParkedCar parked(screen);
    view.ActivateCar(*parked.car);
    EXPECT_FALSE(FindTapPoint("PoliceLightButton"));
    EXPECT_FALSE(FindTapPoint("CarExplosiveButton"));
    view.ActivateCharacter(true);

    GameObject& blue = GameObject::Create("Blue light", &parked.car->transform);
    blue.SetActive(false);
    auto& light = parked.car->gameObject.AddComponent<PoliceLight>();
    light.lights.emplace_back().light = blue;
    light.switchTime = 10;
    auto& bomb = GameObject::Create("Bomb", &parked.car->transform).AddComponent<Bomb>();
    parked.car->gameObject.AddComponent<CarKamikadze>().bomb = Ref<Bomb>(bomb);
    view.ActivateCar(*parked.car);
    screen.Tap("PoliceLightButton");
    EXPECT_TRUE(blue.ActiveSelf());
    screen.Tap("PoliceLightButton");
    EXPECT_FALSE(blue.ActiveSelf());
    screen.Tap("CarExplosiveButton");
    EXPECT_FALSE(view.IsLocalVehicleViewActive()) << "he is out before it explodes";
    EXPECT_FALSE(bomb.active);
    screen.RunRealSeconds(0.12);
    EXPECT_TRUE(bomb.active);
}

TEST(ViewController, TheSeatDecidesWhatOneSees) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const ParkedCar parked(screen);
    const auto eyes = [&](const char* name) -> Camera& {
        GameObject& object = GameObject::Create(name, &parked.car->transform);
        object.SetActive(false);
        return object.AddComponent<Camera>();
    };
    Camera &ofPassenger = eyes("Passenger's eyes"), &ofGunner = eyes("Gunner's eyes");
    parked.car->PassengerActivator =
        GameObject::Create("Passenger", &parked.car->transform).AddComponent<Trundor::VehiclePassengerActivator>();
    parked.car->PassengerActivator->MyCamera = Ref<Camera>(ofPassenger);
    parked.car->Turret = GameObject::Create("Turret", &parked.car->transform).AddComponent<Car_Turret>();
    parked.car->Turret->MyCamera = Ref<Camera>(ofGunner);

    using TarnwickOnline::NetCore;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    using enum VehicleSeats::SeatType;
    for (const auto& [seat, own] :
         {std::pair(Driver, (Camera*)nullptr), {Passenger, &ofPassenger}, {Rifleman, &ofGunner}}) {
        parked.car->Seats->_seats[0].Type = seat;
        view.ActivateCar(*parked.car);
        const Camera* behind = Trundor::GameController::Instance()->Player1->baseCamera.Get();
        const Camera* camera = own ? own : behind;
        EXPECT_EQ(view.currentCamera, camera) << int(seat);
        for (const Camera* each : {behind, &std::as_const(ofPassenger), &std::as_const(ofGunner)})
            EXPECT_EQ(each->gameObject.ActiveInHierarchy(), each == camera) << int(seat);
        view.ActivateCharacter(true);
        EXPECT_FALSE(camera->gameObject.ActiveInHierarchy());
    }
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
}

TEST(ViewController, APassengerSeesOnlyTheWayOut) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const ParkedCar parked(screen);
    parked.car->Seats->_seats.resize(2);
    parked.car->Seats->_seats[1].Type = VehicleSeats::SeatType::Passenger;
    parked.car->Seats->TakeSeat(7, -1, 1);

    // A panel with a button for getting out, beside controls for the driver.
    GameObject& play = *MainUIManager::Instance()->mainPlayScreen;
    GameObject& panel = Widgets::Place(play, "CarPanel").gameObject;
    GameObject& out = Widgets::MakeButton(panel, "exitbutton", "").gameObject;
    GameObject& gas = Widgets::MakeButton(panel, "Gas", "").gameObject;
    GameObject& hidden = Widgets::MakeButton(panel, "Nitro", "").gameObject;
    GameObject& wheel = Widgets::Place(play, "Wheel").gameObject;
    hidden.SetActive(false);
    for (GameObject* control : {&panel, &wheel}) view.vehicleView.emplace_back(*control);

    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    view.ActivateCar(*parked.car);
    EXPECT_TRUE(out.ActiveInHierarchy());
    EXPECT_FALSE(gas.ActiveSelf());
    EXPECT_FALSE(wheel.ActiveSelf());
    view.ActivateCharacter(false);
    EXPECT_TRUE(gas.ActiveSelf());
    EXPECT_FALSE(hidden.ActiveSelf());
    EXPECT_FALSE(panel.ActiveSelf());

    // The next time the player drives.
    parked.car->Seats->LeaveSeat(7);
    view.ActivateCar(*parked.car);
    EXPECT_TRUE(gas.ActiveInHierarchy());
    EXPECT_TRUE(wheel.ActiveSelf());
    view.ActivateCharacter(false);
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Offline);
}

TEST(GuidedMissile, IsSteeredByTheLookAreaUntilItExplodes) {
    PlayScreen screen;
    ViewController& view = *ViewController::Instance();
    const Vector3 place = screen.player.transform.Position() + Vector3(0, 20, 0);
    GameObject& object = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile"), place, {});
    object.SetActive(true);
    const Ref<GuidedMissile> missile(object.GetComponent<GuidedMissile>());
    missile->ActivateMissile();
    screen.RunRealSeconds(0.5);
    EXPECT_FALSE(FindTapPoint("ShootButton"));
    EXPECT_NEAR(missile->transform.Position().x, place.x, 0.01f);
    EXPECT_GT(missile->transform.Position().z, place.z + 5);

    const auto area = FindTapPoint("MissileLookJoystick");
    ASSERT_TRUE(area);
    Input().TouchDown(1, *area);
    for (int i = 1; i <= 30; ++i) {
        Input().TouchMove(1, *area + Vector2(float(i) * 10, 0));
        screen.RunFrames(1);
    }
    screen.Lift(1);
    EXPECT_GT(missile->transform.Forward().x, 0.3f);
    EXPECT_NEAR(missile->transform.Forward().y, 0, 0.01f);

    screen.Tap("MissileExplosiveButton");
    EXPECT_TRUE(FindTapPoint("ShootButton"));
    EXPECT_FALSE(view.guidedMissile);
}

struct TestQuest : QuestBase {
    void OnQuestStarted() override {}
    void OnQuestCompleted() override {}
};

TEST(PointerManager, PointsToTheTargetsOfAQuestAlsoBehindThePlayer) {
    PlayScreen screen;
    auto& pointers = *FindComponent<PointerManager>();
    auto& quest = GameObject::Create("Quest").AddComponent<TestQuest>();
    const auto at = [](Vector3 place) {
        auto objective = std::make_shared<QuestObjective>();
        objective->TargetPosition = place;
        return objective;
    };
    const Transform& eyes = *ViewController::Instance()->currentTarget;
    const auto towards = [&](float right, float ahead) {
        return eyes.Position() + eyes.Right() * right + eyes.Forward().WithY(0).Normalized() * ahead;
    };
    const auto stage = at(towards(0, 5));  // has parts, which are shown instead of itself
    stage->subObjectives = {at(towards(0, 30)), at(towards(4, -30)), at(towards(-4, -30)), at({})};
    pointers.SetCurrentPointerPos(quest, stage);
    screen.RunFrames(2);
    auto icons = pointers.GetComponentsInChildren<PointerIcon>();
    ASSERT_EQ(icons.size(), 3u);
    Vector3 corners[4];
    pointers.GetComponent<CanvasRect>()->GetWorldCorners(corners);
    EXPECT_NEAR(icons[0]->transform.Position().x, 640, 20);
    EXPECT_EQ(icons[0]->distanceTxt->GetText(), "30");
    EXPECT_NEAR(icons[1]->transform.Position().x, corners[2].x, 0.1f);
    EXPECT_NEAR(icons[2]->transform.Position().x, corners[0].x, 0.1f);
    // As in a vehicle, where the view turns without the player.
    GameObject& other = GameObject::Create("Camera");
    other.GetTransform().SetPose(eyes.Position(), Quaternion::LookRotation((eyes.Right() + eyes.Forward()) * -1));
    ViewController::Instance()->currentCamera = other.AddComponent<Camera>();
    screen.RunFrames(2);
    EXPECT_NEAR(icons[0]->transform.Position().x, corners[2].x, 0.1f);

    stage->subObjectives[0]->wasCompleted = true;
    screen.RunFrames(2);
    EXPECT_EQ(pointers.GetComponentsInChildren<PointerIcon>().size(), 2u);
    Destroy(quest.gameObject);
    screen.RunFrames(2);
    EXPECT_TRUE(pointers.GetComponentsInChildren<PointerIcon>().empty());
}
