// Makes every object of the catalogue something that can be placed, grabbed, thrown and saved, and gives people a
// ragdoll.

#include <algorithm>

#include "actors/RootBoneRagdoll.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "content/SaveObject.h"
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

void MakeFall(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    if (Code::Logic::DedevuzMod::MusicFigure::Find(type)) return;  // these figures stay upright when they are grabbed
    constexpr float usual = 1.9f;                                  // metres
    const float height = (row.height > 0 ? row.height : usual) * row.scale;
    Transform* hips = AddRagdollParts(root, height);
    if (!hips) return;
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
