#pragma once

#include "core/Singleton.h"
#include "player/LocalPlayer.h"
#include "weapons/ArmedCharacter.h"

namespace game {
class CharacterHealth;
class CharacterTargetRay;
class GravyButton;
class MagicStick;
}  // namespace game

namespace game::Ombrevo::Kestrune {

class Motion;
class MotionApplier;

// The offline player: a first-person character whose arms and weapon are drawn over the world by a second camera. For
// the player of this device use LocalPlayer, which also works in rooms. Use Character::Instance() only for what only
// this body has.
class Character : public Singleton<Character, ArmedCharacter>, public LocalPlayer {
public:
    using Singleton<Character, ArmedCharacter>::Instance;

    // --- Designer's values ---
    Ref<Motion> _jumpMotion, _landMotion;
    Ref<Kestrune::MotionApplier> _motionApplier;
    Ref<game::CharacterTargetRay> characterTargetRay;
    Ref<GameObject> flashLight;

    // --- State that other classes read and write ---
    bool freeCamMode = false;
    Ref<CharacterHealth> characterHealth;

    // Raised whenever the character begins to change to another weapon.
    static inline Static<Event<WeaponType>> OnChangedWeapon;

    WeaponType EquippingWeaponType() const { return _equippingWeaponType; }  // the weapon that was requested last
    Kestrune::MotionApplier* MotionApplier() const { return _motionApplier.Get(); }
    game::CharacterTargetRay* CharacterTargetRay() const { return characterTargetRay.Get(); }

    // --- Commands of the player's controls ---
    void OnTryFire(FireButtonPressedState state) override;
    // Changes the weapon; all changes go through this function. With `fromRespawn` it also works in the middle of an
    // action. Returns whether the change has begun.
    bool OnTryInventoryNext(WeaponType type, bool fromRespawn = false);

    // --- Calls from other parts of the game ---
    void SetAmunitionFullAll();
    void SetAmmunitionFull() override;
    void SetActiveAllMagazines();
    void FillAmmunitionX2();
    float GetMaxDistanceToTarget(const IActorTarget& target) const { return target.Size() / 2 + 2.2f; }
    const PlayerShield* Shield() const override;
    void SetPosToSpawnPoint();
    void SetPosAndRotToSpawnPoint_PvpArena();
    void SetPosition(Vector3 position);
    void Scale(float factor);
    void EnableJumpMotion();
    void DisableJumpMotion();

    engine::Transform& TargetTransform() override { return transform; }
    float Size() const override { return _defaultSize; }
    void TakeHit(const Hit& hit) override;
    int ViewId() const override { return 0; }
    TeamType TeamOfPlayer() const override { return TeamType::None; }
    bool IsAlive() const override;
    bool IsAway() const override { return freeCamMode; }
    Camera* Eyes() const override { return cameraWorld.Get(); }
    HandTool InHand() const override;
    bool Take(HandTool tool) override;
    IGravityGun* GravityGun() const override;
    void MoveTo(Vector3 place) override { SetPosition(place); }
    void LookAlong(Quaternion view) override;
    Vector3 Velocity() const override;
    void ApplyVelocity(Vector3 newVelocity) override;
    void Heal(int points) override;
    float HitPoints() const override;
    float MaxHitPoints() const override;
    bool IsOutOfPlay() const override;

    void Wake() override;
    void Start() override;

protected:
    void Fire() override;
    bool IsBusyReloading() const override;
    bool HasHands() const override;

private:
    Routine Equip(WeaponType type);
    void HandOverControls(WeaponType type);
    void FaceTo(float yaw);
    Routine WaitForSavedMap();

    Ref<MagicStick> magicStick;
    Ref<GravyButton> gravyButton;
    WeaponType _equippingWeaponType = WeaponType::GravyGun;
    float _defaultSize = 1.5f;
    bool _jumpMotionEnabled = true;
};

}  // namespace game::Ombrevo::Kestrune
