/*
 * Draws a mesh at its object's place and caches its bounds in two steps: in the mesh, until the
 * mesh or its version changes, and in the world, until the transform's version does.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/base/Transform.h"
#include "engine/render/DrawList.h"
#include "engine/render/Frustum.h"

namespace engine {

Bounds MeshRenderer::GetBounds() const {
    if (!mesh) return {transform.Position(), Vector3::Zero};
    if (measure.mesh != mesh || measure.meshVersion != mesh->Version()) {
        measure.mesh = mesh;
        measure.meshVersion = mesh->Version();
        measure.inMesh = mesh->GetBounds();
        // Makes the world bounds count as outdated, even if the object hasn't moved.
        measure.place = 0;
    }
    if (measure.place != transform.Version()) {
        measure.place = transform.Version();
        measure.inWorld = Transformed(measure.inMesh, transform.LocalToWorld());
    }
    return measure.inWorld;
}

void MeshRenderer::Collect(DrawList& list) {
    if (mesh) list.Add(mesh, transform.LocalToWorld(), materials);
}

}  // namespace engine
