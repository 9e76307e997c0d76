#include "player/BinocularsButton.h"

#include <algorithm>

#include "core/ModeRules.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/CanvasSystem.h"
#include "player/BinocularsUI.h"
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/ShootButton.h"
#include "scene/CameraFieldOfView.h"

namespace game {

// Returns whether a finger presses the object or a control below it. Hiding the object would end that press.
static bool IsHeld(GameObject& object) {
    return std::ranges::any_of(object.GetComponentsInChildren<CanvasRect>(),
                               [](const CanvasRect* part) { return Canvases().IsPressed(part->gameObject); });
}

void BinocularsButton::Wake() {
    if (ModeRules::Current().BuildsCompositions()) {
        gameObject.SetActive(false);
        return;
    }
    instance = Ref<BinocularsButton>(this);
    Initialize();
}

void BinocularsButton::Initialize() {
    if (!_lookJoystick) _lookJoystick = Ref<LookJoystick>(GetComponentInParent<LookJoystick>(true));
    if (_button)
        _button->AddListeners([this](Pointer& pointer) { LookThrough(pointer); },
                              [this](Pointer& pointer) {
                                  if (_lookJoystick) _lookJoystick->OnPointerUp(pointer);
                                  PutDown();
                              });
}

void BinocularsButton::OnEnable() { LocalPlayer::OnDied->Add(*this, &BinocularsButton::OnPlayerDied); }

void BinocularsButton::OnDisable() {
    PutDown();
    LocalPlayer::OnDied->RemoveAll(*this);
}

void BinocularsButton::LookThrough(Pointer& pointer) {
    if (held || !_binocularsUI) return;
    held = true;
    if (ShootButton* trigger = ShootButton::Instance(); trigger && trigger->AimActive) trigger->CancelAim();
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    _cameraFieldOfView = Ref<CameraFieldOfView>(eyes ? eyes->GetComponent<CameraFieldOfView>() : nullptr);
    _binocularsUI->cameraFieldOfView = _cameraFieldOfView;
    _binocularsUI->Show();
    if (_cameraFieldOfView) _cameraFieldOfView->OnBinocularActivated();
    if (_lookJoystick) _lookJoystick->OnPointerDown(pointer);
    if (_moveJoystick) _moveJoystick->gameObject.SetActive(false);
    _objectsToHideState.clear();
    for (const Ref<GameObject>& object : _objectsToHide) {
        _objectsToHideState.push_back(object && object->ActiveSelf());
        if (object && !IsHeld(*object)) object->SetActive(false);
    }
}

void BinocularsButton::PutDown() {
    if (!held) return;
    held = false;
    if (_binocularsUI) _binocularsUI->Hide();
    if (_cameraFieldOfView) _cameraFieldOfView->OnBinocularDeactivated();
    if (_moveJoystick) _moveJoystick->gameObject.SetActive(true);
    for (size_t i = 0; i < _objectsToHide.size(); ++i)
        if (_objectsToHide[i]) _objectsToHide[i]->SetActive(_objectsToHideState[i]);
}

}  // namespace game
