// Hides the controls of a vehicle that a passenger, or a player of soccer, can't use.

#include <algorithm>

#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/ui/Button.h"
#include "player/LookJoystick.h"
#include "player/SeatOfPlayer.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "vehicles/VehicleSeats.h"

namespace game {

using TarnwickOnline::SeatType;

namespace {

bool HasName(const GameObject& object, std::string_view name) {
    return std::ranges::equal(object.name, name,
                              [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); });
}

// Whether a passenger needs the control: the exit button, or the area to look round.
bool IsWayOut(const GameObject& control) {
    return control.GetComponent<VehicleExitButton>() || control.GetComponent<LookJoystick>() ||
           (control.GetComponent<Button>() && (HasName(control, "ButtonExit") || HasName(control, "ExitButton")));
}

void HideAllNamed(Transform& below, std::string_view name) {
    if (HasName(below.gameObject, name)) below.gameObject.SetActive(false);
    for (Transform* child : below.Children()) HideAllNamed(*child, name);
}

}  // namespace

bool ViewController::IsPassenger() const {
    const auto* seat = vehicle && vehicle->Seats ? vehicle->Seats->GetPlayerSeat(SeatOfPlayer::Id()) : nullptr;
    return GameStatus::IsOnline() && seat && seat->Type == SeatType::Passenger;
}

void ViewController::ShowForNow(const Ref<GameObject>& control, bool shown) {
    if (!control) return;
    if (std::ranges::none_of(trimmed, [&](const auto& each) { return each.first == control; }))
        trimmed.emplace_back(control, control->ActiveSelf());
    control->SetActive(shown);
}

// Hides all parts of the control that don't lead out of the vehicle. Returns whether the player can get out with the
// rest.
bool ViewController::KeepWayOut(GameObject& control) {
    if (!control.ActiveSelf()) return false;
    if (IsWayOut(control)) return true;
    bool leadsOut = false;
    for (Transform* child : control.GetTransform().Children()) leadsOut |= KeepWayOut(child->gameObject);
    ShowForNow(Ref<GameObject>(control), leadsOut);
    return leadsOut;
}

void ViewController::TrimForPassenger() {
    UndoTrim();
    if (!IsPassenger()) return;
    for (const Ref<GameObject>& control : vehicle->Controls(*this))
        if (control) KeepWayOut(*control);
    for (const auto& control : {tankCrosshair, lightButton, explosiveButton}) ShowForNow(control, false);
}

void ViewController::UndoTrim() {
    for (const auto& [control, active] : std::exchange(trimmed, {}))
        if (control) control->SetActive(active);
}

void ViewController::HideViewSwitchInSoccer() {
    if (ModeRules::Current().ChangesView()) return;
    for (const Ref<GameObject>& control : vehicleView)
        if (control) HideAllNamed(control->GetTransform(), "ChangeView");
}

}  // namespace game
