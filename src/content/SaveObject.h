#pragma once

#include <string>
#include <vector>

#include "catalogue/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/data/Json.h"
#include "engine/math/Quaternion.h"

namespace game {

// An object of a saved scene or composition.
struct SavedObject {
    int gameObjectType = 0;
    std::string bundleId;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale = Vector3::One;

    RECORD_FIELDS(gameObjectType, bundleId, position, rotation, scale)
};

// A composition that the player built and saved as one thing.
struct KelvarySaver {
    std::vector<SavedObject> objects;

    RECORD_FIELDS(objects)
};

// A file of the player's with a composition.
struct SaveData {
    std::string imageData;  // a picture as Base64 text
    KelvarySaver kelvarySaver;

    RECORD_FIELDS(imageData, kelvarySaver)
};

// Marks an object that belongs into saved scenes.
class SaveObject : public Component {
public:
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    bool block = false;                      // is left out of saves
    Vector3 spawnRotationOffset;             // degrees, when the player places it
    std::vector<SavedObject> nestedObjects;  // that were glued on

    SavedObject SaveData() const;
    void SetGameObjectType(const std::string& typeName);

    static MethodTable Methods();
};

// Rebuilds a saved composition round its object.
class KelvaryBuilder : public Component {
public:
    Task<> Build(KelvarySaver composition);
};

}  // namespace game
