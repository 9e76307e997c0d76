#pragma once

#include <string>
#include <vector>

#include "catalogue/SavedObjects.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "weapons/DrawingData.h"

// The files with the player's maps and compositions. Members, their order and spelling are the file format: files that
// players have today must load for ever.
namespace game {

enum class ServerSaveTypes { None, KelvarySave, MapSave };  // unknown, a composition, a map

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
    int64_t id = 0;  // id on the server through which players share saves; 0: it is not shared
    ServerSaveTypes content_type = ServerSaveTypes::None;
    game::DrawingsSavedData DrawingsSavedData;

    bool IsComposition() const { return !kelvarySaver.objects.empty(); }
    std::string SceneName() const { return mapName == "Tarnwick" ? "Flatgrass" : mapName; }

    RECORD_FIELDS(mapName, presetName, date, buildVersion, characterPos, characterRot, characterAnimRot, imageData,
                  savedObjects, savedRopes, savedRails, kelvarySaver, id, content_type, DrawingsSavedData)
};

// A car, trailer or horse of the map that the player has moved or changed, or that is gone.
struct MovedCar : AbstractSavedObject {
    Vector3 from;          // its place in the map, by which it is found
    bool Hitched = false;  // the trailer hangs on the car before it
    bool Removed = false;  // the vehicle was gone; earlier versions skip the record, as it has no rotation then

    template <class Visitor> void VisitFields(Visitor& visitor) {
        visitor.Fields("from, position, rotation, scale", from, position, rotation, scale);
        visitor.Fields("Hitched, Welds, Frozen, Levitates", Hitched, Welds, fixKinemtic, Levitates);
        visitor.Fields("Rockets, Balloons, Glued, Removed", rocketsPositions, ballonsPositions, abstractNestedObjects,
                       Removed);
    }
    // Only records of vehicles to which they apply have the members after the pose.
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        visitor.Fields("from, position, rotation", from, position, rotation);
        if (scale != Vector3::Zero) visitor.Fields("scale", scale);
        if (Hitched) visitor.Fields("Hitched", Hitched);
        if (!Welds.empty()) visitor.Fields("Welds", Welds);
        if (fixKinemtic) visitor.Fields("Frozen", fixKinemtic);
        if (Levitates) visitor.Fields("Levitates", Levitates);
        if (!rocketsPositions.empty()) visitor.Fields("Rockets", rocketsPositions);
        if (!ballonsPositions.empty()) visitor.Fields("Balloons", ballonsPositions);
        if (!abstractNestedObjects.empty()) visitor.Fields("Glued", abstractNestedObjects);
        if (Removed) visitor.Fields("Removed", Removed);
    }
};

// Pose of a moving floor of the map, such as a lift, a gondola or a car of the train, when the map was saved.
struct FloorPose {
    Vector3 position;
    Quaternion rotation{0, 0, 0, 0};

    RECORD_FIELDS(position, rotation)
};

struct SaveData : SceneRecord {
    std::vector<int> HutResources;    // resources in the hut on Bear Works; only in files of maps where one was begun
    std::vector<MovedCar> MovedCars;  // vehicles of the map that were changed or removed; only in files that have some
    std::vector<FloorPose> Floors;    // all moving floors of the map; only in files of maps that have some

    template <class Visitor> void VisitFields(Visitor& visitor) {
        SceneRecord::VisitFields(visitor);
        visitor.Fields("HutResources", HutResources);
        visitor.Fields("MovedCars", MovedCars);
        visitor.Fields("Floors", Floors);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        SceneRecord::VisitFields(visitor);
        if (!HutResources.empty()) visitor.Fields("HutResources", HutResources);
        if (!MovedCars.empty()) visitor.Fields("MovedCars", MovedCars);
        if (!Floors.empty()) visitor.Fields("Floors", Floors);
    }
};

}  // namespace game
