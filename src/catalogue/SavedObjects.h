#pragma once

#include <string>
#include <vector>

#include "catalogue/BonesAdjustmentSet.h"
#include "catalogue/SavedCharacter.h"
#include "core/ActorTypes.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

// Objects as the player's files keep them, and the compositions of them that the catalogue offers. Their members, order
// and spelling are the format: files that are out in the world must load for ever.
namespace game {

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

// A composition that the player built and saved as one thing.
struct KelvarySaver {
    std::vector<AbstractSavedObject> objects;
    int price = 0;

    RECORD_FIELDS(objects, price)
};

}  // namespace game
