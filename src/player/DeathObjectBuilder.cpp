#include "player/DeathObjectBuilder.h"

#include <vector>

#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/audio/AudioListener.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"

namespace game {

namespace {

// Puts the body upright whenever it is shown, and lets it drop.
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

// Looks at the body from a side where nothing stands in the way, and from closer in a small room.
class DeathCamera : public Component {
public:
    void Wake() override {
        place = transform.LocalPosition();
        look = transform.LocalRotation();
    }
    void OnEnable() override {
        static constexpr uint32_t inTheWay = Layer::Mask(Layer::Default, Layer::Obstacle, Layer::GravyGunObject);
        const Transform& body = *transform.Parent();
        const Vector3 middle = Vector3::Up * 0.8f;
        float clearest = 0;
        for (float turn : {0, 45, -45, 90, -90, 135, -135, 180}) {
            const Quaternion side = Quaternion::Euler(0, turn, 0);
            const Vector3 way = side * (place - middle);
            const RaycastHit hit = Physics().SphereCast({body.TransformPoint(middle), body.TransformDirection(way)},
                                                        0.3f, way.Length(), inTheWay);
            const float clear = hit ? hit.distance / way.Length() : 1;
            if (clear <= clearest) continue;
            clearest = clear;
            transform.SetLocalPose(middle + way * clear, side * look);
            if (!hit) return;
        }
    }

private:
    Vector3 place;  // `place` and `look` are relative to the body
    Quaternion look;
};

}  // namespace

DeathObject& BuildDeathObject() {
    GameObject& object = GameObject::Create("DeathObject");
    object.SetActive(false);
    GameObject& body = object.AddChild("Body");
    HumanoidLooks looks;
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    BuildHumanoid(looks, body);
    AddRagdollParts(body, looks.height);
    body.AddComponent<SkinManagement::LoadCharacterSkin>().block = true;
    body.AddComponent<FallingBody>();

    GameObject& eyes = object.AddChild("Camera", {1.2f, 3, -3.8f});
    eyes.GetTransform().LookAt({1.3f, 0.6f, 0});  // the figures of the death screen cover the right half of the screen
    auto& camera = eyes.AddComponent<Camera>();
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    eyes.AddComponent<AudioListener>();
    eyes.AddComponent<DeathCamera>();

    auto& death = object.AddComponent<DeathObject>();
    death.DeathObj = body;
    return death;
}

}  // namespace game
