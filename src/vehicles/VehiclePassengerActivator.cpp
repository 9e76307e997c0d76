#include "vehicles/VehiclePassengerActivator.h"

#include "online/vehicles/AdvancedCarCameraFollow.h"
#include "player/UserInputManager.h"

namespace game::Trundor {

void VehiclePassengerActivator::SetUp() {
    if (std::exchange(_initialized, true)) return;
    if (!MyCamera) MyCamera = Ref<Camera>(GetComponentInChildren<Camera>(true));
    if (MyCamera)
        _cameraFollow = Ref<TarnwickOnline::AdvancedCarCameraFollow>(
            MyCamera->GetComponent<TarnwickOnline::AdvancedCarCameraFollow>());
}

void VehiclePassengerActivator::Activate() {
    SetUp();
    if (!MyCamera) return;
    _cameraControlInput = {};  // forgets the finger of the last ride
    gameObject.SetActive(true);
    MyCamera->gameObject.SetActive(true);
    if (!_cameraTarget || !_cameraFollow) return;
    // A mouse can't be held like a finger, so the view stays as the mouse has turned it.
    const UserInputManager* input = UserInputManager::Instance();
    _cameraFollow->_canReturn = !input || input->PlatformType() != PlatformType::PC;
    MyCamera->transform.SetPosition(_cameraTarget->Position() +
                                    _cameraTarget->TransformDirection(_cameraFollow->offset));
    MyCamera->transform.LookAt(_cameraTarget->Position() + _cameraTarget->Forward());
}

void VehiclePassengerActivator::Update() {
    if (!MyCamera || !MyCamera->gameObject.ActiveSelf() || !_cameraFollow) return;
    _cameraControlInput.Tick();
    const bool turns = _cameraControlInput.HasInput();
    const Vector2 drag = turns ? _cameraControlInput.Delta() * _inputSensitivity : Vector2();
    _cameraFollow->InputPressed = turns;
    _cameraFollow->InputX = drag.x;
    _cameraFollow->InputY = -drag.y;
}

void VehiclePassengerActivator::Deactivate() {
    SetUp();
    if (MyCamera) MyCamera->gameObject.SetActive(false);
    if (_cameraFollow) {
        _cameraFollow->InputPressed = false;
        _cameraFollow->InputX = _cameraFollow->InputY = 0;
    }
    gameObject.SetActive(false);
}

}  // namespace game::Trundor
