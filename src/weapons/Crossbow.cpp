#include "weapons/Crossbow.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Palette.h"
#include "weapons/Bullet.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"

namespace game {

void Crossbow::Fire(float spreadMultiplier) {
    Weapon::Fire(spreadMultiplier);
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    drawing.Kill();
    if (!bow) return;
    if (boltModel) boltModel->SetActive(false);
    bow->SetBlendShape(0, 1);
    const auto read = [](SkinnedMeshRenderer& mesh) { return mesh.BlendShape(0); };
    const auto write = [](SkinnedMeshRenderer& mesh, float weight) { mesh.SetBlendShape(0, weight); };
    drawing = Tweens::Value(*bow, read, write, 0.0f, 1).RealTime().BindTo(gameObject).OnEnd([this] {
        if (boltModel) boltModel->SetActive(true);
    });
}

namespace {

using Ombrevo::Kestrune::WeaponType;

// Makes the drawn string, from the tips of the bow to the nut. The blend shape shows it straight.
MeshRef MakeString(Vector3 tip, Vector3 nut) {
    constexpr float half = 0.004f;
    auto mesh = std::make_shared<Mesh>();
    BlendShape rest{"Rest", {}};
    for (const float side : {-1.0f, 1.0f}) {
        const auto first = uint32_t(mesh->vertices.size());
        for (const Vector3 end : {Vector3(tip.x * side, tip.y, tip.z), nut})
            for (const Vector2 corner :
                 {Vector2(-half, -half), Vector2(-half, half), Vector2(half, half), Vector2(half, -half)}) {
                mesh->vertices.push_back(end + Vector3(0, corner.x, corner.y));
                rest.offsets.push_back(end == nut ? Vector3(0, tip.y - nut.y, tip.z - nut.z) : Vector3::Zero);
            }
        for (uint32_t i = 0; i < 4; ++i) {
            const uint32_t a = first + i, b = first + (i + 1) % 4, c = a + 4, d = b + 4;
            if (side < 0)
                mesh->triangles.insert(mesh->triangles.end(), {a, b, d, a, d, c});
            else
                mesh->triangles.insert(mesh->triangles.end(), {a, d, b, a, c, d});
        }
    }
    mesh->blendShapes = {std::move(rest)};
    mesh->RecalculateNormals();
    return mesh;
}

GameObject* MakeBolt() {
    GameObject& object = GameObject::CreateTemplate("CrossbowBolt");
    object.SetActive(false);
    object.SetLayer(Layer::AllyShots);
    auto& body = object.AddComponent<Body>();
    body.SetMass(0.05f);
    body.SetUsesGravity(false);
    body.SetContinuous(true);
    body.SetInterpolated(true);
    object.AddComponent<SphereCollider>().SetRadius(0.03f);
    GameObject& model = object.AddChild("Model");
    BuildModel("weapons/crossbow-bolt", model, HeldModel());
    object.AddComponent<Bullet>().speed = 70;
    return &object;
}
const ResourceMaker<GameObject> bolt("Prefabs/Weapons/CrossbowBolt", MakeBolt);

const WeaponMaker crossbow(WeaponType::Crossbow, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& weapon = object.AddComponent<Crossbow>();
    const Transform& parts = object.GetTransform();
    const Transform *tip = parts.Find("StringTip"), *nut = parts.Find("StringNut");
    if (const Transform* model = parts.Find("BoltModel")) weapon.boltModel = model->gameObject;
    if (tip && nut) {
        auto& string = object.AddChild("String").AddComponent<SkinnedMeshRenderer>();
        string.mesh = MakeString(tip->LocalPosition(), nut->LocalPosition());
        string.materials = {std::make_shared<Material>("String", *PaletteColor("cream"))};
        weapon.bow = string;
    }
    auto& sound = object.AddComponent<AudioSource>();
    sound.playOnWake = false;
    sound.clip = MakeSound("click.round", 19);
    weapon.soundFire = sound;
    weapon.pool = GameObject::Create("CrossbowBolts", &object.GetTransform().Root()).AddComponent<Pool>([](Pool& pool) {
        pool.orig = Resources().Load<GameObject>("Prefabs/Weapons/CrossbowBolt");
        pool.capacity = 4;
    });
    return weapon;
});

}  // namespace

}  // namespace game
