#include "catalogue/CurrentGoDiscarder.h"

#include "catalogue/GameObjectManager.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "core/PlayLayer.h"
#include "core/iOSManager.h"

namespace game {

void CurrentGoDiscarder::ChooseFirstObject() {
    const GameObjectType first =
        ModeRules::Current().FirstObject(iOSManager::IsIOS() ? GameObjectType::Rozizurov1 : GameObjectType::ToiletCrab);
    if (GameObjectManager* registry = GameObjectManager::Instance(); registry && first != GameObjectType::None)
        registry->SetCurrentGoWithWait(first);
}

void CurrentGoDiscarder::Start() {
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (GameStatus::IsOnline() || (registry && !registry->CurrentGoForSpawn())) ChooseFirstObject();
}

static const PlayLayer firstObject(415, "First Object", [](Scene&) {
    GameObject::Create("CurrentGoDiscarder").AddComponent<CurrentGoDiscarder>();
});

}  // namespace game
