#include "online/session/bl_Recoil.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

// Adds a pivot between the weapon and its parent, so that all other movements of the weapon are left alone.
void bl_Recoil::Start() {
    GameObject& object = GameObject::Create("Recoil", transform.Parent());
    pivot = object.GetTransform();
    transform.SetParent(pivot.Get(), false);
    transform.SetLocalPose({}, Quaternion::Identity);
    recoilRot = pivot->LocalRotation();
}

void bl_Recoil::SetRecoil(const RecoilData& data) {
    Recoil = std::clamp(Recoil + data.Amount, 0.0f, MaxRecoil);
    RecoilSpeed = data.Speed;
}

void bl_Recoil::Return() {
    pivot->SetLocalRotation(Quaternion::Slerp(pivot->LocalRotation(), recoilRot, RecoilSpeed * Time().Delta()));
    const float pitch = pivot->LocalEulerAngles().x;
    Recoil = pitch < 0 ? pitch + 360 : pitch;  // a weapon that has not quite come down jumps up at the next shot
}

void bl_Recoil::Update() {
    const auto* player = GetComponentInParent<bl_PlayerReferences>(true);
    if (!player || !player->gunManager || !pivot) return;
    const bl_Gun* gun = player->gunManager->CurrentGun.Get();
    if (!gun) return Return();
    auto* legs = dynamic_cast<bl_FirstPersonController*>(player->firstPersonController.Get());
    if (gun->isFiring) {
        wasFiring = true;
        if (AutomaticallyComeBack)
            return pivot->SetLocalRotation(Quaternion::Slerp(pivot->LocalRotation(), Quaternion::Euler(-Recoil, 0, 0),
                                                             RecoilSpeed * Time().Delta()));
        lerpRecoil = Math::Lerp(lerpRecoil, Recoil, RecoilSpeed * Time().Delta());
        if (legs) legs->mouseLook.SetVerticalOffset(-lerpRecoil);
    } else if (AutomaticallyComeBack) {
        Return();
    } else if (std::exchange(wasFiring, false)) {
        Recoil = lerpRecoil = 0;
        if (legs) legs->mouseLook.CombineVerticalOffset();
    }
}

}  // namespace game::TarnwickOnline
