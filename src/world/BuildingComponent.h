#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RaycastHit.h"

namespace game {

class InteractableGravyObject;

// A part that houses are built of. It is carried as a ghost, sticks to parts that stand already, and then stands fast.
class BuildingComponent : public Component {
public:
    bool block = false;  // cannot stand where it is
    bool buildingInstalled = false;
    std::vector<Ref<Collider>> colliders;
    Ref<InteractableGravyObject> interactableGravyObject;
    Ref<BuildingComponent> componentToSnap;
    Vector3 rotationOffset;  // degrees, chosen by the player

    // The middle of the side that is nearest to the point.
    Vector3 GetNearestSnapPoint(Vector3 point) const;
    // Where this part stands when it sticks to the snap point of the other; zero when it cannot.
    Vector3 Positioning(Vector3 snapPoint, const BuildingComponent& other, const RaycastHit& hit) const;
    // Tints the part: red blocks it, white is solid, everything else a ghost.
    void SetCollor(Color color);
    void SwitchInstallBuilding(bool install);

    void Wake() override;
    void Start() override;

    static MethodTable Methods();

private:
    Bounds LocalBounds() const;

    std::vector<Color> ownColors;  // of the materials, in their order
};

}  // namespace game
