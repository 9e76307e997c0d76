#include "online/play/AvatarTools.h"

#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/base/EnumNames.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "online/building/GameInputHandler.h"
#include "online/play/AvatarJetpack.h"
#include "online/play/CharacterHealth.h"
#include "online/play/DovurEdadOnline.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetLaserBeam.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_PlayerSettings.h"

namespace game::TarnwickOnline {

namespace {

// Adds the beams that others see, one to each gravity gun of the avatar. The gun in its hand shows its own.
void AddBeams(bl_PlayerReferences& avatar) {
    for (const Ref<bl_NetworkGun>& gun : avatar.playerNetwork->NetworkGuns) {
        if (!gun || !gun->LocalGun || gun->LocalGun->WeaponType != GunType::GravyGun) continue;
        Transform* muzzle = gun->transform.FindChildByName("Muzzle");
        GameObject& object = GameObject::Create("Gravity Beam", muzzle ? muzzle : &gun->transform);
        object.SetActive(false);
        auto& line = object.AddComponent<LineRenderer>();
        line.startWidth = 0.03f;
        line.endWidth = 0.07f;
        line.startColor = line.endColor = *PaletteColor("teal+");
        line.materials = {std::make_shared<Material>("Beam")};
        line.castsShadows = false;
        auto& beam = object.AddComponent<NetLaserBeam>();
        beam._startPoint = object.GetTransform();
        beam._laserRenderer = line;
    }
}

GameInputHandler& AddConstructionKit(bl_PlayerReferences& avatar) {
    GameObject& object = GameObject::Create("Builder", &avatar.transform);
    object.SetActive(false);
    auto& placer = object.AddComponent<BrevaltCOnline::BuildingPlacer>();
    placer.m_RaycastSettings.m_Camera = avatar.playerCamera;
    placer.m_RaycastSettings.m_LayerMask = Layer::Mask(Layer::Default, Layer::GravyGunObject);
    avatar.playerSettings->LocalObjects.emplace_back(object);
    return object.AddComponent<GameInputHandler>();
}

AvatarJetpack& AddJetpack(bl_PlayerReferences& avatar) {
    auto& jetpack = avatar.gameObject.AddComponent<AvatarJetpack>();
    Transform* back = avatar.playerAnimations
                          ? avatar.playerAnimations->transform.FindChildByName(std::string(NameOf(HumanBone::Chest)))
                          : nullptr;
    if (!back) return jetpack;
    GameObject& pack = GameObject::Create("Jetpack", back);
    // The model's straps are at its back, and belong on the player's side.
    pack.GetTransform().SetLocalPose({0, -0.3f, -0.32f}, Quaternion::Euler(0, 180, 0));
    pack.GetTransform().SetLocalScale(Vector3::One * 0.7f);
    BuildModel("jetpack", pack, {.colors = {}, .colliders = false});
    GameObject& flame = pack.AddChild("Flame");
    flame.GetTransform().SetLocalRotation(Quaternion::Euler(90, 0, 0));
    jetpack._jetpackBody = pack;
    jetpack._jetpackFlame = BuildEffect("jet-flame", flame);
    for (ParticleSystem* part : flame.GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = false;
    jetpack.body = avatar.playerAnimations->Animator;
    return jetpack;
}

}  // namespace

void AddTools(bl_PlayerReferences& avatar) {
    auto& player = *avatar.GetComponent<NetPlayer>();
    avatar.gameObject.AddComponent<CharacterHealth>();
    avatar.gameObject.AddComponent<DovurEdadOnlineFlashlightSync>();
    for (const Ref<bl_Gun>& gun : avatar.gunManager->AllGuns)
        if (auto* own = gun ? gun->GetComponent<WeaponGravyGun>() : nullptr; own && !own->isPushGun)
            player.WeaponGravyGun = own;
    AddBeams(avatar);
    player.BuildingSystem = AddConstructionKit(avatar);
    AvatarJetpack& jetpack = AddJetpack(avatar);
    player.remoteJetPack = jetpack._jetpackBody;
    avatar.GetComponent<NetworkView>()->observed.emplace_back(jetpack);
}

}  // namespace game::TarnwickOnline
