#pragma once

#include <functional>

#include "core/Singleton.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "weapons/WeaponType.h"

namespace game {

// The button with which the player takes a gun seat that he stands at. There is one for all seats.
class TrainTurretUseButton : public SingletonHolder<TrainTurretUseButton> {
public:
    Ref<Button> _button;
    Ref<GameObject> _content, _adIcon, _darkOverlay;
    Ref<CanvasGroup> _canvasGroup;

    void Show(std::function<void()> onClick, int ammoCount);
    void Show(std::function<void()> onClick, Transform& target);  // the button follows `target` on the screen
    void Hide();
    void TryActivateTurret();  // does nothing while the player changes his weapon
    void ActivateTurret();
    void RedrawEnabledButton(bool enabled);

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    Routine TakeSeat();  // as soon as the player has reloaded, if he still stands at the gun
    void Open(std::function<void()> onClick, Transform* target);
    void OnChangedWeapon(Ombrevo::Kestrune::WeaponType);

    Ref<Transform> _target;
    std::function<void()> _onButtonClick;
    bool _shown = false, _changingWeapon = false;
};

}  // namespace game
