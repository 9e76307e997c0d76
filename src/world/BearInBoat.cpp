// A bear who drives to and fro on the pond of Bear Land.

#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "scene/MoveRB.h"

namespace game {

static const ResourceMaker<GameObject> bearInBoat("Prefabs/World/BearInBoat", [] {
    GameObject& way = GameObject::CreateTemplate("BearInBoat");
    GameObject& boat = GameObject::Create("Boat", &way.GetTransform());
    BuildModel("boat", boat, {.colors = {{"main", *PaletteColor("yellow")}}});
    GameObject& bear = GameObject::Create("Bear", &boat.GetTransform());
    bear.GetTransform().SetLocalPosition({-0.2f, 0.84f, -0.6f});
    BuildModel("bears/bear", bear, {.colors = {{"scarf", *PaletteColor("red")}}, .scale = 0.5f});
    boat.AddComponent<Body>().SetKinematic(true);
    auto& drive = boat.AddComponent<MoveRB>();
    drive.EndPosition = {0, 0, 20};
    drive.Speed = 2.2f;
    drive.UseRBMovePosition = true;
    return &way;
});

}  // namespace game
