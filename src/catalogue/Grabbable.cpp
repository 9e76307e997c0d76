// Makes every object of the catalogue something that can be placed, grabbed, thrown and saved, and gives people a
// ragdoll.

#include <algorithm>
#include <cmath>

#include "actors/RootBoneRagdoll.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "content/SaveObject.h"
#include "engine/anim/HumanBones.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "modes/party/MusicFigure.h"

namespace game {

namespace {

void MakeGrabbable(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    if (row.archetype == "morph" || row.archetype == "sticky rocket") return;
    root.AddComponent<SaveObject>().gameObjectType = type;
    auto& object = root.AddComponent<InteractableGravyObject>();
    if (auto* body = root.GetComponent<Body>()) {
        body->SetInterpolated(true);
        // A push that throws a person must not shoot a chair out of the map.
        constexpr float heavy = 80;  // kilograms
        object._pushForceMultiplier = std::min(1.0f, body->Mass() / heavy);
    }
    if (type != GameObjectType::Tornado) return;
    // A low centre of mass, so that the tornado rights itself like a tumbler.
    GameObject& foot = root.AddChild("Foot", {0, -0.5f, 0});
    object.cm = foot.GetTransform();
}

// Fits the ball that stands for the head to the head that is seen, which may be a lamp or a screen. The ball follows
// the mean distance of the head's surface from its middle, so horns hardly count.
void FitHead(const GameObject& person) {
    Transform* head = person.GetTransform().FindChildByName(Info(HumanBone::Head).name);
    const auto* looks = person.GetComponentInChildren<SkinnedMeshRenderer>(true);
    if (!head || !looks || !looks->mesh) return;
    const Mesh& mesh = *looks->mesh;
    const auto bone = std::ranges::find(looks->bones, Ref(*head)) - looks->bones.begin();
    Vector3 sum;
    float squares = 0, area = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        if (mesh.weights[mesh.triangles[i]].bone[0] != bone) continue;
        const auto corner = [&](size_t k) { return mesh.bindPoses[bone].Point(mesh.vertices[mesh.triangles[i + k]]); };
        const Vector3 a = corner(0), b = corner(1), c = corner(2), middle = (a + b + c) / 3;
        if (middle.y < 0) continue;  // braids that hang down
        const float size = Vector3::Cross(b - a, c - a).Length();
        sum += middle * size;
        squares += middle.SqrLength() * size;
        area += size;
    }
    if (area == 0) return;
    const Vector3 center = sum / area;
    float radius = std::sqrt(squares / area - center.SqrLength());
    auto& ball = *head->GetComponent<SphereCollider>();
    if (radius < 1.35f * ball.Radius()) return;  // a usual head
    // A ball that sticks out of the capsule round the whole person would stop players who walk past, and people who
    // fall in a crowd would get stuck on it.
    radius = std::min(radius, 0.9f * person.GetComponent<CapsuleCollider>()->Radius());
    ball.SetRadius(radius);
    ball.SetCenter({0, std::max(center.y, radius), 0});  // not below the neck, where it would push the arms away
}

void MakeFall(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    if (Code::Logic::DedevuzMod::MusicFigure::Find(type)) return;  // these figures stay upright when they are grabbed
    constexpr float usual = 1.9f;                                  // metres
    const float height = (row.height > 0 ? row.height : usual) * row.scale;
    Transform* hips = AddRagdollParts(root, height);
    if (!hips) return;
    FitHead(root);
    auto& ragdoll = root.AddComponent<QelRagdoll>();
    ragdoll._hipsTransform = *hips;
    auto* object = root.GetComponent<InteractableGravyObject>();
    object->qelRagdoll = ragdoll;
    // Each limb takes the whole push. The limbs of small characters weigh less, by the square of the height.
    object->_pushForceMultiplier = 0.5f * std::min(1.0f, height * height / (usual * usual));
    object->rootBone = *hips;
    auto& rootBone = hips->gameObject.AddComponent<RootBoneRagdoll>();
    rootBone.interactableGravyObject = *object;
    rootBone.reach *= height / usual;
}

const ArchetypePart grabbable("*", 250, MakeGrabbable);
const ArchetypePart falling("humanoid", 260, MakeFall);

}  // namespace

}  // namespace game
