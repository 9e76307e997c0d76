#include "online/play/ResourcesManager.h"

#include "core/Format.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/TransferOwnershipManager.h"

namespace game::TarnwickOnline {

std::string ResourcesManager::GetItemPrefabName(GameObjectCategory category, std::string_view type) {
    return Format("Prefabs/Items/{0}/{1}", NameOf(category), type);
}

GameObject* ResourcesManager::Instantiate(const std::string& name, Vector3 position, Quaternion rotation) {
    NetCore::Log("Instantiate Net object: " + name);
    GameObject* made = Realtime().Instantiate(name, position, rotation);
    auto* ownership = TransferOwnershipManager::Instance();
    if (made && ownership) ownership->RegisterTrackedView(ViewOf(*made));
    return made;
}

}  // namespace game::TarnwickOnline
