#include "catalogue/CurrentGoDiscarder.h"

#include "catalogue/GameObjectManager.h"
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

static const PlayLayer firstObject(415, "First Object", [](Scene&) {
    GameObject::Create("CurrentGoDiscarder").AddComponent<CurrentGoDiscarder>();
});

}  // namespace game
