// The player on this device in a car: what he sees, has on the screen and steers from his seat.

#include "vehicles/CarController.h"
#include "actors/CombatActorBase.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioListener.h"
#include "modes/roleplay/police/PoliceLight.h"
#include "online/vehicles/Car_Turret.h"
#include "player/CharacterHealth.h"
#include "player/SeatOfPlayer.h"
#include "player/ViewController.h"
#include "vehicles/GameController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/kit/Wheel.h"
#include "vehicles/tank/TanksController.h"
#include "world/CarKamikadze.h"

namespace game::Trundor {

static void Show(const Ref<GameObject>& object, bool on) {
    if (object) object->SetActive(on);
}

IVehicle::VehicleType CarController::Type() const {
    return GetComponent<TanksController>() ? VehicleType::Tank : VehicleType::Car;
}

CombatActorBase* CarController::Mount() const {
    return isCharacter ? GetComponentInParent<CombatActorBase>(true) : nullptr;
}

Transform& CarController::TargetTransform() {
    Transform* parent = transform.Parent();
    return isCharacter && parent ? *parent : transform;
}

std::vector<Ref<GameObject>> CarController::Controls(const ViewController& view) const { return view.vehicleView; }

bool CarController::Activate(SeatType seat) {
    Active = seat == SeatType::Driver;
    BlockControl = !Active && !HasComputerDriver();
    if (Active)  // the driver may have got out while somebody else got in
        CustomGameplayTools::InvokeActionForAllGameTypes(&CarController::HearPlayerIn, this, {true},
                                                         Target::All.LatestOnly());
    if (Tag() != "Vehicles" && !isCharacter) SetEnabled(true);
    ViewController* view = ViewController::Instance();
    const auto* actor = GetComponentInParent<CombatActorBase>(true);
    const bool aims = actor ? isCharacter && actor->weaoponsController : Tag() == "Vehicles";
    if (view) Show(view->tankCrosshair, aims || seat == SeatType::Rifleman);
    if (!LookFrom(seat)) return false;
    if (characterHealth) characterHealth->SetEnabled(true);
    ViewController::OnOutFromCar->Raise(false);
    if (!view) return true;
    view->carKamikadze = Ref<CarKamikadze>(GetComponent<CarKamikadze>());
    Show(view->lightButton, GetComponentInChildren<PoliceLight>(true));
    Show(view->explosiveButton, bool(view->carKamikadze));
    return true;
}

// Chooses the player's camera for his seat: behind the car for the driver, on the gun for a gunner, and the passengers'
// own camera if the car has one. Returns false if there is none.
bool CarController::LookFrom(SeatType seat) {
    GameController* vehicles = GameController::Instance();
    if (!vehicles) LoggerHelper::LogError("GameController.Instance == null");
    const auto* player = vehicles ? vehicles->SetCar(*this, seat) : nullptr;
    const bool rides = seat == SeatType::Passenger && PassengerActivator;
    if (PassengerActivator) rides ? PassengerActivator->Activate() : PassengerActivator->Deactivate();
    if (seat == SeatType::Rifleman || IsWeapon) {
        if (vehicles) vehicles->SetVehiclePlayerControllerActive(false);  // the dashboard would be in the gunner's way
        if (Turret) Turret->Activate(SeatOfPlayer::Id());
        MyCamera = Turret ? Turret->MyCamera : Ref<Camera>();
        return bool(MyCamera);
    }
    const bool ownView = rides && PassengerActivator->MyCamera;
    if (rides && !ownView) PassengerActivator->Deactivate();
    if (vehicles) vehicles->SetVehiclePlayerControllerActive(!ownView);
    MyCamera = ownView ? PassengerActivator->MyCamera : player ? player->baseCamera : Ref<Camera>();
    return bool(MyCamera);
}

void CarController::Deactivate() {
    MyCamera = {};
    if (PassengerActivator) PassengerActivator->Deactivate();
    if (GameController* vehicles = GameController::Instance()) vehicles->SetVehiclePlayerControllerActive(false);
    if (auto* ears = GetComponent<AudioListener>()) ears->SetEnabled(false);
    SetMassToDouble();
    if (CombatActorBase* mount = Mount()) mount->ride.PlayerExit();
    if (auto* tornado = GetComponentInParent<TornadoController>(true)) tornado->SetControlledByPlayer(false);
    if (!std::exchange(Active, false)) return;  // only a passenger got out: the car goes on
    BlockControl = !HasComputerDriver();
    for (const Ref<Wheel>& wheel : Wheels) {  // nobody steps on the gas any more
        if (!wheel) continue;
        wheel->SetMotorTorque(0, true);
        wheel->SetBrakeTorque(0);
    }
    if (characterHealth) characterHealth->SetEnabled(false);
    CustomGameplayTools::InvokeActionForAllGameTypes(&CarController::HearPlayerIn, this, {false},
                                                     Target::All.LatestOnly());
}

// The player cannot get off an actor while it fights.
bool CarController::HoldsPlayer() const {
    const CombatActorBase* mount = Mount();
    return mount && !mount->dead && !mount->freezed && mount->DefaultTypeOfActor != TypeOfActor::Vorlims &&
           mount->anim && mount->anim->GetBool("inFightLayer");
}

}  // namespace game::Trundor
