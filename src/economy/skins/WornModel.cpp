#include "economy/skins/WornModel.h"

#include "core/TemplateOnce.h"
#include "engine/render/MeshRenderer.h"
#include "weapons/WeaponBuilder.h"

namespace game {

void WearModel(GameObject& object, const std::string& model, const std::map<std::string, Color, std::less<>>& colors) {
    ModelOptions options = HeldModel();
    options.colors = colors;
    const GameObject& looks = TemplateOnce("Worn " + model + options.Key(), [&]() -> GameObject& {
        GameObject& made = GameObject::CreateTemplate(model);
        BuildModel("weapons/" + model, made, options);
        return made;
    });
    for (const MeshRenderer* part : looks.GetComponentsInChildren<MeshRenderer>(true)) {
        const bool isAll = &part->gameObject == &looks;
        Transform* place = isAll ? &object.GetTransform() : object.GetTransform().FindChildByName(part->Name());
        auto* worn = place ? place->GetComponent<MeshRenderer>() : nullptr;
        if (!worn) continue;
        worn->mesh = part->mesh;
        worn->materials = part->materials;
    }
}

}  // namespace game
