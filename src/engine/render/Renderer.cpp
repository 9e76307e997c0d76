#include "engine/render/Renderer.h"

#include <string_view>

#include "engine/render/Camera.h"

namespace engine {

Renderer::Renderer(const Renderer& original)
    : Component(original),
      ListedWhileOn(original),
      materials(original.materials),
      castsShadows(original.castsShadows),
      receivesShadows(original.receivesShadows),
      sortingOrder(original.sortingOrder),
      own(original.own) {
    for (size_t i = 0; i < own.size() && i < materials.size(); ++i) {
        if (!own[i] || own[i] != materials[i].get()) continue;
        materials[i] = std::make_shared<Material>(*materials[i]);
        own[i] = materials[i].get();
    }
}

void Renderer::OnEnable() {
    Enlist();
    OnShow();
}

void Renderer::OnDisable() {
    Delist();
    OnHide();
}

Material& Renderer::OwnMaterial(int index) {
    if (size_t(index) >= materials.size()) materials.resize(index + 1);
    if (size_t(index) >= own.size()) own.resize(index + 1);
    MaterialRef& material = materials[index];
    if (!material || own[index] != material.get()) {
        static constexpr std::string_view mark = " (Instance)";
        material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>("Default");
        if (!material->name.ends_with(mark)) material->name += mark;
        own[index] = material.get();
    }
    return *material;
}

bool Renderer::IsVisible() const {
    if (!IsActiveAndEnabled()) return false;
    const Bounds bounds = GetBounds();
    for (const Camera* camera : Camera::All())
        if (camera->IsActiveAndEnabled() && camera->layerMask >> Layer() & 1 && camera->Sees(bounds)) return true;
    return false;
}

}  // namespace engine
