// The gunman who plays by himself: "Prefabs/Characters/AiGunman".

#include "actors/ActorAnimators.h"
#include "actors/ActorGun.h"
#include "actors/CombatActorHealth.h"
#include "actors/SimpleWeapon.h"
#include "actors/kinds/AiController.h"
#include "actors/kinds/AiNickname.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanBones.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

// They hang in the right hand, pointing along the fingers.
Transform& AddArsenal(GameObject& person) {
    Transform* hand = person.GetTransform().FindChildByName(Info(HumanBone::RightHand).name);
    GameObject& arsenal = GameObject::Create("Inventory", hand);
    arsenal.GetTransform().SetLocalPose({0, -0.09f, 0.02f}, Quaternion::Euler(90, 0, 0));
    struct Gun {
        const char *model, *sound;
        float ratio;
    };
    for (const Gun& gun : {Gun{"pistol", "shot", 0.5f}, Gun{"smg", "shot", 0.25f}, Gun{"rifle", "shot.rifle", 0.35f},
                           Gun{"shotgun", "shot.shotgun", 0.9f}, Gun{"gravity-gun", nullptr, 0},
                           Gun{"rifle-curved", "shot.rifle", 0.3f}}) {
        GameObject& object = GameObject::Create(gun.model, &arsenal.GetTransform());
        BuildModel(std::string("weapons/") + gun.model, object, HeldModel(1.3f));
        object.SetActive(std::string_view(gun.model) == "gravity-gun");
        if (!gun.sound) continue;
        Transform* muzzle = object.GetTransform().FindChildByName("Muzzle");
        ActorGun{.sound = gun.sound, .ratio = gun.ratio, .layer = Layer::EnemyShots}.AddTo(muzzle ? muzzle->gameObject
                                                                                                  : object);
    }
    return arsenal.GetTransform();
}

GameObject* MakeGunman() {
    GameObject& root = GameObject::CreateTemplate("AiGunman");
    root.SetLayer(Layer::Enemy);
    root.SetTag("Ai");
    HumanoidLooks looks;
    looks.wears = {"hair-short", "overalls", "cap"};
    looks.colors = {{"denim", Color::Hex(0x7D5BA6)}, {"top", Color::Hex(0xFFC914)}};
    BuildHumanoid(looks, root);
    root.SetLayerInTree(Layer::Enemy);
    AddRagdollParts(root, looks.height);
    auto& capsule = root.AddComponent<CapsuleCollider>();
    capsule.SetHeight(1.9f);
    capsule.SetRadius(0.34f);
    capsule.SetCenter({0, 0.95f, 0});
    root.AddComponent<CombatActorHealth>().maxHP = 150;
    auto& agent = root.AddComponent<NavAgent>();
    agent.speed = PersonRunSpeed;
    agent.acceleration = 12;
    agent.angularSpeed = 480;
    agent.stoppingDistance = 0.4f;
    root.AddComponent<Animator>().SetController(PersonAnimator());

    auto& gunman = root.AddComponent<AiController>();
    gunman.chapterType = ChapterType::Buildings;
    const auto point = [&](const char* name, Vector3 place) -> GameObject& {
        GameObject& object = GameObject::Create(name, &root.GetTransform());
        object.GetTransform().SetLocalPosition(place);
        return object;
    };
    gunman.eye = point("Eye", {0, 1.65f, 0.3f}).GetTransform();
    gunman.aimConstraintTarget = point("Aim", {0, 1.3f, 4}).GetTransform();
    gunman.inventory = AddArsenal(root);
    Transform& gravityGun = gunman.inventory->Child(4);
    Transform* muzzle = gravityGun.FindChildByName("Muzzle");
    gunman.laserPoint = muzzle ? *muzzle : gravityGun;
    GameObject& beam = point("GravityBeam", {});
    beam.SetActive(false);
    auto& line = beam.AddComponent<LineRenderer>();
    auto glow = std::make_shared<Material>("Gravity", Color(0.35f, 0.75f, 1));
    glow->glow = glow->color;
    line.materials = {glow};
    line.startWidth = 0.05f;
    line.endWidth = 0.12f;
    gunman.gravyGunLaser = line;
    auto& sound = point("Sounds", {0, 1.4f, 0}).AddComponent<AudioSource>();
    sound.spatialBlend = 1;
    sound.playOnWake = false;
    gunman.shootSound = sound;
    gunman.spawnClip = MakeSound("magic", 3);

    GameObject& name = CreateCanvasObject("Name", &root.GetTransform());
    name.GetTransform().SetLocalPosition({0, 2.25f, 0});
    name.GetTransform().SetLocalScale(Vector3::One * 0.008f);
    name.GetComponent<CanvasRect>()->SetSizeDelta({300, 50});
    name.AddComponent<Canvas>().inWorld = true;
    auto& label = Widgets::Label(name, "Text", "", 44);
    label.GetRect().SetSizeDelta({300, 50});
    auto& nickname = name.AddComponent<AiNickname>();
    nickname.txt = label;
    gunman.aiNickname = nickname;
    return &root;
}

const ResourceMaker<GameObject> gunman("Prefabs/Characters/AiGunman", MakeGunman);

}  // namespace

}  // namespace game
