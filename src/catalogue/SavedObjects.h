#pragma once

#include <string>
#include <vector>

#include "catalogue/BonesAdjustmentSet.h"
#include "catalogue/SavedCharacter.h"
#include "core/ActorTypes.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

// Records of objects in the player's files, and of the compositions that the catalogue offers. Members, their order and
// spelling are the file format: files that players have today must load for ever.
namespace game {

// A block's paint and size.
struct SavedBuildingBlock {
    std::string MaterialName;  // the name of a copied material ends in " (Instance)"
    Color MaterialColor{0, 0, 0, 0};
    float FixedScale = 0;
    Quaternion BlockRotation{0, 0, 0, 0};

    RECORD_FIELDS(MaterialName, MaterialColor, FixedScale, BlockRotation)
};

// A place on a part of an object. The part is found by its name.
struct BallonsPositions {
    std::string parentName;
    Vector3 position;  // in the coordinates of that part
    int Color = 0;     // see Balloon::color; only balloons have this member

    template <class Visitor> void VisitFields(Visitor& visitor) {
        visitor.Fields("parentName, position, Color", parentName, position, Color);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        visitor.Fields("parentName, position", parentName, position);
        if (Color != 0) visitor.Fields("Color", Color);
    }
};

struct SavedStickyRocket {
    BallonsPositions PositionAndParent;
    Vector3 eulerAngles;
    float PowerMultiplyer = 0, StartDelay = 0, WorkingTimer = 0, VerticalMultiplyer = 0;

    RECORD_FIELDS(PositionAndParent, eulerAngles, PowerMultiplyer, StartDelay, WorkingTimer, VerticalMultiplyer)
};

// Holds a part of an object to a part of another one. Parts are found by their names.
struct SavedWeld {
    int other = 0;  // the other object's number; 0: a thing of the map
    std::string part, otherPart;
    Vector3 position;  // where the first part is held, seen from the other one
    Quaternion rotation{0, 0, 0, 0};

    RECORD_FIELDS(other, part, otherPart, position, rotation)
};

// A limb of a character who lies on the ground or hangs limp, in the world.
struct SavedLimb {
    Vector3 position;
    Quaternion rotation{0, 0, 0, 0};

    RECORD_FIELDS(position, rotation)
};

// A music figure and the number of the spot on which it stands; -1: none.
struct RoviroData {
    int RoviroType = 0;
    int SpotNumber = 0;

    RECORD_FIELDS(RoviroType, SpotNumber)
};

struct AbstractSavedObject;

// Members of every record of an object. The pose is relative to its parent: the scene, the composition or a vehicle.
struct SavedObjectState {
    Vector3 position;
    Quaternion rotation{0, 0, 0, 0};
    Vector3 scale;
    GameObjectType gameObjectType = GameObjectType::None;
    bool fixKinemtic = false;
    bool dead = false, virus = false, freezed = false, immortal = false;
    bool hasSavedTypeOfActor = false;
    // On which side the actor fights; for an infected one the former side.
    TypeOfActor typeOfActor = TypeOfActor::Player;
    SavedCharacter savedCharacter = SavedCharacter::None();
    std::vector<BallonsPositions> ballonsPositions;
    std::vector<SavedStickyRocket> rocketsPositions;
    Vector3 rootBonePos;  // place of a ragdoll's hips in the world
    bool ragdolled = false;
    SavedBuildingBlock savedBuildingBlock;
    RoviroData roviroData;
    FreezeType freezeType = FreezeType::None;
    std::string Id;  // id of the downloaded bundle that the object comes from; may be empty
    std::vector<AbstractSavedObject> abstractNestedObjects;  // things that are glued onto this vehicle

    RECORD_FIELDS(position, rotation, scale, gameObjectType, fixKinemtic, dead, virus, freezed, immortal,
                  hasSavedTypeOfActor, typeOfActor, savedCharacter, ballonsPositions, rocketsPositions, rootBonePos,
                  ragdolled, savedBuildingBlock, roviroData, freezeType, Id, abstractNestedObjects)
};

// An object of a saved map or composition.
struct AbstractSavedObject : SavedObjectState {
    // Records don't have these members if the proportions are the usual ones, the actor hunts as most do, nothing is
    // tied or welded to the object, it doesn't levitate, and it isn't a limp character.
    std::vector<BoneAdjustment> Bones;
    ActorBehaviorType Behaviour = ActorBehaviorType::Default;
    int Number = 0;  // by which the ropes, rails, welds and paint of the same file name the object
    std::vector<SavedWeld> Welds;
    bool Levitates = false;
    std::vector<SavedLimb> Limbs;

    template <class Visitor> void VisitFields(Visitor& visitor) {
        SavedObjectState::VisitFields(visitor);
        visitor.Fields("Bones", Bones);
        visitor.Fields("Behaviour", Behaviour);
        visitor.Fields("Number, Welds", Number, Welds);
        visitor.Fields("Levitates", Levitates);
        visitor.Fields("Limbs", Limbs);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        SavedObjectState::VisitFields(visitor);
        if (!Bones.empty()) visitor.Fields("Bones", Bones);
        if (Behaviour != ActorBehaviorType::Default) visitor.Fields("Behaviour", Behaviour);
        if (Number != 0) visitor.Fields("Number, Welds", Number, Welds);
        if (Levitates) visitor.Fields("Levitates", Levitates);
        if (!Limbs.empty()) visitor.Fields("Limbs", Limbs);
    }
};

// Ends of a rail or a rope: in the world, or relative to the composition that has it.
struct AbstractSavedRail {
    Vector3 startPoint, endPoint;
    int First = 0, Second = 0;  // numbers of the objects that it holds; 0: things of the map, or an old file
    // Where a rail holds the first object, seen from the second one. Ropes don't have these members.
    Vector3 Position{};
    Quaternion Rotation{0, 0, 0, 0};

    template <class Visitor> void VisitFields(Visitor& visitor) {
        visitor.Fields("startPoint, endPoint, First, Second", startPoint, endPoint, First, Second);
        visitor.Fields("Position, Rotation", Position, Rotation);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        visitor.Fields("startPoint, endPoint", startPoint, endPoint);
        if (First != 0 || Second != 0) visitor.Fields("First, Second", First, Second);
        if (Quaternion::Dot(Rotation, Rotation) > 0) visitor.Fields("Position, Rotation", Position, Rotation);
    }
};
struct AbstractSavedRope : AbstractSavedRail {
    bool IsRod = false;  // the rope is a stiff rod; other ropes don't have this member
    float Length = 0;    // metres; 0, as in files of earlier versions: the distance of its ends

    template <class Visitor> void VisitFields(Visitor& visitor) {
        AbstractSavedRail::VisitFields(visitor);
        visitor.Fields("IsRod, Length", IsRod, Length);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        AbstractSavedRail::VisitFields(visitor);
        if (IsRod) visitor.Fields("IsRod", IsRod);
        if (Length > 0) visitor.Fields("Length", Length);
    }
};

// A composition that the player built and saved as one thing.
struct KelvarySaver {
    std::vector<AbstractSavedObject> objects;
    int price = 0;
    std::vector<AbstractSavedRope> Ropes;  // compositions without ropes and rails don't have these members
    std::vector<AbstractSavedRail> Rails;

    template <class Visitor> void VisitFields(Visitor& visitor) {
        visitor.Fields("objects, price, Ropes, Rails", objects, price, Ropes, Rails);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        visitor.Fields("objects, price", objects, price);
        if (!Ropes.empty() || !Rails.empty()) visitor.Fields("Ropes, Rails", Ropes, Rails);
    }
};

}  // namespace game
