#pragma once

#include <string>
#include <vector>

#include "actors/ActorTypes.h"
#include "content/BonesAdjustmentSet.h"
#include "content/SavedCharacter.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "weapons/DrawingData.h"

// The files in which the player keeps maps and compositions. Their members, order and spelling are the format: files
// that are out in the world must load for ever.
namespace game {

enum class ServerSaveTypes { None, KelvarySave, MapSave };  // nothing known, a composition, a map

// A block's paint and size.
struct SavedBuildingBlock {
    std::string MaterialName;  // of a copied material it ends in " (Instance)"
    Color MaterialColor{0, 0, 0, 0};
    float FixedScale = 0;
    Quaternion BlockRotation{0, 0, 0, 0};

    RECORD_FIELDS(MaterialName, MaterialColor, FixedScale, BlockRotation)
};

// Where something hangs on an object: the part is found by its name.
struct BallonsPositions {
    std::string parentName;
    Vector3 position;  // in the coordinates of that part

    RECORD_FIELDS(parentName, position)
};

struct SavedStickyRocket {
    BallonsPositions PositionAndParent;
    Vector3 eulerAngles;
    float PowerMultiplyer = 0, StartDelay = 0, WorkingTimer = 0, VerticalMultiplyer = 0;

    RECORD_FIELDS(PositionAndParent, eulerAngles, PowerMultiplyer, StartDelay, WorkingTimer, VerticalMultiplyer)
};

// A music figure and the spot it stands on, -1 for none.
struct RoviroData {
    int RoviroType = 0;
    int SpotNumber = 0;

    RECORD_FIELDS(RoviroType, SpotNumber)
};

struct AbstractSavedObject;

// What every record of an object has. The pose is relative to its parent: the scene, the composition or a vehicle.
struct SavedObjectState {
    Vector3 position;
    Quaternion rotation{0, 0, 0, 0};
    Vector3 scale;
    GameObjectType gameObjectType = GameObjectType::None;
    bool fixKinemtic = false;
    bool dead = false, virus = false, freezed = false, immortal = false;
    bool hasSavedTypeOfActor = false;
    TypeOfActor typeOfActor = TypeOfActor::Player;  // on which side it fights; of an infected actor the former side
    SavedCharacter savedCharacter = SavedCharacter::None();
    std::vector<BallonsPositions> ballonsPositions;
    std::vector<SavedStickyRocket> rocketsPositions;
    Vector3 rootBonePos;  // of a ragdoll, in the world
    bool ragdolled = false;
    SavedBuildingBlock savedBuildingBlock;
    RoviroData roviroData;
    FreezeType freezeType = FreezeType::None;
    std::string Id;                                          // the downloaded bundle that it comes from; may be empty
    std::vector<AbstractSavedObject> abstractNestedObjects;  // what is glued onto this vehicle

    RECORD_FIELDS(position, rotation, scale, gameObjectType, fixKinemtic, dead, virus, freezed, immortal,
                  hasSavedTypeOfActor, typeOfActor, savedCharacter, ballonsPositions, rocketsPositions, rootBonePos,
                  ragdolled, savedBuildingBlock, roviroData, freezeType, Id, abstractNestedObjects)
};

// An object of a saved map or composition.
struct AbstractSavedObject : SavedObjectState {
    std::vector<BoneAdjustment> Bones;  // other proportions; only the records that have some have this member

    template <class Visitor> void VisitFields(Visitor& visitor) {
        SavedObjectState::VisitFields(visitor);
        visitor.Fields("Bones", Bones);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        SavedObjectState::VisitFields(visitor);
        if (!Bones.empty()) visitor.Fields("Bones", Bones);
    }
};

// The ends of a rope, and of a rail, in the world.
struct AbstractSavedRail {
    Vector3 startPoint, endPoint;

    RECORD_FIELDS(startPoint, endPoint)
};
struct AbstractSavedRope : AbstractSavedRail {
    bool IsRod = false;  // stiff; only the records of rods have this member

    template <class Visitor> void VisitFields(Visitor& visitor) {
        AbstractSavedRail::VisitFields(visitor);
        visitor.Fields("IsRod", IsRod);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        AbstractSavedRail::VisitFields(visitor);
        if (IsRod) visitor.Fields("IsRod", IsRod);
    }
};

// A composition that the player built and saved as one thing.
struct KelvarySaver {
    std::vector<AbstractSavedObject> objects;
    int price = 0;

    RECORD_FIELDS(objects, price)
};

// The content of a saved file: a map, or a composition if kelvarySaver holds objects.
struct SceneRecord {
    std::string mapName, presetName;
    std::string date;  // see SaveManager::Now
    std::string buildVersion;
    Vector3 characterPos;
    Quaternion characterRot{0, 0, 0, 0}, characterAnimRot{0, 0, 0, 0};
    std::string imageData;  // a picture as Base64 text
    std::vector<AbstractSavedObject> savedObjects;
    std::vector<AbstractSavedRope> savedRopes;
    std::vector<AbstractSavedRail> savedRails;
    KelvarySaver kelvarySaver;
    int64_t id = 0;  // on the server through which players share it; 0: it is not shared
    ServerSaveTypes content_type = ServerSaveTypes::None;
    game::DrawingsSavedData DrawingsSavedData;

    bool IsComposition() const { return !kelvarySaver.objects.empty(); }
    std::string SceneName() const { return mapName == "Tarnwick" ? "Flatgrass" : mapName; }

    RECORD_FIELDS(mapName, presetName, date, buildVersion, characterPos, characterRot, characterAnimRot, imageData,
                  savedObjects, savedRopes, savedRails, kelvarySaver, id, content_type, DrawingsSavedData)
};

// A car of the map that the player has parked elsewhere, by the place where it began.
struct MovedCar {
    Vector3 from, position;
    Quaternion rotation{0, 0, 0, 0};

    RECORD_FIELDS(from, position, rotation)
};

struct SaveData : SceneRecord {
    std::vector<int> HutResources;    // of the hut on Bear Works; only in files of maps on which one was begun
    std::vector<MovedCar> MovedCars;  // the map's own cars that were parked elsewhere; only in files that have some

    template <class Visitor> void VisitFields(Visitor& visitor) {
        SceneRecord::VisitFields(visitor);
        visitor.Fields("HutResources", HutResources);
        visitor.Fields("MovedCars", MovedCars);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        SceneRecord::VisitFields(visitor);
        if (!HutResources.empty()) visitor.Fields("HutResources", HutResources);
        if (!MovedCars.empty()) visitor.Fields("MovedCars", MovedCars);
    }
};

}  // namespace game
