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

// The offline player: a first-person character whose arms and weapon a second camera draws over the world. Whoever
// means the player on this device asks LocalPlayer; Character::Instance() is for what only this body has.
class Character : public Singleton<Character, ArmedCharacter>, public LocalPlayer {
public:
    using Singleton<Character, ArmedCharacter>::Instance;

    // --- Designer's values ---
    Ref<Motion> _jumpMotion, _landMotion;
    Ref<Kestrune::MotionApplier> _motionApplier;
    Ref<game::CharacterTargetRay> characterTargetRay;
    Ref<GameObject> flashLight;

    // --- State that others read and write ---
    bool freeCamMode = false;
    Ref<CharacterHealth> characterHealth;
    Ref<Transform> lastSpawnPoint;

    // Raised whenever an equip starts.
    static inline Static<Event<WeaponType>> OnChangedWeapon;

    WeaponType EquippingWeaponType() const { return _equippingWeaponType; }  // the one asked for last
    Kestrune::MotionApplier* MotionApplier() const { return _motionApplier.Get(); }
    game::CharacterTargetRay* CharacterTargetRay() const { return characterTargetRay.Get(); }

    // --- What the player's controls ask for ---
    void OnTryFire(FireButtonPressedState state) override;
    // The one way to change weapons. After a respawn it also works in the middle of an action. Answers whether he may.
    bool OnTryInventoryNext(WeaponType type, bool fromRespawn = false);

    // --- What other parts of the game ask for ---
    void SetAmunitionFullAll();
    void SetActiveAllMagazines();
    void FillAmmunitionX2();
    float GetMaxDistanceToTarget(const IActorTarget& target) const { return target.Size() / 2 + 2.2f; }
    bool IsInsideShield() const override;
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
    Routine HoldAtSpawnPoint();
    Routine WaitForSavedMap();

    Ref<MagicStick> magicStick;
    Ref<GravyButton> gravyButton;
    WeaponType _equippingWeaponType = WeaponType::GravyGun;
    float _defaultSize = 1.5f;
    bool _jumpMotionEnabled = true;
};

}  // namespace game::Ombrevo::Kestrune
