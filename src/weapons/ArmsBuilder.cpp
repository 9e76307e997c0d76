#include "weapons/ArmsBuilder.h"

#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "scene/IKAttachments.h"
#include "weapons/ArmsAnimation.h"
#include "weapons/CharacterKinematics.h"
#include "weapons/ViewFeel.h"

namespace game {

using namespace Ombrevo::Kestrune;

namespace {

// Adds the grips for the hands, if the model has any.
void AddGrips(GameObject& object) {
    std::vector<IKAttachmentsManager::IkAttachments> grips;
    for (auto& [name, side] : {std::pair("GripLeft", Direction::left), {"GripRight", Direction::right}})
        if (Transform* grip = object.GetTransform().FindChildByName(name)) grips.push_back({side, *grip, {}});
    if (!grips.empty()) object.AddComponent<IKAttachmentsHandler>().ikAttachments = std::move(grips);
}

// Returns the height of the line of sight above the grip. It is given by the model's part "Sight".
float SightHeight(GameObject& object) {
    const auto* sights = object.GetTransform().FindChildByName("Sight");
    return sights ? sights->LocalPosition().y : 0.15f;
}

}  // namespace

Arms BuildArms(GameObject& player, GameObject& rig, const char* sleeves) {
    GameObject& arms = rig.AddChild("Arms");
    auto& animator = arms.AddComponent<Animator>();
    GameObject& body = arms.AddChild("Body", {-0.15f, 0.19f, -0.34f});
    ModelOptions looks = HeldModel();
    looks.colors["sleeve"] = *PaletteColor(sleeves);
    BuildModel("weapons/arms", body, looks);
    auto& kinematics = arms.AddComponent<CharacterKinematics>();
    kinematics.characterAnimator = animator;
    kinematics.hint = arms.AddChild("Elbows", {-0.1f, -1.6f, -0.3f}).GetTransform();
    kinematics.weightHint = 1;
    auto& grips = player.AddComponent<IKAttachmentsManager>();
    for (const bool left : {true, false}) {
        const std::string side = left ? "Left" : "Right";
        GameObject& target = arms.AddChild("Target" + side, {left ? -0.37f : -0.03f, 0.12f, 0.06f});
        const std::string upper = side + "UpperArm", fore = upper + "/" + side + "LowerArm",
                          hand = fore + "/" + side + "Hand";
        (left ? kinematics.armLeftTarget : kinematics.armRightTarget) = target.GetTransform();
        (left ? kinematics.armLeftHierarchy : kinematics.armRightHierarchy) = CharacterKinematics::Arm{
            body.GetTransform().Find(upper), body.GetTransform().Find(fore), body.GetTransform().Find(hand)};
        grips.attachments.push_back({left ? Direction::left : Direction::right, target.GetTransform(), {}});
    }

    // The things that the left hand throws and strikes with.
    GameObject& leftHand = kinematics.armLeftHierarchy[2]->gameObject;
    GameObject& grenade = leftHand.AddChild("Grenade", {0, 0.02f, 0.1f});
    BuildModel("weapons/grenade", grenade, HeldModel());
    grenade.SetActive(false);
    GameObject& knife = leftHand.AddChild("Knife", {0, 0.02f, 0.08f});
    knife.GetTransform().SetLocalEulerAngles({-50, 20, 0});
    BuildModel("weapons/knife", knife, HeldModel());
    return {animator, arms.AddChild("Inventory"), grenade, knife};
}

AnimatorControllerRef BuildHeldLooks(GameObject& object, const WeaponRow& row) {
    if (!row.model.empty()) {
        ModelOptions options = HeldModel();
        for (const auto& [name, color] : row.colors)
            if (auto known = PaletteColor(color)) options.colors[name] = *known;
        BuildModel("weapons/" + row.model, object, options);
    }
    AddGrips(object);
    object.AddComponent<Animator>().SetController(MakeWeaponController());
    Holding holding = HoldingOf(row.model.empty() && row.hold != "claws" ? "empty" : row.hold);
    if (object.GetTransform().FindChildByName("Scope")) holding.aiming.z = 0.17f;  // brings the scope up to the eye
    SetAnimationData(object.AddComponent<ItemAnimationData>(), holding, SightHeight(object), row.kick);
    return MakeArmsController({.hold = holding.hold,
                               .kick = row.kick,
                               .ejects = object.GetTransform().FindChildByName("Ejection") != nullptr,
                               .boltAction = row.bolt,
                               .cycledReload = row.cycled});
}

}  // namespace game
