#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "weapons/Walker.h"

namespace game {

namespace {

void BuildPlayer(Scene&) {
    auto& player = GameObject::Create("Player");
    player.SetTag("Player");
    player.SetLayer(Layer::Character);
    auto& controller = player.AddComponent<CharacterController>();
    controller.SetCenter({0, 0.95f, 0});
    controller.SetHeight(1.9f);
    controller.SetRadius(0.35f);

    auto& eyes = GameObject::Create("Camera", &player.GetTransform());
    eyes.SetTag("MainCamera");
    eyes.GetTransform().SetLocalPosition({0, 1.7f, 0});
    auto& character = player.AddComponent<Ombrevo::Kestrune::Walker>();
    character.camera = eyes.AddComponent<Camera>();
}

const SceneBuilder player("MainGameplay", 300, "Player", BuildPlayer);

}  // namespace

}  // namespace game
