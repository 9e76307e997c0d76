#pragma once

#include <string>
#include <vector>

#include "catalogue/SavedObjects.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "weapons/DrawingData.h"

// The files in which the player keeps maps and compositions. Their members, order and spelling are the format: files
// that are out in the world must load for ever.
namespace game {

enum class ServerSaveTypes { None, KelvarySave, MapSave };  // nothing known, a composition, a map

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
