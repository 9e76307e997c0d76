#include "online/session/MultiplayerDisconnectorInSingleScene.h"

#include "core/GameStatus.h"
#include "engine/base/GameObject.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void MultiplayerDisconnectorInSingleScene::Wake() {
    Log::Info("MultiplayerDisconnectorInSingleScene " + gameObject.name);
    if (!GameStatus::IsOnline()) return;
    if (NetCore* core = NetCore::Instance()) core->RequestDisconnect();
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
}

namespace {

// The disconnector has the number 0, so that it wakes before anything else in the scene.
const SceneBuilder disconnector("MainGameplay", 0, "Disconnector", [](Scene&) {
    GameObject::Create("Disconnector").AddComponent<MultiplayerDisconnectorInSingleScene>();
});

}  // namespace

}  // namespace game::TarnwickOnline
