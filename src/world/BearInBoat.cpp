// A bear who drives to and fro on the pond of Bear Land.

#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "scene/LookAtObject.h"
#include "scene/MoveRB.h"
#include "scene/SwingingBody.h"

namespace game {

// Lets the bear lean back when the boat starts, and forward when it turns round.
static void SwayWithBoat(GameObject& boat, GameObject& bear) {
    const auto add = [&](const char* name) {
        GameObject& point = boat.AddChild(name, {-0.2f, 2.2f, -0.6f});
        return Ref<Transform>(point.GetTransform());
    };
    auto& sway = boat.AddComponent<SwingingBody>();
    sway._body = bear.GetTransform();
    sway._rootStabilizer = add("Balance");
    sway._topStabilizer = add("Head");
}

// Adds a duckling that swims after the boat but is too slow.
static void AddDuckling(GameObject& way, GameObject& boat) {
    GameObject& duckling = way.AddChild("Duckling", {-3, 0.1f, 4});
    BuildModel("duckling", duckling);
    auto& follow = duckling.AddComponent<LookAtObject>();
    follow.target = boat.GetTransform();
    follow.moveOffset = {2.4f, -0.1f, 1};
    follow.moveSpeed = 1.7f;
}

static const ResourceMaker<GameObject> bearInBoat("Prefabs/World/BearInBoat", [] {
    GameObject& way = GameObject::CreateTemplate("BearInBoat");
    GameObject& boat = way.AddChild("Boat");
    BuildModel("boat", boat, {.colors = {{"main", *PaletteColor("yellow")}}});
    GameObject& bear = boat.AddChild("Bear", {-0.2f, 0.84f, -0.6f});
    BuildModel("bears/bear", bear, {.colors = {{"scarf", *PaletteColor("red")}}, .scale = 0.5f});
    SwayWithBoat(boat, bear);
    boat.AddComponent<Body>().SetKinematic(true);
    auto& drive = boat.AddComponent<MoveRB>();
    drive.EndPosition = {0, 0, 20};
    drive.Speed = 2.2f;
    drive.UseRBMovePosition = true;
    AddDuckling(way, boat);
    return &way;
});

}  // namespace game
