#include "vehicles/control/GameControllerBase.h"

#include <algorithm>

#include "engine/audio/AudioListener.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Settings.h"

namespace game::Trundor {

static VehicleController* LoadVehicle(const std::string& path) {
    const GameObject* original = Resources().Load<GameObject>(path);
    return original ? original->GetComponent<VehicleController>() : nullptr;
}

void GameControllerBase::Start() {
    if (TimeScaleText) TimeScaleText->gameObject.SetActive(false);
    if (StartPositions.empty())
        for (GameObject* place : GameObject::FindAllWithTag("Respawn"))
            StartPositions.emplace_back(place->GetTransform());
    std::erase_if(AllCars, [](const auto& car) { return !car; });
    AllVehicles.clear();
    for (VehicleController* vehicle : FindComponents<VehicleController>()) {
        if (!OwnsVehicle(*vehicle)) continue;
        AllVehicles.emplace_back(vehicle);
        const Ref<Car> car(dynamic_cast<Car*>(vehicle));
        if (car && !std::ranges::count(AllCars, car)) AllCars.push_back(car);
    }
    // A map with places for cars but without a car gets one.
    if (!PlayerCar1 && AllCars.empty() && !StartPositions.empty()) AddFirstCar();
    if (!PlayerCar1 && !AllCars.empty()) PlayerCar1 = AllCars.front();
    VehiclePrefabs.clear();
    for (const auto& vehicle : AllVehicles) VehiclePrefabs.emplace_back(FindPrefab(*vehicle));
}

void GameControllerBase::AddFirstCar() {
    for (const std::string& path : B::GameSettings().AvailableVehicles) {
        const auto* original = dynamic_cast<Car*>(LoadVehicle(path));
        if (!original || !OwnsVehicle(*original)) continue;
        const Pose place{StartPositions.front()->Position(), StartPositions.front()->Rotation()};
        Car* made = Instantiate(original->gameObject, nullptr, &place).GetComponent<Car>();
        AllCars.emplace_back(made);
        AllVehicles.emplace_back(made);
        return;
    }
}

VehicleController* GameControllerBase::FindPrefab(const VehicleController& vehicle) const {
    for (const std::string& path : B::GameSettings().AvailableVehicles)
        if (path.ends_with("/" + vehicle.VehicleName)) return LoadVehicle(path);
    return AllVehicles.front().Get();
}

void GameControllerBase::TakeCar(Car* car) {
    if (PlayerCar1)
        if (auto* ears = PlayerCar1->GetComponent<AudioListener>()) ears->SetEnabled(false);
    PlayerCar1 = Ref<Car>(car);
}

void GameControllerBase::UseCar(Car* car) {
    TakeCar(car);
    Player1 = Ref<InitializePlayer>(UpdateSelectedCar(Player1.Get(), car));
}

void GameControllerBase::SetNextCar() {
    if (AllCars.empty()) return;
    const size_t now = std::ranges::find(AllCars, PlayerCar1) - AllCars.begin();
    UseCar(AllCars[(now == AllCars.size() ? 1 : now + 1) % AllCars.size()].Get());
}

void GameControllerBase::SetNextCar(int index) {
    if (index < 0 || index >= int(AllCars.size()) || !AllCars[index]) return;
    AllCars[index]->transform.SetPosition(PlayerPosition());
    UseCar(AllCars[index].Get());
}

void GameControllerBase::TryResetCar() {
    Pose place;
    if (!StartPositions.empty() && StartPositions.front())
        place = {StartPositions.front()->Position(), StartPositions.front()->Rotation()};
    const size_t at = std::ranges::find(AllVehicles, Ref<VehicleController>(PlayerCar1)) - AllVehicles.begin();
    const auto isCar = [](const auto& vehicle) { return dynamic_cast<Car*>(vehicle.Get()) != nullptr; };
    const auto prefab = PlayerCar1 ? VehiclePrefabs.begin() + std::min(at, VehiclePrefabs.size())
                                   : std::ranges::find_if(VehiclePrefabs, isCar);
    if (prefab == VehiclePrefabs.end() || !*prefab) return;
    if (PlayerCar1) place = {PlayerCar1->transform.Position(), PlayerCar1->transform.Rotation()};

    place.position += Vector3::Up * 2;
    Car* made = Instantiate((*prefab)->gameObject, nullptr, &place).GetComponent<Car>();
    if (PlayerCar1) {
        AllVehicles[at] = Ref<VehicleController>(made);
        std::ranges::replace(AllCars, PlayerCar1, Ref<Car>(made));
        Destroy(PlayerCar1->gameObject);
    }
    UseCar(made);
}

InitializePlayer* GameControllerBase::BindPlayer(InitializePlayer* player, Car& car, const Ref<GameObject>& original) {
    if (player && player->Car != &car) {
        Destroy(player->gameObject);
        player = nullptr;
    }
    if (!player && original) player = Instantiate(*original).GetComponent<InitializePlayer>();
    if (!player) return nullptr;
    if (player->Initialize(&car)) player->gameObject.name = "PlayerController_" + car.Name();
    auto* ears = car.GetComponent<AudioListener>();
    (ears ? *ears : car.gameObject.AddComponent<AudioListener>()).SetEnabled(true);
    player->transform.SetPosition({});
    return player;
}

void GameControllerBase::SetDirectChildActive(Transform* root, std::string_view childName, bool active) {
    if (Transform* child = root ? root->Find(childName) : nullptr) child->gameObject.SetActive(active);
}

}  // namespace game::Trundor
