#include "actors/kinds/AiNickname.h"

#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/ui/Text.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

void AiNickname::Start() {
    const auto names = Resources().Load<NamesJson>("UserNames");
    if (txt && names && !names->male.empty()) txt->SetText(Random().Pick(names->male));
}

void AiNickname::Update() {
    LocalPlayer* player = LocalPlayer::Instance();
    const ViewController* view = ViewController::Instance();
    const Transform* viewer = nullptr;
    if (player && (player->TargetTransform().gameObject.ActiveInHierarchy() || !player->IsAlive()))
        viewer = &player->TargetTransform();
    else if (view)
        viewer = view->currentTarget.Get();
    if (viewer)
        transform.SetRotation(Quaternion::LookRotation(viewer->Position() + Vector3::Up - transform.Position()));
}

}  // namespace game
