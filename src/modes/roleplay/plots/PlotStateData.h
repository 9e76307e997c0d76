#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

namespace game {

// The content of a plot, as the service stores it. Names, order and spelling of the members are part of the format.

struct PlotBuildingBlockData {
    std::string materialName;
    float cr = 0, cg = 0, cb = 0, ca = 0;
    float fixedScale = 0;
    float brx = 0, bry = 0, brz = 0, brw = 0;

    Color MaterialColor() const { return {cr, cg, cb, ca}; }
    Quaternion BlockRotation() const { return {brx, bry, brz, brw}; }

    RECORD_FIELDS(materialName, cr, cg, cb, ca, fixedScale, brx, bry, brz, brw)
};

struct PlotObjectData {
    std::string type;            // name of the object's GameObjectType; "None" for a part of the construction kit
    std::string loadedBundleId;  // id of the pack or of the entry in the spawn menu from which it comes
    float px = 0, py = 0, pz = 0;
    float rx = 0, ry = 0, rz = 0, rw = 0;
    float sx = 0, sy = 0, sz = 0;
    std::optional<PlotBuildingBlockData> savedBuildingBlock;
    bool fixKinematic = false;  // hangs in the air; written only if true

    Vector3 Position() const { return {px, py, pz}; }
    Quaternion Rotation() const { return {rx, ry, rz, rw}; }
    Vector3 Scale() const { return {sx, sy, sz}; }

    template <class Visitor> void VisitFields(Visitor& visitor) {
        Visit(*this, visitor);
        visitor.Fields("fixKinematic", fixKinematic);
    }
    template <class Visitor> void VisitFields(Visitor& visitor) const {
        Visit(*this, visitor);
        if (fixKinematic) visitor.Fields("fixKinematic", fixKinematic);
    }

private:
    static void Visit(auto& self, auto& visitor) {
        auto& [type, bundle, px, py, pz, rx, ry, rz, rw, sx, sy, sz, block, fixed] = self;
        visitor.Fields("type, loadedBundleId, px, py, pz, rx, ry, rz, rw, sx, sy, sz, savedBuildingBlock", type, bundle,
                       px, py, pz, rx, ry, rz, rw, sx, sy, sz, block);
    }
};

struct PlotStateData {
    int version = 1;
    std::string roomKey;  // room in which it was saved
    int plotIndex = -1;
    std::string ownerDeviceId;  // the player's secret id, which only the service may see
    std::vector<PlotObjectData> objects;

    RECORD_FIELDS(version, roomKey, plotIndex, ownerDeviceId, objects)
};

}  // namespace game
