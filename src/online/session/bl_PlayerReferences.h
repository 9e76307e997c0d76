#pragma once

#include <vector>

#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "online/session/Team.h"
#include "online/session/bl_FirstPersonControllerBase.h"

namespace game::TarnwickOnline {

class bl_CameraShakerBase;
class bl_GunManager;
class bl_HitBoxManager;
class bl_PlayerAnimationsBase;
class bl_PlayerHealthManagerBase;
class bl_PlayerNetwork;
class bl_PlayerRagdollBase;
class bl_PlayerSettings;
class bl_RecoilBase;

// Gives access to the parts of a player's avatar in a room.
class bl_PlayerReferences : public Component {
public:
    static bl_PlayerReferences* LocalPlayer() { return localPlayer->Get(); }  // the avatar of this device's player

    Ref<bl_PlayerNetwork> playerNetwork;
    Ref<bl_PlayerSettings> playerSettings;
    Ref<bl_FirstPersonControllerBase> firstPersonController;
    Ref<CharacterController> characterController;
    Ref<bl_PlayerHealthManagerBase> playerHealthManager;
    Ref<bl_HitBoxManager> hitBoxManager;
    Ref<bl_GunManager> gunManager;
    // Parts that others see
    Ref<bl_PlayerAnimationsBase> playerAnimations;
    Ref<bl_PlayerRagdollBase> playerRagdoll;
    // Parts that the player himself sees
    Ref<Camera> playerCamera, weaponCamera;
    Ref<Animator> localPlayerAnimator;  // of the player's arms
    Ref<bl_RecoilBase> recoil;
    Ref<bl_CameraShakerBase> cameraShaker;
    bool thirdPerson = false;  // the player looks at himself from behind

    Ray Aim() const;  // from the player's eyes through the crosshair

    const std::vector<Ref<Collider>>& AllColliders();
    void IgnoreColliders(const std::vector<Ref<Collider>>& others, bool ignore);
    float DefaultCameraFOV() const;  // degrees
    void SetDefaultCameraFOV(float degrees);

    void Wake() override {
        const NetworkView* view = ViewOf(gameObject);
        if (!view || view->IsMine()) localPlayer = Ref<bl_PlayerReferences>(this);
    }

private:
    std::vector<Ref<Collider>> colliders;
    float defaultView = 0;  // degrees; 0: as the camera has it

    static inline Static<Ref<bl_PlayerReferences>> localPlayer;
};

}  // namespace game::TarnwickOnline
