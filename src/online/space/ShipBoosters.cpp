#include "online/space/ShipBoosters.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "modes/MissionsController.h"
#include "online/play/ResourcesManager.h"
#include "online/session/NetPlayer.h"
#include "online/space/StartShip_Vehicle.h"
#include "player/ViewController.h"
#include "services/AdsManager.h"

namespace game::TarnwickOnline {

static constexpr const char* invisible = "ShipInvisible";  // key of a player's property

// The place tells one booster from another.
std::string MissionLoot::TakenKey() const {
    const Vector3 place = transform.Position();
    return Format("BoosterTaken {0} {1}", int(place.x), int(place.z));
}

void MissionLoot::OnRoomProperties(const ValueTable&) {
    if (const Room* room = Realtime().CurrentRoom())
        takenDuring = std::max(takenDuring, room->Get<int>(TakenKey(), -1));
}

void MissionLoot::OnTriggerEnter(Collider& other) {
    const auto* ship = other.GetComponentInParent<StartShip_Vehicle>();
    const auto boosters = ShipBoosters::Instance();
    const auto missions = MissionsController::Instance();
    if (!ship || !ship->Active || !boosters || !missions || takenDuring == missions->Won()) return;
    takenDuring = missions->Won();
    if (Room* room = Realtime().CurrentRoom()) room->Set(TakenKey(), takenDuring);
    boosters->ActivateBooster(_type);
}

void MissionLoot::Update() {
    const auto missions = MissionsController::Instance();
    const bool there = !missions || takenDuring != missions->Won();
    if (std::exchange(isThere, there) == there) return;
    GetComponent<Collider>()->SetEnabled(there);
    for (Transform* part : transform.Children()) part->gameObject.SetActive(there);
}

void ShipBoosters::ActivateBooster(MissionLoot::Type type) {
    const auto apply = [self = Ref<ShipBoosters>(this), type] {
        if (self) self->Apply(type);
    };
    AdsManager::ShowRewardedAd(apply, {}, "UseShipBooster", std::string(NameOf(type)), false);
}

void ShipBoosters::Apply(MissionLoot::Type type) {
    if (type == MissionLoot::Type::Ship) return ReplaceShip();
    const bool speed = type == MissionLoot::Type::Speed;
    float& value = speed ? _boosterSpeedValue : _boosterInvisibilityValue;
    value += speed ? 30 : 20;
    const auto& shown = speed ? _speedBoosterRenderer : _invisibilityBoosterRenderer;
    if (shown.TimerLine) shown.TimerLine->SetRange(0, value);
}

// Puts the player into the best kind of ship, where he is.
void ShipBoosters::ReplaceShip() {
    StartShip_Vehicle* old = StartShip_Vehicle::Flown();
    ViewController* view = ViewController::Instance();
    if (!old || !view) return;
    const Pose place{old->transform.Position(), old->transform.Rotation()};
    view->ActivateCharacter(false);
    Remove(old->gameObject);
    const GameObject* made = ResourcesManager::Instantiate(
        ResourcesManager::GetItemPrefabName(GameObjectCategory::Ships, "SpaceShip_3"), place.position, place.rotation);
    if (auto* ship = made ? made->GetComponent<StartShip_Vehicle>() : nullptr) view->ActivateCar(*ship);
}

// --- The time that is left ---

void ShipBoosters::Update() {
    for (float* value : {&_boosterSpeedValue, &_boosterInvisibilityValue})
        *value = std::max(*value - Time().Delta(), 0.0f);
    Show(_speedBoosterRenderer, _boosterSpeedValue);
    Show(_invisibilityBoosterRenderer, _boosterInvisibilityValue);
    TellRoom();
}

void ShipBoosters::Show(const BoosterRendererPreset& shown, float value) {
    if (shown.Holder) shown.Holder->SetActive(value > 0);
    if (shown.TimerLine && value > 0) shown.TimerLine->SetValue(value);
}

// Tells the room whether the player is invisible, as other devices may control the enemies.
void ShipBoosters::TellRoom() {
    if (told == BoosterInvisibilityActive()) return;
    told = !told;
    Realtime().Me().Set(invisible, told);
}

void ShipBoosters::OnDestroy() {
    if (told) Realtime().Me().Set(invisible, false);
}

bool ShipBoosters::Hides(const NetPlayer& player) {
    const Room* room = Realtime().CurrentRoom();
    const NetworkView* view = room ? ViewOf(player.gameObject) : nullptr;
    const Player* owner = view ? room->Find(view->Creator()) : nullptr;
    return owner && owner->Get<bool>(invisible);
}

}  // namespace game::TarnwickOnline
