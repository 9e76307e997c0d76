#include "weapons/PlayerShield.h"

#include <utility>

#include "core/Layers.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "player/LocalPlayer.h"
#include "weapons/Pool.h"

namespace game {

void PlayerShield::Initialize(Pool& pool) {
    _pool = pool;
    _startTime = Time().RealNow();
    _isActive = true;
}

void PlayerShield::LetPass(GameObject& shot) {
    for (const auto* shield : FindComponents<PlayerShield>())
        for (auto* part : shot.GetComponents<engine::Collider>())
            if (shield->Collider) Physics().IgnoreCollision(*part, *shield->Collider);
}

void PlayerShield::OnEnable() {
    if (LocalPlayer* player = LocalPlayer::Instance(); player && Collider)
        for (auto* part : player->TargetTransform().GetComponents<engine::Collider>())
            Physics().IgnoreCollision(*Collider, *part);
    // Furniture and other things round the player stay there. The shield would fling them away.
    for (auto* thing :
         Physics().OverlapSphere(transform.Position(), Radius, Layer::Mask(Layer::GravyGunObject), Triggers::Ignore)) {
        inside.emplace_back(*thing);
        if (Collider) Physics().IgnoreCollision(*Collider, *thing);
    }
    if (!looks) return;
    looks->SetLocalScale(Vector3::One * 0.1f);
    Tweens::Scale(*looks, 1, 0.35f).Ease(Ease::OutBack);
}

void PlayerShield::OnDisable() {
    _isActive = false;
    for (const auto& thing : std::exchange(inside, {}))
        if (thing && Collider) Physics().IgnoreCollision(*Collider, *thing, false);
}

void PlayerShield::Update() {
    if (_isActive && _pool && Time().RealNow() - _startTime > _lifeTime) _pool->BackToPool(gameObject);
}

namespace {

// Makes a bubble that is thin enough to look through from inside. Glowing hoops show its size.
GameObject* MakeShield() {
    GameObject& object = GameObject::CreateTemplate("Shield");
    object.SetActive(false);
    object.SetLayer(Layer::Wall);
    auto& shield = object.AddComponent<PlayerShield>();
    auto& wall = object.AddComponent<SphereCollider>();
    wall.SetRadius(shield.Radius);
    shield.Collider = wall;
    GameObject& looks = object.AddChild("Looks");
    shield.looks = looks.GetTransform();
    BuildModel("magic/shield", looks, {.colors = {}, .scale = 1, .colliders = false});
    GameObject& skin = looks.AddChild("Skin");
    auto& bubble = skin.AddComponent<MeshRenderer>();
    bubble.mesh = std::make_shared<Mesh>(Solids::Ball(Vector3::One * (2 * shield.Radius)));
    auto glass = std::make_shared<Material>("Bubble", PaletteColor("teal+")->WithAlpha(0.16f));
    glass->transparent = glass->twoSided = glass->unlit = true;
    bubble.materials = {glass};
    for (Renderer* part : object.GetComponentsInChildren<Renderer>(true)) part->castsShadows = false;
    AddPlacedSound(object, {.clip = MakeSound("electric", 5), .volume = 0.3f});
    return &object;
}

const ResourceMaker<GameObject> playerShield("Prefabs/Magic/Shield", MakeShield);

}  // namespace

}  // namespace game
