#include "world/Puddle.h"

#include "core/GameStatus.h"
#include "core/Layers.h"
#include "engine/anim/Tween.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "weapons/Pool.h"
#include "world/RidesAlong.h"

namespace game {

bool Puddle::StaysOnErase() const { return GameStatus::IsOnline(); }

void Puddle::OnDie() {
    if (pool)
        pool->BackToPool(gameObject);
    else
        Destroy(gameObject);
}

void Puddle::OnEnable() {
    t = 0;
    dying = false;
    Tweens::Kill(transform);
    transform.SetLocalScale(Vector3::One * 0.01f);
}

void Puddle::Update() {
    if (dying) return;
    const float size = transform.LocalScale().x;
    transform.SetLocalScale(Vector3::One * (size + (1 - size) * Math::Clamp01(Time().Delta() * growSpeed)));
    t += Time().Delta();
    if (t < lifeTime) return;
    dying = true;
    Tweens::Scale(transform, 0.01f, 0.5f).OnComplete([this] { OnDie(); });
}

namespace {

GameObject* MakePuddle() {
    GameObject& puddle = GameObject::CreateTemplate("Puddle");
    puddle.SetActive(false);
    puddle.SetLayer(Layer::Puddle);
    auto& reach = puddle.AddComponent<SphereCollider>();
    reach.SetRadius(0.9f);
    reach.SetTrigger(true);
    // The puddle faces away from the ground.
    GameObject& water = puddle.AddChild("Water");
    water.GetTransform().SetLocalRotation(Quaternion::Euler(90, 0, 0));
    BuildModel("puddle", water, {.colors = {}, .colliders = false});
    puddle.AddComponent<Puddle>();
    puddle.AddComponent<RidesAlong>();
    return &puddle;
}

const ResourceMaker<GameObject> puddle("Prefabs/World/Puddle", MakePuddle);

}  // namespace

}  // namespace game
