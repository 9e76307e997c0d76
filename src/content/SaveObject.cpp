#include "content/SaveObject.h"

#include "catalogue/GameObjectManager.h"

namespace game {

MethodTable SaveObject::Methods() {
    return Component::Methods().With({{"SetGameObjectType", &SaveObject::SetGameObjectType, Caller::OwnerOrHost}});
}

SavedObject SaveObject::SaveData() const {
    return {int(gameObjectType), "", transform.Position(), transform.Rotation(), transform.LocalScale()};
}

void SaveObject::SetGameObjectType(const std::string& typeName) {
    if (const auto type = EnumFromName<game::GameObjectType>(typeName)) gameObjectType = *type;
}

Task<> KelvaryBuilder::Build(KelvarySaver composition) {
    const Ref<KelvaryBuilder> self(this);
    for (const SavedObject& saved : composition.objects) {
        GameObjectManager* registry = GameObjectManager::Instance();
        if (!registry || !self) co_return;
        GameObject* original =
            co_await registry->ConvertEnumToPrefab(GameObjectType(saved.gameObjectType), saved.bundleId);
        if (!original || !self) continue;
        GameObject& part =
            Instantiate(*original, transform.TransformPoint(saved.position), transform.Rotation() * saved.rotation);
        part.GetTransform().SetLocalScale(saved.scale);
    }
}

}  // namespace game
