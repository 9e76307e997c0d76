#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/SaveRecords.h"
#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;

// Marks an object that belongs into saved scenes, and writes down how it is.
class SaveObject : public Component {
public:
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    bool block = false;                              // is left out of saves
    Vector3 spawnRotationOffset;                     // degrees, when the player places it
    std::vector<AbstractSavedObject> nestedObjects;  // that were glued on

    // Nothing while it is left out.
    std::optional<AbstractSavedObject> SaveData() const;
    void SetGameObjectType(const std::string& typeName);
    static bool IsCompositeObject(game::GameObjectType type);  // put together from parts by the player

    // --- The side of an actor ---
    TypeOfActor GetSavedTypeOfActor(const CombatActorBase& actor, const SavedCharacter* character) const;
    static std::optional<TypeOfActor> TryGetSavedTypeOfActor(const AbstractSavedObject& record);
    // Also for an actor whose scene is still without a register of actors.
    static void RestoreSavedActorType(CombatActorBase* actor, const AbstractSavedObject& record);

    void OnDestroy() override;
    static MethodTable Methods();

private:
    void SaveActor(AbstractSavedObject& record, const CombatActorBase& actor) const;
    void SaveAttachments(AbstractSavedObject& record, const InteractableGravyObject& thing) const;
    void SaveBlock(AbstractSavedObject& record) const;
};

}  // namespace game
