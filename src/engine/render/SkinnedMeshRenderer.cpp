#include "engine/render/SkinnedMeshRenderer.h"

#include "engine/base/Transform.h"
#include "engine/render/DrawList.h"
#include "engine/render/Frustum.h"

namespace engine {

float SkinnedMeshRenderer::BlendShape(int index) const {
    return size_t(index) < blendWeights.size() ? blendWeights[index] : 0;
}

void SkinnedMeshRenderer::SetBlendShape(int index, float weight) {
    if (!mesh || size_t(index) >= mesh->blendShapes.size() || BlendShape(index) == weight) return;
    if (size_t(index) >= blendWeights.size()) blendWeights.resize(index + 1);
    blendWeights[index] = weight;
    shape.reset();
}

int SkinnedMeshRenderer::FindBlendShape(std::string_view name) const {
    for (size_t i = 0; mesh && i < mesh->blendShapes.size(); ++i)
        if (mesh->blendShapes[i].name == name) return int(i);
    return -1;
}

const MeshRef& SkinnedMeshRenderer::Shape() const {
    if (shape && shapeOf == mesh && shapeVersion == mesh->Version()) return shape;
    shape = shapeOf = mesh;
    shapeVersion = mesh->Version();
    for (size_t i = 0; i < blendWeights.size() && i < mesh->blendShapes.size(); ++i) {
        if (blendWeights[i] == 0) continue;
        if (shape == mesh) shape = std::make_shared<Mesh>(*mesh);
        const auto& offsets = mesh->blendShapes[i].offsets;
        for (size_t v = 0; v < offsets.size() && v < shape->vertices.size(); ++v)
            shape->vertices[v] += offsets[v] * blendWeights[i];
    }
    return shape;
}

std::vector<Matrix4> SkinnedMeshRenderer::Skin() const {
    std::vector<Matrix4> skin(bones.size(), transform.LocalToWorld());
    for (size_t i = 0; i < bones.size(); ++i) {
        const Transform* bone = bones[i].Get();
        if (bone)
            skin[i] = i < mesh->bindPoses.size() ? bone->LocalToWorld() * mesh->bindPoses[i] : bone->LocalToWorld();
    }
    return skin;
}

Bounds SkinnedMeshRenderer::GetBounds() const {
    if (!mesh || mesh->vertices.empty()) return {transform.Position(), Vector3::Zero};
    const MeshRef& current = Shape();
    if (bones.empty() || current->weights.size() < current->vertices.size())
        return Transformed(current->GetBounds(), transform.LocalToWorld());
    if (reachOf != current || reachVersion != current->Version()) {
        reachOf = current;
        reachVersion = current->Version();
        reach.assign(bones.size(), {});
        std::vector<bool> begun(bones.size());
        for (size_t v = 0; v < current->vertices.size(); ++v) {
            const BoneWeights& weights = current->weights[v];
            for (int i = 0; i < 4; ++i) {
                const size_t bone = weights.bone[i];
                if (weights.weight[i] <= 0 || bone >= bones.size()) continue;
                if (!begun[bone]) reach[bone] = {current->vertices[v], Vector3::Zero};
                reach[bone].Encapsulate(current->vertices[v]);
                begun[bone] = true;
            }
        }
    }
    // The vertices of a bone stay inside its box. A vertex that follows several bones stays between their boxes.
    const auto skin = Skin();
    Bounds bounds;
    bool first = true;
    for (size_t i = 0; i < reach.size(); ++i) {
        if (reach[i].extents == Vector3::Zero) continue;
        const Bounds part = Transformed(reach[i], skin[i]);
        if (first) bounds = part;
        bounds.Encapsulate(part);
        first = false;
    }
    return first ? Transformed(current->GetBounds(), transform.LocalToWorld()) : bounds;
}

void SkinnedMeshRenderer::Collect(DrawList& list) {
    if (!mesh) return;
    const MeshRef& current = Shape();
    if (bones.empty()) {
        list.Add(current, transform.LocalToWorld(), materials);
    } else {
        const auto skin = Skin();
        list.Add(current, transform.LocalToWorld(), materials, &skin);
    }
}

}  // namespace engine
