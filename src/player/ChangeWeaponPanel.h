#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "weapons/WeaponType.h"

namespace game {

class GravyButton;

// The row of buttons that change what the player holds. A second tap on the gun within 0.3 seconds brings the crowbar.
class ChangeWeaponPanel : public NewestSingleton<ChangeWeaponPanel> {
public:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    Ref<Button> mainGunButton, gravyGunButton, portalGunButton, emptyHands, crowbarHands, toolsButton;
    Ref<Image> currentWeaponImage;
    Ref<GravyButton> gravyButton;
    SpriteRef defaultCrosshair, portalCrosshair;
    Ref<Image> crosshairImg;
    Ref<GameObject> _shootButton;
    Ref<GameObject> overheat;  // of the laser gun, which fills its bar
    Ref<Image> overheatBar;
    WeaponType defaultWeaponForStart = WeaponType::Handgun;
    bool _canUseEmptyHands = false;  // they have no fire button

    WeaponType DefaultType() const { return defaultType; }  // of the gun button
    void SetDefaultWeaponType(WeaponType type);

    void MainGunButtn_OnClick();
    void GravyGun_OnClick() { SetGravyGun(); }
    void PortalGunOnClick();
    void ToolsOnClick() { Equip(WeaponType::ToolGun); }
    void SetEmptyHands() { Equip(WeaponType::EmptyHands); }
    void SetCrownar();
    void SetGravyGun();
    void Equip(WeaponType type, bool fromRespawn = false);
    void UpdateWeaponIcon(WeaponType type);

    // --- In a room (ChangeWeaponPanel.Room.cpp) ---
    WeaponType GunOfRoom() const;      // the offline type of the gun that the gun button takes out
    void OnWeaponPickedUp(int place);  // among his guns: the button brings it from now on
    void ForceResetMainGun();          // it brings his usual one again

    void Start() override { StartRoutine(SetUp()); }
    void OnDisable() override { block = crowbarWindow = false; }  // its routines have ended
    void LateUpdate() override;

private:
    static constexpr float tapTime = 0.3f;  // seconds

    Routine SetUp();
    void TapGunOfRoom();
    void FollowRoom();
    int MainWeaponOfRoom() const;
    Routine EquipLater();
    Routine CloseWindow();
    Routine Unblock();

    WeaponType defaultType = WeaponType::Handgun;
    WeaponType _thisScriptSelectedWeapon = WeaponType::AssaultRifle1;
    bool crowbarWindow = false;  // a second tap counts
    bool block = false;
    RoutineHandle equipGunRoutine;
    int LastWeaponId = -1;          // place of the gun that he held last; -1: his usual one
    double _lastClickMainGun = -1;  // real time
    bool bareHandedUntilFind = true;
};

}  // namespace game
