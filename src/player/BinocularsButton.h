#pragma once

#include <vector>

#include "core/Singleton.h"
#include "scene/ButtonExtended.h"

namespace game {

class BinocularsUI;
class CameraFieldOfView;
class LookJoystick;
class MoveJoystick;

// Held, it gives the player binoculars. The finger that holds it looks round as well.
class BinocularsButton : public SingletonHolder<BinocularsButton> {
public:
    Ref<ButtonExtended> _button;
    Ref<BinocularsUI> _binocularsUI;
    Ref<LookJoystick> _lookJoystick;  // at first the one below the button
    Ref<MoveJoystick> _moveJoystick;
    std::vector<Ref<GameObject>> _objectsToHide;  // meanwhile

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
    std::vector<bool> _objectsToHideState;  // which of them were shown
    bool held = false;
};

}  // namespace game
