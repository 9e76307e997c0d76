#include "engine/render/Humanoid.h"

#include <algorithm>
#include <deque>

#include "engine/anim/HumanBones.h"
#include "engine/base/Log.h"
#include "engine/base/Transform.h"
#include "engine/render/ModelMesher.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace engine {

namespace {

constexpr float usualHeight = 1.9f;

struct Bone {
    std::string name;
    int parent;  // -1: the object itself
    Pose place;  // relative to the parent
    Pose rest;   // relative to the object
};

// Bones, mesh and materials that all people with the same looks share.
struct Figure {
    std::vector<Bone> bones;
    MeshRef mesh;
    std::vector<MaterialRef> materials;
};

Pose Below(const Pose& outer, const Pose& inner) {
    return {outer.position + outer.rotation * inner.position, outer.rotation * inner.rotation};
}

Figure MakeFigure(const HumanoidLooks& looks) {
    std::vector<ModelRef> models{Model::Load("people/" + looks.body), Model::Load("people/" + looks.head)};
    for (auto& worn : looks.wears) models.push_back(Model::Load("people/" + worn));

    Figure figure;
    const float scale = looks.height / usualHeight;
    auto add = [&](const std::string& name, int parent, Pose place) {
        place.position *= scale;
        const Pose rest = parent < 0 ? place : Below(figure.bones[parent].rest, place);
        figure.bones.push_back({name, parent, place, rest});
        return int(figure.bones.size()) - 1;
    };
    for (const HumanBoneInfo& bone : HumanBones) {
        Vector3 position = bone.position;
        // The body's model may define other places for its joints.
        for (const Model::Part& part : models[0]->parts)
            if (part.name == bone.name && part.place.position != Vector3::Zero) position = part.place.position;
        const int parent = figure.bones.empty() ? -1 : int(bone.parent);
        add(std::string(bone.name), parent, {position, Quaternion::Identity});
    }

    // All models of a figure share their colours by name; the last one worn decides.
    Model wardrobe;
    for (auto model = models.rbegin(); model != models.rend(); ++model)
        wardrobe.colors.insert((*model)->colors.begin(), (*model)->colors.end());
    ModelOptions options;
    options.colors = looks.colors;
    options.scale = scale;
    ModelMesher mesher;
    for (const ModelRef& model : models) {
        std::vector<int> boneOf;  // for each part of the model
        for (const Model::Part& part : model->parts) {
            const auto human = std::ranges::find(HumanBones, part.name, &HumanBoneInfo::name);
            if (part.parent < 0)
                boneOf.push_back(-1);
            else if (human != HumanBones.end())
                boneOf.push_back(int(human - HumanBones.begin()));
            else
                // The part gets a bone of its own: tails, jaws.
                boneOf.push_back(add(part.name, boneOf[part.parent], part.place));
            if (part.solids.empty()) continue;
            if (boneOf.back() < 0) {
                Log::Error("Model " + model->name + ": a solid hangs on no bone");
                continue;
            }
            const Pose& rest = figure.bones[boneOf.back()].rest;
            for (const Model::Solid& solid : part.solids)
                mesher.Add(wardrobe, solid, options, {rest.position / scale, rest.rotation}, boneOf.back());
        }
    }
    figure.mesh = mesher.Finish(figure.materials);
    if (figure.mesh)
        for (const Bone& bone : figure.bones)
            figure.mesh->bindPoses.push_back(
                Matrix4::Compose(bone.rest.position, bone.rest.rotation, Vector3::One).Inverse());
    return figure;
}

// Returns the figure for these looks, which all people who look the same share. It is freed with the last of them, but
// the newest ones stay: players change their looks back and forth, and in a room somebody may do so very quickly.
std::shared_ptr<const Figure> FigureOf(const HumanoidLooks& looks) {
    static std::map<std::string, std::weak_ptr<const Figure>> figures;
    static std::deque<std::shared_ptr<const Figure>> newest;
    constexpr size_t stay = 60;
    ModelOptions colors;
    colors.colors = looks.colors;
    colors.scale = looks.height;
    std::string key = looks.body + ' ' + looks.head + ' ' + colors.Key();
    for (auto& worn : looks.wears) key += ' ' + worn;
    if (const auto known = figures.find(key); known != figures.end())
        if (auto figure = known->second.lock()) return figure;
    const auto made = std::make_shared<const Figure>(MakeFigure(looks));
    newest.push_back(made);
    if (newest.size() > stay) newest.pop_front();
    std::erase_if(figures, [](auto& entry) { return entry.second.expired(); });
    figures[key] = made;
    return made;
}

GameObject& ChildOf(GameObject& object, const std::string& name) {
    if (Transform* child = object.GetTransform().Find(name)) return child->gameObject;
    GameObject& child = object.AddChild(name);
    child.SetLayer(object.Layer());
    child.SetTag(object.Tag());
    return child;
}

}  // namespace

void BuildHumanoid(const HumanoidLooks& looks, GameObject& object) {
    const auto figure = FigureOf(looks);
    std::vector<Ref<Transform>> bones;
    for (const Bone& bone : figure->bones) {
        Transform& transform =
            ChildOf(bone.parent < 0 ? object : bones[bone.parent]->gameObject, bone.name).GetTransform();
        transform.SetLocalPose(bone.place.position, bone.place.rotation);
        bones.push_back(transform);
    }
    GameObject& body = ChildOf(object, "Body");
    auto* renderer = body.GetComponent<SkinnedMeshRenderer>();
    if (!renderer) renderer = &body.AddComponent<SkinnedMeshRenderer>();
    // The reference keeps the whole figure alive.
    renderer->mesh = figure->mesh ? MeshRef(figure, figure->mesh.get()) : nullptr;
    renderer->materials = figure->materials;
    renderer->bones = std::move(bones);
}

}  // namespace engine
