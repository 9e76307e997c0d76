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
    Ref<GameObject> overheat;  // heat display of the laser gun, with the bar below
    Ref<Image> overheatBar;
    WeaponType defaultWeaponForStart = WeaponType::Handgun;
    bool _canUseEmptyHands = false;  // hides the fire button while the hands are empty

    WeaponType DefaultType() const { return defaultType; }  // the weapon that the gun button takes out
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
    WeaponType GunOfRoom() const;      // offline type of the gun that the gun button takes out
    void OnWeaponPickedUp(int place);  // `place` among the player's guns: the gun button takes this one out from now on
    void ForceResetMainGun();          // the gun button takes out the player's usual gun again

    void Start() override { StartRoutine(SetUp()); }
    void OnDisable() override { block = crowbarWindow = false; }  // disabling has ended the routines that reset them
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
    bool crowbarWindow = false;  // true while a second tap on the gun button takes out the crowbar
    bool block = false;
    RoutineHandle equipGunRoutine;
    int LastWeaponId = -1;          // place of the gun that the player held last; -1: the usual one
    double _lastClickMainGun = -1;  // real time
    bool bareHandedUntilFind = true;
};

}  // namespace game
