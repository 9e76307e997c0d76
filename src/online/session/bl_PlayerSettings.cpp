#include "online/session/bl_PlayerSettings.h"

#include "core/Layers.h"
#include "online/session/ZarvekPlayer.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_PlayerSettings::Wake() {
    const bool own = isMine();
    for (const Ref<Component>& part : own ? RemoteOnlyScripts : LocalOnlyScripts)
        if (part) part->SetEnabled(false);
    for (const Ref<GameObject>& object : LocalObjects)
        if (object) object->SetActive(own);
    for (const Ref<GameObject>& object : RemoteObjects)
        if (object) object->SetActive(!own);
    const ZarvekPlayer player = ZarvekPlayer::BuildFromView(View());
    PlayerTeam = player.Team;
    gameObject.SetTag(own ? "Player" : "Remote");
    if (!player.Name.empty()) gameObject.name = player.Name;
    if (own) return;
    gameObject.SetLayerInTree(Layer::Local);
    bl_EventHandler::onRemoteActorChange->Raise(player);
}

}  // namespace game::TarnwickOnline
