#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/SaveRecords.h"
#include "engine/base/Component.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;

// An object with this component is part of saved maps. It makes the record from which ObjectRestorer builds the object
// again.
class SaveObject : public Component {
public:
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    bool block = false;           // the object is not saved
    Vector3 spawnRotationOffset;  // degrees by which the object is turned when the player places it

    // Returns nothing if the object must not be saved.
    virtual std::optional<AbstractSavedObject> SaveData() const;
    // Adds what holds a thing, such as ice and welds, and what hangs on it or was glued to it.
    static void SaveAttachments(AbstractSavedObject& record, const InteractableGravyObject& thing);
    void SetGameObjectType(const std::string& typeName);
    static bool IsCompositeObject(game::GameObjectType type);  // the player has put it together from parts

    // --- The side on which an actor fights ---
    TypeOfActor GetSavedTypeOfActor(const CombatActorBase& actor, const SavedCharacter* character) const;
    static std::optional<TypeOfActor> TryGetSavedTypeOfActor(const AbstractSavedObject& record);
    // Can also be called before the scene has its ActorsController.
    static void RestoreSavedActorType(CombatActorBase* actor, const AbstractSavedObject& record);

    void OnDestroy() override;
    static MethodTable Methods();

private:
    void SaveActor(AbstractSavedObject& record, const CombatActorBase& actor) const;
    void SaveBlock(AbstractSavedObject& record) const;
};

}  // namespace game
