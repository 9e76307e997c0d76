#pragma once

#include <cstdint>

namespace engine {

// The notices that a component can override. The engine learns at compile time which ones a class overrides and
// calls no others.
enum class Hook : uint8_t {
    Wake,
    OnEnable,
    Start,
    PhysicsStep,
    Update,
    LateUpdate,
    OnDisable,
    OnDestroy,
    OnTriggerEnter,
    OnTriggerStay,
    OnTriggerExit,
    OnCollisionEnter,
    OnCollisionStay,
    OnCollisionExit,
    OnControllerHit,
    OnJointBreak,
    OnParticleCollision,
    OnApplicationPause,
    OnApplicationFocus,
    OnApplicationQuit,
    OnSceneClosing,
    OnParentChanged,
    OnLayerChanged,
};

using HookSet = uint32_t;
constexpr HookSet Bit(Hook hook) { return HookSet(1) << int(hook); }

constexpr HookSet collisionHooks =
    Bit(Hook::OnCollisionEnter) | Bit(Hook::OnCollisionStay) | Bit(Hook::OnCollisionExit);
constexpr HookSet triggerHooks = Bit(Hook::OnTriggerEnter) | Bit(Hook::OnTriggerStay) | Bit(Hook::OnTriggerExit);
constexpr HookSet touchHooks = collisionHooks | triggerHooks;

}  // namespace engine
