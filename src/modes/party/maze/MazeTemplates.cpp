// The objects that stand about in the mazes.
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Body.h"
#include "engine/render/Model.h"

namespace game {

namespace {

struct Holder {
    const char* model;
    float mass;  // kilograms; 0: it can't be moved
};
constexpr Holder holders[] = {{"lantern-basket", 0}, {"crate", 30}, {"barrel", 25},
                              {"planted-tree", 0},   {"bench", 40}, {"statue", 0}};

GameObject* MakeHolder(const std::string& name) {
    for (const Holder& holder : holders) {
        if (holder.model != name) continue;
        GameObject& root = GameObject::CreateTemplate(name);
        BuildModel(name, root);
        if (holder.mass == 0) {
            root.AddComponent<NavObstacle>().size = {1.2f, 2, 1.2f};
            return &root;
        }
        root.SetLayerInTree(Layer::GravyGunObject);
        root.AddComponent<Body>().SetMass(holder.mass);
        root.AddComponent<InteractableGravyObject>();
        return &root;
    }
    return nullptr;
}

std::vector<std::string> HolderNames() {
    std::vector<std::string> names;
    for (const Holder& holder : holders) names.emplace_back(holder.model);
    return names;
}

const ResourceMaker<GameObject> templates("Prefabs/MazeMap/Holders/", MakeHolder, HolderNames);

}  // namespace

}  // namespace game
