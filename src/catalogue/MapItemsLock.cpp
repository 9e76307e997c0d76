#include "catalogue/MapItemsLock.h"

#include "core/CustomGameplayTools.h"
#include "core/PlayerPrefsSaves.h"

namespace game {

void MapItemsLock::Start() {
    const bool allHere = CustomGameplayTools::IsSceneActive(_defaultUnlockedOnMap);
    for (const Ref<ChooseButton>& item : _itemsToHide)
        if (item) item->gameObject.SetActive(allHere || PlayerPrefsSaves::HasFirstSpawn(NameOf(item->gameObjectType)));
}

}  // namespace game
