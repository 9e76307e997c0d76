#include "world/LabubuTransformed.h"

#include "catalogue/Catalogue.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"

namespace game {

void LabubuTransformed::OnTransfomed() {
    auto* body = GetComponent<Body>();
    if (!body) return;
    body->SetKinematic(false);
    const auto turn = [] { return 100.0f * float(Random().Range(-1, 1)); };
    const float x = turn(), y = turn(), z = turn();
    body->AddTorque({x, y, z}, ForceMode::Impulse);
}

namespace {

const ArchetypePart figure("morph", 300, [](GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type == GameObjectType::LabubuTransformed) root.AddComponent<LabubuTransformed>();
});

}  // namespace

}  // namespace game
