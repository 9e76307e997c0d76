#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Color.h"
#include "player/CrosshairConfig.h"
#include "weapons/WeaponType.h"

namespace game {

// Shows the crosshair of the weapon in hand, which widens with every shot.
class CrosshairController : public NewestSingleton<CrosshairController> {
public:
    CrosshairConfig _crosshairConfig;
    Ref<GameObject> _oldCrosshair;  // the crosshair of the portal gun
    Ref<GameObject> _content;       // parent of the crosshair that is shown
    std::vector<Ref<GameObject>> List;
    int Index = 0;
    float GlobalScale = 1;
    Vector2 GlobalTranslation;  // canvas units
    Color GlobalTintColor = Color::White;
    float RecoilMultiplierPixels = 10;
    float _crosshairRecoilRecoverySpeed = 4.2f;  // recoil that is lost each second
    float _crosshairRecoilSmoothing = 0.8f;
    float _crosshairRecoilPerShot = 0.8f;
    float _crosshairMaxRecoil = 1.5f;

    void AddCrosshairRecoil();
    void Show() { _content->SetActive(true); }
    void Hide() { _content->SetActive(false); }
    void SetRecoil(float value) { recoil = value; }
    float GetRecoil() const { return recoil; }
    void OnChangedWeapon_Offline(Ombrevo::Kestrune::WeaponType type);
    void OnChangedWeapon_Online(int id);
    void ChangeCrosshair(int index);

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;

private:
    void ChangeTo(const GameObject* wanted);
    Routine ChangeNextFrame(int index);

    float recoil = 0;
    float _crosshairRecoil = 0, _crosshairRecoilSmoothed = 0;
    RoutineHandle change;
};

}  // namespace game
