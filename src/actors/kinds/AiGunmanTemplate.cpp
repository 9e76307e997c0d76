// The template of the gunman who acts like a player (see AiController): "Prefabs/Characters/AiGunman".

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
#include "engine/anim/HumanoidPoses.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

// Adds the gunman's weapons to the right hand, pointing along the fingers.
Transform& AddArsenal(GameObject& person) {
    Transform* hand = person.GetTransform().FindChildByName(Info(HumanBone::RightHand).name);
    GameObject& arsenal = GameObject::Create("Inventory", hand);
    arsenal.GetTransform().SetLocalPose({0, -0.09f, 0.02f}, Quaternion::Euler(90, 0, 0));
    struct Gun {
        const char* model;
        float ratio;  // least seconds between two shots; 0: doesn't shoot
    };
    for (const Gun& gun : {Gun{"pistol", 0.5f}, Gun{"smg", 0.25f}, Gun{"rifle", 0.35f}, Gun{"shotgun", 0.9f},
                           Gun{"gravity-gun", 0}, Gun{"rifle-curved", 0.3f}}) {
        GameObject& object = arsenal.AddChild(gun.model);
        BuildModel(std::string("weapons/") + gun.model, object, HeldModel(1.3f));
        object.SetActive(gun.ratio == 0);
        if (gun.ratio == 0) continue;
        Transform* muzzle = object.GetTransform().FindChildByName("Muzzle");
        SimpleWeapon& weapon =
            ActorGun{.ratio = gun.ratio, .layer = Layer::EnemyShots}.AddTo(muzzle ? muzzle->gameObject : object);
        weapon.fireSound = nullptr;  // AiController plays the sound of all weapons
    }
    return arsenal.GetTransform();
}

// Makes a clip in which both hands hold the gun in front of the chest. `kicks`: the recoil of a shot.
AnimationClipRef HoldGun(const char* name, bool kicks) {
    auto clip = std::make_shared<AnimationClip>(name, kicks ? 0.3f : 1.0f, !kicks);
    clip->Body([kicks](float time) {
        using enum HumanBone;
        const float kick = kicks ? 18 * (1 - time) : 0;
        HumanPose pose = HumanoidPoses::At(HumanMove::Idle, 0);
        pose[Chest] = Quaternion::Euler(4 - kick / 2, 0, 0);
        pose[RightUpperArm] = Quaternion::Euler(-80 - kick, -16, 0);
        pose[RightLowerArm] = Quaternion::Euler(-10, 0, 0);
        pose[LeftUpperArm] = Quaternion::Euler(-70 - kick, 38, 0);
        pose[LeftLowerArm] = Quaternion::Euler(-24, 14, 0);
        return pose;
    });
    return clip;
}

// The animator that all people have, with a layer for arms that aim.
AnimatorControllerRef GunmanAnimator() {
    auto controller = std::make_shared<AnimatorController>(*PersonAnimator());
    controller->Bool("Aiming").Trigger("Fire");
    AnimatorLayer& arms = controller->Layer("Arms", 1, UpperBody);
    arms.State("AtEase").To("Aim").When("Aiming").Fade(0.2f);
    arms.State("Aim", HoldGun("Aim", false)).To("AtEase").Unless("Aiming").Fade(0.2f);
    arms.State("Kick", HoldGun("Kick", true)).To("Aim").After(1);
    arms.FromAny("Kick").When("Fire").Fade(0.03f).AlsoToItself();
    return controller;
}

LineRenderer& AddBeam(GameObject& gunman) {
    GameObject& beam = gunman.AddChild("GravityBeam");
    beam.SetActive(false);
    auto& line = beam.AddComponent<LineRenderer>();
    auto glow = std::make_shared<Material>("Gravity", Color(0.35f, 0.75f, 1));
    glow->glow = glow->color;
    line.materials = {glow};
    line.startWidth = 0.05f;
    line.endWidth = 0.12f;
    return line;
}

AiNickname& AddName(GameObject& gunman) {
    GameObject& name = CreateCanvasObject("Name", &gunman.GetTransform());
    name.GetTransform().SetLocalPosition({0, 2.25f, 0});
    name.GetTransform().SetLocalScale(Vector3::One * 0.008f);
    name.GetComponent<CanvasRect>()->SetSizeDelta({300, 50});
    name.AddComponent<Canvas>().inWorld = true;
    auto& label = Widgets::Label(name, "Text", "", 44);
    label.outline = 3;
    label.GetRect().SetSizeDelta({300, 50});
    // The reader sees the back of the object with the name, so the text on it is turned round.
    label.transform.SetLocalRotation(Quaternion::Euler(0, 180, 0));
    auto& nickname = name.AddComponent<AiNickname>();
    nickname.txt = label;
    name.SetLayerInTree(Layer::Default);  // part of the world, not of the screen
    return nickname;
}

void AddBody(GameObject& root) {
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
}

GameObject* MakeGunman() {
    GameObject& root = GameObject::CreateTemplate("AiGunman");
    root.SetLayer(Layer::Enemy);
    root.SetTag("Ai");
    AddBody(root);
    root.AddComponent<CombatActorHealth>().maxHP = 150;
    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>();
    auto& agent = root.AddComponent<NavAgent>();
    agent.speed = PersonRunSpeed;
    agent.acceleration = 12;
    agent.angularSpeed = 480;
    agent.stoppingDistance = 0.4f;
    root.AddComponent<Animator>().SetController(GunmanAnimator());

    auto& gunman = root.AddComponent<AiController>();
    gunman.chapterType = ChapterType::Buildings;
    gunman.eye = root.AddChild("Eye", {0, 1.65f, 0.3f}).GetTransform();
    gunman.aimConstraintTarget = root.AddChild("Aim", {0, 1.3f, 4}).GetTransform();
    gunman.inventory = AddArsenal(root);
    Transform& gravityGun = gunman.inventory->Child(4);
    Transform* muzzle = gravityGun.FindChildByName("Muzzle");
    gunman.laserPoint = muzzle ? *muzzle : gravityGun;
    gunman.gravyGunLaser = AddBeam(root);
    auto& sound = AddPlacedSound(root.AddChild("Sounds", {0, 1.4f, 0}), {.playOnWake = false});
    gunman.shootSound = sound;
    gunman.shootClip = MakeSound("shot.rifle", 2);
    gunman.spawnClip = MakeSound("magic", 3);
    gunman.aiNickname = AddName(root);
    return &root;
}

const ResourceMaker<GameObject> gunman("Prefabs/Characters/AiGunman", MakeGunman);

}  // namespace

}  // namespace game
