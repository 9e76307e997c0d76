// Templates of the figures, the bots and the lucky box.
#include "actors/ActorAnimators.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Model.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/IncomeDisplay.h"
#include "modes/party/steal/LuckyBox.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/PlayerSkinApplier.h"
#include "modes/party/steal/StealLabels.h"
#include "weapons/WeaponBuilder.h"

namespace game::Logic::StealMode {

Text& AddLabel(engine::Transform& parent, const std::string& name, Vector3 place, Vector2 size, float lineHeight) {
    constexpr float unit = 0.01f;  // metres
    GameObject& object = CreateCanvasObject(name, &parent);
    object.GetTransform().SetLocalPosition(place);
    object.GetTransform().SetLocalScale(Vector3::One * unit);
    object.GetComponent<CanvasRect>()->SetSizeDelta(size / unit);
    object.AddComponent<Canvas>().inWorld = true;
    object.AddComponent<FacesViewer>();
    Text& label = Widgets::Label(object, "Text", "", lineHeight / unit);
    label.GetRect().SetSizeDelta(size / unit);
    label.outline = 3;
    object.SetLayerInTree(Layer::Default);  // objects on the layer of the screen aren't drawn in the world
    return label;
}

namespace {

struct Walker {
    Ref<ActorNavMeshAgent> legs;
    Ref<ActorAnimator> animator;
};

Walker MakeWalk(GameObject& root, float speed, AnimatorControllerRef moves) {
    auto& agent = root.AddComponent<NavAgent>();
    agent.speed = speed;
    agent.acceleration = 20;
    agent.updateRotation = false;
    Walker walker;
    walker.legs = root.AddComponent<ActorNavMeshAgent>();
    walker.legs->Initialize(&agent);
    if (!moves) return walker;
    auto& animator = root.AddComponent<Animator>();
    animator.SetController(std::move(moves));
    walker.animator = root.AddComponent<ActorAnimator>();
    walker.animator->Initialize(&animator);
    return walker;
}

Body& MakeKinematic(GameObject& root) {
    auto& body = root.AddComponent<Body>();
    body.SetKinematic(true);
    body.SetUsesGravity(false);
    return body;
}

// --- Figures and boxes on the road ---

constexpr float roadSpeed = 2;  // metres a second

// The model gets no colliders: a single box serves the whole figure, and is switched off while it is carried.
const ModelOptions onlyLooks = [] {
    ModelOptions options;
    options.colliders = false;
    return options;
}();

GameObject* MakeFigure(const BrainrotData& data) {
    GameObject& root = GameObject::CreateTemplate(data.PrefabName);
    root.SetLayer(Layer::Interactable);
    GameObject& body = root.AddChild("Body");
    const auto model = Model::Load("figures/" + data.PrefabName);
    if (!model) return nullptr;
    BuildModel(*model, body, onlyLooks);
    const float height = model->GetBounds().Max().y;
    auto& box = root.AddComponent<BoxCollider>();
    box.SetCenter({0, height / 2, 0});
    box.SetSize({0.9f, height, 0.9f});
    const Walker walker = MakeWalk(root, roadSpeed, CreatureAnimator(root));
    auto& figure = root.AddComponent<Brainrot>();
    figure.NameDisplayed = data.Name;
    figure._actorNavMeshAgent = walker.legs;
    figure._actorAnimator = walker.animator;
    figure._collider = box;
    figure._rigidbody = MakeKinematic(root);
    figure._transparency = root.AddComponent<MaterialTransparency>();
    figure._infoLabel = AddLabel(root.GetTransform(), "Label", {0, height + 0.6f, 0}, {3, 1}, 0.22f);
    return &root;
}

GameObject* MakeBox() {
    GameObject& root = GameObject::CreateTemplate("GreenRewardBox");
    root.SetLayer(Layer::Interactable);
    BuildModel("steal/box", root.AddChild("Body"), onlyLooks);
    auto& box = root.AddComponent<BoxCollider>();
    box.SetCenter({0, 0.7f, 0});
    box.SetSize({1.2f, 1.4f, 1.2f});
    MakeKinematic(root);
    root.AddComponent<LuckyBox>()._actorNavMeshAgent = MakeWalk(root, roadSpeed, CreatureAnimator(root)).legs;
    AddLabel(root.GetTransform(), "Label", {0, 2.1f, 0}, {3, 0.8f}, 0.32f).SetText("<color=#76FF41>Lucky Box</color>");
    return &root;
}

// --- The bots ---

// An attack: the bat comes down from behind the right shoulder.
AnimationClipRef SwingBat() {
    constexpr float length = 1.1f, lands = 0.45f;  // seconds
    auto clip = std::make_shared<AnimationClip>("SwingBat", length);
    clip->Body([](float time) {
        using enum HumanBone;
        const float now = time * length;
        const float drawn = Math::SmoothStep(0, 1, now / 0.28f), struck = Math::SmoothStep(0, 1, (now - 0.3f) / 0.16f),
                    over = Math::SmoothStep(0, 1, (now - 0.7f) / 0.4f);
        HumanPose pose = HumanoidPoses::At(HumanMove::Idle, 0);
        const float arm = Math::Lerp(Math::Lerp(0, -205, drawn), -50, struck) * (1 - over);
        const float turn = Math::Lerp(Math::Lerp(0, 28, drawn), -30, struck) * (1 - over);
        pose[Chest] = Quaternion::Euler(struck * (1 - over) * 16, turn, 0);
        pose[RightUpperArm] = Quaternion::Euler(arm, 0, 6);
        pose[RightLowerArm] = Quaternion::Euler(-40 * drawn * (1 - struck), 0, 0);
        pose[LeftUpperArm] = Quaternion::Euler(-40 * drawn * (1 - over), 0, -14);
        return pose;
    });
    clip->Call(lands, "OnAnimationHit");
    return clip;
}

// Makes a clip with both arms raised, to carry a figure above the head.
AnimationClipRef Carry() {
    auto clip = std::make_shared<AnimationClip>("Carry", 1, true);
    clip->Body([](float) {
        using enum HumanBone;
        HumanPose pose = HumanoidPoses::At(HumanMove::Idle, 0);
        pose[LeftUpperArm] = Quaternion::Euler(-168, 0, -24);
        pose[RightUpperArm] = Quaternion::Euler(-168, 0, 24);
        pose[LeftLowerArm] = pose[RightLowerArm] = Quaternion::Euler(-12, 0, 0);
        return pose;
    });
    return clip;
}

// The animator of all persons, with an attack added and a third layer for carrying.
AnimatorControllerRef BotAnimator() {
    auto controller = std::make_shared<AnimatorController>(*PersonAnimator());
    controller->Trigger("Locomotion").Trigger("Attack").Float("LocoSpeed");
    AnimatorLayer& base = controller->layers.front();
    const auto running = std::ranges::find(base.states, "Locomotion", &AnimatorState::name);
    const auto steps = running->motions;
    base.State("BotLocomotion").Blend("LocoSpeed", steps);
    base.State("BotAttack", SwingBat()).To("BotLocomotion").After(1);
    base.FromAny("BotLocomotion").When("Locomotion").Fade(0.2f);
    base.FromAny("BotAttack").When("Attack").Fade(0.08f).AlsoToItself();
    controller->Layer("Carry", 0, UpperBody).State("Carry", Carry());
    return controller;
}

Transform& Hand(GameObject& person) { return *person.GetTransform().FindChildByName(Info(HumanBone::RightHand).name); }

GameObject* MakeBot() {
    GameObject& root = GameObject::CreateTemplate("PlayerBot");
    HumanoidLooks looks;
    BuildHumanoid(looks, root);
    root.SetLayerInTree(Layer::Enemy);
    root.SetTag("Enemy");
    AddRagdollParts(root, looks.height);
    auto& capsule = root.AddComponent<CapsuleCollider>();
    capsule.SetHeight(looks.height);
    capsule.SetRadius(0.34f);
    capsule.SetCenter({0, looks.height / 2, 0});
    MakeKinematic(root);
    const Walker walker = MakeWalk(root, 5, BotAnimator());
    auto& ragdoll = root.AddComponent<BotQelRagdoll>();
    ragdoll._mainObjectCollider = capsule;

    auto& bot = root.AddComponent<PlayerBot>();
    bot.ActorNavMeshAgent = walker.legs;
    bot.ActorAnimator = walker.animator;
    bot.BotAnimationEvents = root.AddComponent<BotAnimationEvents>();
    bot.AttackPoint = root.AddChild("AttackPoint", {0, 1, 0.9f}).GetTransform();
    bot._grabPoint = root.AddChild("GrabPoint").GetTransform();
    GameObject& bat = GameObject::Create("Bat", &Hand(root));
    BuildModel("weapons/bat", bat, HeldModel(1.6f));
    bat.GetTransform().SetLocalPose({0, -0.09f, 0.02f}, Quaternion::Euler(90, 0, 0));
    bat.SetActive(false);
    bot._weapon = bat;
    bot._nicknameHolder = AddLabel(root.GetTransform(), "Nickname", {0, 2.3f, 0}, {4, 0.5f}, 0.3f);
    auto& skin = root.AddComponent<PlayerSkinApplier>();
    skin._headCollider = Ref<SphereCollider>(root.GetComponentInChildren<SphereCollider>(true));
    skin._randomSkinOnStart = true;
    return &root;
}

// --- Registering the templates, both for the mode's pack and among the built-in resources ---

GameObject* Make(const std::string& name) {
    if (name == "PlayerBot") return MakeBot();
    if (name == "GreenRewardBox") return MakeBox();
    const BrainrotData* data = BrainrotsConfig::Instance().Find(name);
    return data ? MakeFigure(*data) : nullptr;
}

std::vector<std::string> Names() {
    std::vector<std::string> names{"PlayerBot", "GreenRewardBox"};
    for (const BrainrotData& data : BrainrotsConfig::Instance().BrainrotsData) names.push_back(data.PrefabName);
    return names;
}

const ResourceMaker<GameObject> inPack("PrefabsForLoad/stealmode/", Make, Names);
const ResourceMaker<GameObject> builtIn("PrefabsForLoad/StealMode/", Make, Names);

}  // namespace

}  // namespace game::Logic::StealMode
