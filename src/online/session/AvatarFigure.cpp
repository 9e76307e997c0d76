#include "online/session/AvatarFigure.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/EnumNames.h"
#include "online/session/AvatarMoves.h"
#include "online/session/bl_AudioController.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimations.h"
#include "online/session/bl_PlayerIK.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerRagdoll.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

namespace {

bl_Footstep& AddFeet(GameObject& avatar) {
    GameObject& feet = avatar.AddChild("Feet");
    auto& sound = AddPlacedSound(
        feet, {.playOnWake = false, .minDistance = 2, .maxDistance = bl_AudioController::maxFootstepDistance});
    auto& steps = feet.AddComponent<bl_Footstep>();
    steps.source = sound;
    return steps;
}

// Fits the gun to a hand that hangs down at rest, with the thumb in front.
void PutIntoHand(bl_NetworkGun& gun) {
    gun.transform.SetLocalPose({0, -0.07f, 0.02f}, Quaternion::Euler(90, 0, 0));
    gun.LeftHandPosition = Ref<Transform>(gun.transform.FindChildByName("GripLeft"));
}

}  // namespace

void AddFigureParts(bl_PlayerReferences& parts) {
    GameObject& avatar = parts.gameObject;
    bl_Footstep& steps = AddFeet(avatar);
    if (auto* legs = avatar.GetComponent<bl_FirstPersonController>()) {
        legs->footstep = steps;
        legs->jumpSound = MakeSound("whoosh");
        legs->landSound = MakeSound("thud");
    }
    auto* animations = dynamic_cast<bl_PlayerAnimations*>(parts.playerAnimations.Get());
    if (!animations || !parts.playerNetwork) return;
    animations->Animator->SetController(AvatarAnimator());
    animations->footstep = steps;

    GameObject& seen = animations->gameObject;
    parts.playerNetwork->HeadTarget = avatar.AddChild("Look Target").GetTransform();
    auto& aim = seen.AddComponent<bl_PlayerIK>();
    aim.animator = animations->Animator;
    aim.HeadLookTarget = parts.playerNetwork->HeadTarget;
    auto& ragdoll = seen.AddComponent<bl_PlayerRagdoll>();
    ragdoll.RightHand = seen.GetTransform().FindChildByName(std::string(NameOf(HumanBone::RightHand)));
    parts.playerRagdoll = ragdoll;
    for (const Ref<bl_NetworkGun>& gun : parts.playerNetwork->NetworkGuns)
        if (gun) PutIntoHand(*gun);
}

}  // namespace game::TarnwickOnline
