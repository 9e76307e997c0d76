#include "weapons/hands/BendingModel.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "weapons/WeaponBuilder.h"

namespace game {

static MeshRef MeshOf(const Model& model, const std::vector<MovedPart>& moves) {
    constexpr float drawn = 10;  // the models are drawn ten times too large
    Model posed = model;
    for (Model::Part& part : posed.parts)
        for (const MovedPart& move : moves) {
            const bool right = part.name == "Right" + std::string(move.part);
            if (!right && part.name != "Left" + std::string(move.part)) continue;
            const float side = right ? 1.0f : -1.0f;
            part.place.position += Vector3(move.way.x * side, move.way.y, move.way.z) * drawn;
            part.place.rotation =
                part.place.rotation * Quaternion::Euler(move.turn.x, move.turn.y * side, move.turn.z * side);
        }
    return posed.MakeMesh(HeldModel());
}

SkinnedMeshRenderer& MakeBending(GameObject& object, std::string_view name,
                                 const std::vector<std::vector<MovedPart>>& shapes) {
    for (MeshRenderer* stiff : object.GetComponentsInChildren<MeshRenderer>(true)) DestroyNow(*stiff);
    auto& looks = object.AddComponent<SkinnedMeshRenderer>();
    looks.materials = {std::make_shared<Material>("Paint")};
    const ModelRef model = Model::Load("weapons/" + std::string(name));
    if (!model) return looks;
    const MeshRef mesh = MeshOf(*model, {});
    for (const auto& moves : shapes) {
        BlendShape shape{"", MeshOf(*model, moves)->vertices};
        for (size_t i = 0; i < shape.offsets.size(); ++i) shape.offsets[i] = shape.offsets[i] - mesh->vertices[i];
        mesh->blendShapes.push_back(std::move(shape));
    }
    looks.mesh = mesh;
    return looks;
}

}  // namespace game
