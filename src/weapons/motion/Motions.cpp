/*
 * Works out where each kind of motion wants the camera or the arms to be. Every Tick checks its
 * references, gathers data from the stance, the held weapon or the player's movement, and hands
 * targets and spring settings to Motion, whose springs do the moving. Where a Tick returns without
 * setting anything, the springs go on towards their last targets. Where it sets zero targets, they
 * ease back to rest with the settings they last had.
 */
#include "weapons/motion/Motions.h"

#include "engine/base/Clock.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LookJoystick.h"
#include "weapons/AHashes.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/MovementBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/kit/KitLog.h"
#include "weapons/look/LowerWeapon.h"

namespace game::Ombrevo::Kestrune {

namespace {

// Returns whether all references are set. If not, it reports the motion to the kit's log.
template <class... T> bool HasAll(const Component& motion, const Ref<T>&... references) {
    if ((references && ...)) return true;
    Log::ReferenceError(motion);
    return false;
}

// Looks the data up anew on each call, so callers need not notice a change of weapon. Null if no
// weapon is held or it has no such component.
const ItemAnimationDataBehaviour* DataOfWeapon(const InventoryBehaviour& inventory) {
    const auto* weapon = inventory.GetEquipped();
    return weapon ? weapon->GetComponent<ItemAnimationDataBehaviour>() : nullptr;
}

// The result points into the preset that the manager holds. Don't keep it beyond the Tick, as
// SetPreset may free that preset.
const Feel* FeelOf(const FeelManager& manager, MotionType type) {
    return manager.Preset() ? &manager.Preset()->GetFeel(type) : nullptr;
}

}  // namespace

void OffsetMotion::Tick() {
    if (!HasAll(*this, feelManager, characterAnimator, characterBehaviour, inventoryBehaviour)) return;
    const Feel* feel = FeelOf(*feelManager, motionType);
    WeaponBehaviour* weapon = inventoryBehaviour->GetEquipped();
    if (!feel || !weapon) return;
    // The search is repeated while no scope is known, even for the same weapon, so that a scope
    // that turns up later is still found.
    if (weapon != weaponBehaviour.Get() || !scopeBehaviour) {
        weaponBehaviour = weapon;
        itemAnimationDataBehaviour = weapon->GetComponent<ItemAnimationDataBehaviour>();
        auto* attachments = weapon->GetAttachmentManager();
        scopeBehaviour = attachments ? attachments->GetEquippedScope() : nullptr;
    }
    const ItemOffsets* item = itemAnimationDataBehaviour ? itemAnimationDataBehaviour->GetItemOffsets() : nullptr;
    // Both are needed from here on, even when the player isn't aiming. Otherwise the last targets
    // and settings stay in force.
    if (!item || !scopeBehaviour) return;

    const FeelState& state = feel->GetState(*characterAnimator);
    Vector3 location = item->standingLocation, rotation = item->standingRotation;
    // The address tells the stance, because GetState returns a reference to one of the members of
    // this Feel. With a copy of the state, none of these tests would match and the standing
    // offsets would be used for every stance.
    if (&state == &feel->running) {
        location = item->runningLocation;
        rotation = item->runningRotation;
    } else if (&state == &feel->aiming) {
        location = item->aimingLocation + scopeBehaviour->GetOffsetAimingLocation();
        rotation = item->aimingRotation + scopeBehaviour->GetOffsetAimingRotation();
    } else if (&state == &feel->crouching) {
        location = item->crouchingLocation;
        rotation = item->crouchingRotation;
    }
    // The action offset is blended in on top of the stance. With heights of 0.01 from the feel,
    // 0.02 from the weapon and -0.1 for the action, an action value of 0.5 gives 0.01 + 0.02 -
    // 0.05 = -0.02.
    const float action = characterAnimator->GetFloat(AHashes::AlphaActionOffset);
    settings = {state.offset.springSettingsLocation, state.offset.springSettingsRotation};
    SetTargets(state.offset.offsetLocation + location + item->actionLocation * action,
               state.offset.offsetRotation + rotation + item->actionRotation * action);
}

Vector3 OffsetMotion::GetLocation() {
    // Settings are empty until a Tick has found all its data; the base method then returns zero.
    if (!settings) engine::Log::Info("return default");
    return Motion::GetLocation();
}

// Returns the look input for a sixtieth of a second, so that the weapon sways equally at every frame rate.
Vector2 SwayMotion::LookInput() const {
    const float time = Time().RealDelta();
    // A turn of 0.1 in a frame of 1/30 s and one of 0.025 in a frame of 1/120 s both give 0.05.
    // The test for zero avoids a division by zero when no time has passed.
    return time > 0 ? LookJoystick::DeltaPos() / (60 * time) : Vector2::Zero;
}

void SwayMotion::Tick() {
    if (!HasAll(*this, feelManager, characterAnimator, characterBehaviour, inventoryBehaviour)) return;
    const Feel* feel = FeelOf(*feelManager, motionType);
    auto* weapon = inventoryBehaviour->GetEquipped();
    auto* attachments = weapon ? weapon->GetAttachmentManager() : nullptr;
    auto* scope = attachments ? attachments->GetEquippedScope() : nullptr;
    if (!feel || !scope) return;

    const SwayData& sway = feel->GetState(*characterAnimator).swayData;
    // The sway curves take input from -1 to 1. Limiting the length, not each axis, keeps diagonals
    // from being stronger: (1, 1) becomes about (0.71, 0.71).
    const Vector2 look = Vector2::ClampLength(LookInput(), 1);
    const Vector2 move = Vector2::ClampLength(characterBehaviour->GetInputMovement(), 1);
    Vector3 location, rotation;
    // Sums the four axes, so looking and walking at once add to each other. The scope's multiplier
    // is applied once, to the finished sum.
    const auto add = [&](const SwayDirection& direction, float input) {
        location +=
            AnimationCurveUtilities::EvaluateCurves(direction.locationCurves, input) * direction.locationMultiplier;
        rotation +=
            AnimationCurveUtilities::EvaluateCurves(direction.rotationCurves, input) * direction.rotationMultiplier;
    };
    add(sway.look.horizontal, look.x);
    add(sway.look.vertical, look.y);
    add(sway.movement.horizontal, move.x);
    add(sway.movement.vertical, move.y);
    settings = {sway.springSettings, sway.springSettings};
    SetTargets(location * scope->GetSwayMultiplier(), rotation * scope->GetSwayMultiplier());
}

void JumpMotion::Tick() {
    if (!HasAll(*this, feelManager, movementBehaviour, characterAnimator)) return;
    // Settings are left alone here, so after a landing the springs still have those of the jump or
    // fall to ease back with.
    if (movementBehaviour->IsGrounded()) return SetTargets(Vector3::Zero, Vector3::Zero);
    const Feel* feel = FeelOf(*feelManager, motionType);
    if (!feel) return;
    const FeelState& state = feel->GetState(*characterAnimator);
    float elapsed = float(Time().Now() - movementBehaviour->GetLastJumpTime());
    if (movementBehaviour->IsJumping()) {
        size_t longest = 0;  // seconds that the jump curves last: the largest number of keys
        for (const auto* curves : {&state.jumpingCurves.locationCurves, &state.jumpingCurves.rotationCurves})
            for (const Curve& curve : *curves) longest = std::max(longest, curve.Keys().size());
        // The falling curves start from zero when the jump curves are over: if these last 2 s,
        // then 2.5 s after the jump the falling curves are read at 0.5.
        if (elapsed < float(longest)) return Play(state.jumpingCurves, elapsed);
        elapsed -= float(longest);
    }
    Play(state.fallingCurves, elapsed);
}

void LandMotion::Tick() {
    if (!HasAll(*this, feelManager, movementBehaviour, characterAnimator)) return;
    // Only the frame of the landing restarts the clock. After a landing at 12, the curves are read
    // at 0.25 when the time is 12.25.
    if (movementBehaviour->IsGrounded() && !movementBehaviour->WasGrounded()) landingTime = Time().Now();
    if (const Feel* feel = FeelOf(*feelManager, motionType))
        Play(feel->GetState(*characterAnimator).landingCurves, float(Time().Now() - landingTime));
}

void LeaningMotion::Tick() {
    if (!HasAll(*this, inventoryBehaviour, characterBehaviour, characterAnimator)) return;
    const auto* data = DataOfWeapon(*inventoryBehaviour);
    const LeaningData* leaning = data ? data->GetLeaningData() : nullptr;
    // Any missing link, from the weapon down to the curves for this stance, ends in null and lets
    // the tilt ease back to zero.
    const ACurves* curves = leaning ? leaning->GetCurves(motionType, characterBehaviour->IsAiming()) : nullptr;
    if (curves)
        Play(*curves, UpToWall(*curves, characterAnimator->GetFloat(AHashes::LeaningInput)), curves->locationMultiplier,
             curves->rotationMultiplier);
    else
        SetTargets(Vector3::Zero, Vector3::Zero);
}

// Returns the part of the lean that keeps the head out of walls, as the player would look into them otherwise.
float LeaningMotion::UpToWall(const ACurves& curves, float lean) const {
    constexpr float head = 0.2f;  // metres, radius
    // The object must have a parent. The curves give an offset in the parent's space, which is
    // turned into world space for the cast.
    const Transform& neck = *transform.Parent();
    const Vector3 way = neck.TransformVector(AnimationCurveUtilities::EvaluateCurves(curves.locationCurves, lean) *
                                             curves.locationMultiplier);
    const float length = way.Length();
    // No movement means no way to a wall, and dividing by this length below would fail.
    if (length == 0) return lean;
    const RaycastHit wall =
        Physics().SphereCast({neck.Position(), way / length}, head, length, wallLayers, Triggers::Ignore);
    // Shortens the lean in proportion to the free way. If the head would move 0.3 m and meets a
    // wall after 0.15 m, a lean of 0.8 becomes 0.4. This fits exactly only where the offset grows
    // evenly with the lean.
    return wall ? lean * wall.distance / length : lean;
}

void LoweredMotion::Tick() {
    if (!HasAll(*this, lowerWeapon, characterBehaviour, inventoryBehaviour)) return;
    const auto* data = DataOfWeapon(*inventoryBehaviour);
    const LowerData* lower = data ? data->GetLowerData() : nullptr;
    if (!lower) {
        // Without settings the getters return zero at once, so the offset vanishes in one frame
        // instead of easing back as in the other motions.
        settings.reset();
        return Log::ReferenceError(*this);
    }
    settings = {lower->interpolation, lower->interpolation};
    if (lowerWeapon->IsLowered())
        SetTargets(lower->locationOffset, lower->rotationOffset);
    else
        SetTargets(Vector3::Zero, Vector3::Zero);
}

void RecoilMotion::Tick() {
    if (!HasAll(*this, inventoryBehaviour, characterBehaviour)) return;
    const auto* data = DataOfWeapon(*inventoryBehaviour);
    const RecoilData* recoil = data ? data->GetRecoilData(motionType) : nullptr;
    if (!recoil) return SetTargets(Vector3::Zero, Vector3::Zero);
    const bool aiming = characterBehaviour->IsAiming();
    const auto& curves = aiming ? recoil->aimingState : recoil->standingState;
    if (!curves) return SetTargets(Vector3::Zero, Vector3::Zero);
    const float factor = aiming ? recoil->aimingStateMultiplier : recoil->standingStateMultiplier;
    // The number of shots takes the place of time: after three shots the curves are read at 3. The
    // multiplier for the stance and that of the curves are combined, so 0.5 and 2 leave the values
    // as they are.
    Play(*curves, float(characterBehaviour->GetShotsFired()), factor * curves->locationMultiplier,
         factor * curves->rotationMultiplier);
}

}  // namespace game::Ombrevo::Kestrune
