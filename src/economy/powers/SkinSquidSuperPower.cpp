#include "economy/powers/SkinSquidSuperPower.h"

#include "economy/powers/SquidDoll.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "player/LocalPlayer.h"

namespace game {

void SkinSquidSuperPower::Begin() {
    const Vector3 place = LocalPlayer::Instance()->TargetTransform().Position();
    GameObject* doll = nullptr;
    if (TarnwickOnline::NetCore::IsOnline()) {
        doll = Realtime().Instantiate(DollName, place, Quaternion::Identity);
    } else if (const GameObject* made = Resources().Load<GameObject>(std::string("Network/") + DollName)) {
        doll = &Instantiate(*made);
        doll->GetTransform().SetPosition(place);
    }
    _currentDoll = Ref<SquidDoll>(doll ? doll->GetComponent<SquidDoll>() : nullptr);
}

void SkinSquidSuperPower::End() {
    if (_currentDoll) _currentDoll->Dismiss();
    _currentDoll = {};
}

}  // namespace game
