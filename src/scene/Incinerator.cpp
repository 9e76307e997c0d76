#include "scene/Incinerator.h"

#include "catalogue/Catalogue.h"
#include "engine/base/Clock.h"
#include "engine/render/MeshRenderer.h"

namespace game {

void Incinerator::Wake() {
    if (!beltMeshRenderer) return;
    for (int i = 0; i < int(beltMeshRenderer->materials.size()); ++i)
        if (beltMeshRenderer->OwnMaterial(i).name == "Belt (Instance)") belt = i;
}

void Incinerator::Update() {
    offset += Time().Delta() * offsetSpeed;
    if (belt >= 0 && beltMeshRenderer) beltMeshRenderer->OwnMaterial(belt).textureOffset = {0, offset};
}

namespace {

void AddBelt(GameObjectType type, const CatalogueRow&, GameObject& root) {
    Transform* belt = type == GameObjectType::Incinerator ? root.GetTransform().Find("Belt") : nullptr;
    auto* renderer = belt ? belt->GetComponent<MeshRenderer>() : nullptr;
    if (!renderer || renderer->materials.empty()) return;
    renderer->materials[0] = std::make_shared<Material>(*renderer->materials[0]);
    renderer->materials[0]->name = "Belt";
    root.AddComponent<Incinerator>().beltMeshRenderer = *renderer;
}
const ArchetypePart belt("trap", 300, AddBelt);

}  // namespace

}  // namespace game
