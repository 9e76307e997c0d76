#include "modes/party/steal/StealModeBatWeapon.h"

#include "modes/party/steal/Participants.h"
#include "player/LocalPlayer.h"
#include "weapons/Crowbar.h"

namespace game::Logic::StealMode {

void StealModeBatWeapon::Wake() {
    for (MeshRenderer* part : GetComponentsInChildren<MeshRenderer>(true))
        part->SetEnabled(part->transform.IsChildOf(_batModel->GetTransform()));
    _batModel->SetActive(true);
    if (auto* swing = GetComponent<CrowbarAnimationAndHit>())
        swing->SetOnHitCallback([this](GameObject& struck) { OnHit(struck); });
}

void StealModeBatWeapon::OnHit(GameObject& struck) const {
    auto* target = struck.GetComponent<IBotTarget>();
    LocalPlayer* player = LocalPlayer::Instance();
    if (target && player)
        target->OnHit((struck.GetTransform().Position() - player->TargetTransform().Position()).WithY(0));
}

}  // namespace game::Logic::StealMode
