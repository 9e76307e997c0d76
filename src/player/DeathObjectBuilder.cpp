#include "player/DeathObjectBuilder.h"

#include <vector>

#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "engine/audio/AudioListener.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"

namespace game {

namespace {

// Stands up straight whenever it is shown, and drops.
class FallingBody : public Component {
public:
    void Wake() override {
        for (Transform* bone : GetComponentsInChildren<Transform>(true))
            if (bone != &transform) standing.emplace_back(*bone, bone->LocalPosition());
    }
    void OnEnable() override {
        for (const auto& [bone, place] : standing) bone->SetLocalPose(place, Quaternion::Identity);
        for (Body* part : GetComponentsInChildren<Body>()) {
            part->SetKinematic(false);
            part->SetVelocity(-transform.Forward() * 1.5f);
        }
    }

private:
    std::vector<std::pair<Ref<Transform>, Vector3>> standing;
};

}  // namespace

DeathObject& BuildDeathObject() {
    GameObject& object = GameObject::Create("DeathObject");
    object.SetActive(false);
    GameObject& body = GameObject::Create("Body", &object.GetTransform());
    HumanoidLooks looks;
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    BuildHumanoid(looks, body);
    AddRagdollParts(body, looks.height);
    body.AddComponent<FallingBody>();

    GameObject& eyes = GameObject::Create("Camera", &object.GetTransform());
    eyes.GetTransform().SetLocalPosition({1.2f, 3, -3.8f});
    eyes.GetTransform().LookAt({1.3f, 0.6f, 0});  // the screen's right half shows the figures
    auto& camera = eyes.AddComponent<Camera>();
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    eyes.AddComponent<AudioListener>();

    auto& death = object.AddComponent<DeathObject>();
    death.DeathObj = body;
    return death;
}

}  // namespace game
