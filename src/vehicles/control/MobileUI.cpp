#include "vehicles/control/MobileUI.h"

#include "core/OnScreenTriggerEnterExit.h"
#include "player/OnScreenButtonCustom.h"
#include "player/SeatOfPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/VehicleSeats.h"

namespace game::Trundor {

void MobileUI::Start() {
    if (!SelectNextControl) return;
    SelectNextControl->OnClick.Add(*this, &MobileUI::SelectNext);
    SelectControl(SelectedIndex);
}

void MobileUI::SelectNext() { SelectControl((SelectedIndex + 1) % int(AllControls.size())); }

void MobileUI::SelectControl(int index) {
    SelectedIndex = index;
    for (int i = 0; i < int(AllControls.size()); ++i) {
        if (!AllControls[i]) continue;
        if (i != index) {  // buttons that are still held must be let go, as no finger can be lifted from a hidden one
            for (auto* button : AllControls[i]->GetComponentsInChildren<OnScreenButtonCustom>(true)) button->Disable();
            for (auto* area : AllControls[i]->GetComponentsInChildren<OnScreenTriggerEnterExit>(true)) area->Disable();
        } else if (CurrentControlText) {
            CurrentControlText->SetText(AllControls[i]->name);
        }
        AllControls[i]->SetActive(i == index);
    }
}

void MobileUI::OnEnable() {
    const auto show = [](const Ref<GameObject>& control, bool on) {
        if (control) control->SetActive(on);
    };
    const ViewController* view = ViewController::Instance();
    const CarController* car = view ? view->activeCarController.Get() : nullptr;
    if (!car) return;
    using enum TarnwickOnline::VehicleSeats::SeatType;
    const auto* seat = car->Seats ? car->Seats->GetPlayerSeat(SeatOfPlayer::Id()) : nullptr;
    const bool rides = seat && seat->Type == Passenger, tornado = car->GetComponentInParent<TornadoController>(true);
    show(_crosshair, !rides && !tornado && car->IsCombatActor());
    show(_shootButton, !rides && !tornado);
}

}  // namespace game::Trundor
