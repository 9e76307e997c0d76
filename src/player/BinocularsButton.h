#pragma once

#include <vector>

#include "core/Singleton.h"
#include "scene/ButtonExtended.h"

namespace game {

class BinocularsUI;
class CameraFieldOfView;
class LookJoystick;
class MoveJoystick;

// Gives the player binoculars for as long as it is held. The finger that holds it looks round as well.
class BinocularsButton : public SingletonHolder<BinocularsButton> {
public:
    Ref<ButtonExtended> _button;
    Ref<BinocularsUI> _binocularsUI;
    Ref<LookJoystick> _lookJoystick;  // if not set: the one that contains the button
    Ref<MoveJoystick> _moveJoystick;
    std::vector<Ref<GameObject>> _objectsToHide;  // while the button is held, unless a finger is on them

    void Initialize();
    void OnPlayerDied() { PutDown(); }

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override {
        if (Instance() == this) instance = Ref<BinocularsButton>();
    }

private:
    void LookThrough(Pointer& pointer);
    void PutDown();

    Ref<CameraFieldOfView> _cameraFieldOfView;
    std::vector<bool> _objectsToHideState;  // whether each of them was shown before
    bool held = false;
};

}  // namespace game
