#include "economy/powers/PowersBuilder.h"

#include "actors/ActorBeams.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "actors/powers/TitanTvManSuperPower.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "economy/powers/SkinRoviroSuperPower.h"
#include "economy/powers/SkinSonicSuperPower.h"
#include "economy/powers/SkinSquidSuperPower.h"
#include "economy/powers/SquidDoll.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/ui/Widgets.h"
#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "player/Character.h"
#include "player/DamageRim.h"
#include "player/MainUIManager.h"
#include "weapons/MuzzleFlash.h"

namespace game {

namespace {

// Layers that powers hit: monsters, and other players in a room. Never this device's player, who is in the middle of
// the blast.
constexpr uint32_t struck = Layer::Bodies | Layer::Mask(Layer::Local);

GameObject& AddEffect(Transform* parent, const char* name, const char* effect, Vector3 place, Vector3 turn = {}) {
    GameObject& object = GameObject::Create(name, parent);
    object.GetTransform().SetLocalPose(place, Quaternion::Euler(turn));
    object.SetActive(false);
    BuildEffect(effect, object);
    return object;
}

GameObject& AddSpeedLines(Transform* parent) {
    return AddEffect(parent, "Speed Lines", "speed-lines", {0, 0, 5}, {0, 180, 0});
}

TitanTvManSuperPower& AddBlast(GameObject& parent) {
    GameObject& object = parent.AddChild("Blast");
    auto& reach = object.AddComponent<AngleAndRadiusHandler>();
    reach.attackRadius = 9;
    reach.attacklAngle = 180;
    auto& blast = object.AddComponent<TitanTvManSuperPower>();
    blast.damage = 20;
    blast.attackLayers = struck;
    return blast;
}

MuzzleFlash& AddFlash(GameObject& parent) {
    GameObject& object = parent.AddChild("Flash");
    BuildEffect("weapon-flash", object);
    for (auto* part : object.GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = false;
    return object.AddComponent<MuzzleFlash>();
}

// --- The doll ---

GameObject* MakeDoll() {
    GameObject& doll = GameObject::CreateTemplate(SkinSquidSuperPower::DollName);
    BuildModel("nesting-doll", doll);
    doll.SetLayerInTree(Layer::GravyGunObject);
    doll.AddComponent<NetworkView>();
    auto& body = doll.AddComponent<Body>();
    body.SetMass(80);
    body.SetFrozenAxes(Freeze::Rotation);
    doll.AddComponent<InteractableGravyObject>();
    doll.AddComponent<AngleAndRadiusHandler>().attackRadius = 18;
    auto& guard = doll.AddComponent<SquidDoll>();
    guard.attackLayers = struck;
    guard.head = Ref<Transform>(doll.GetTransform().Find("Head"));
    const char* eyes[] = {"EyeLeft", "EyeRight"};
    for (size_t i = 0; i < guard._lasers.size(); ++i)
        guard._lasers[i] = ActorBeams::Make(guard.head->Find(eyes[i])->gameObject, *PaletteColor("red"));
    return &doll;
}

const ResourceMaker<GameObject> doll(std::string("Network/") + SkinSquidSuperPower::DollName, MakeDoll);

// --- The player's ---

template <class T> T& AddPower(Transform& parent, const char* name, const char* sound, bool loops) {
    GameObject& object = GameObject::Create(name, &parent);
    auto& source = object.AddComponent<AudioSource>();
    source.clip = MakeSound(sound, 17);
    source.loop = loops;
    source.playOnWake = false;
    auto& power = object.AddComponent<T>();
    power.audioSource = source;
    return power;
}

CanvasGroup& AddRim(GameObject& screen) {
    CanvasRect& place = Widgets::Place(screen, "PowerRim");
    place.Stretch();
    place.transform.SetAsFirstSibling();  // below the buttons
    auto& rim = place.gameObject.AddComponent<DamageRim>();
    rim.edge = PaletteColor("orange")->WithAlpha(0.45f);
    rim.isTarget = false;
    auto& group = place.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    group.blocksPointers = false;
    return group;
}

void BuildPowers(Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->superPowerButton) return;
    Transform& powers = GameObject::Create("SkinPowers").GetTransform();
    auto& speed = AddPower<SkinSonicSuperPower>(powers, "Speed", "wind", true);
    if (auto* player = FindComponent<Ombrevo::Kestrune::Character>(scene))
        speed.speedParticles = AddSpeedLines(&player->cameraWorld->transform);
    auto& blasts = AddPower<SkinRoviroSuperPower>(powers, "Blasts", "scream", false);
    blasts.effectImage = AddRim(*hud->mainPlayScreen);
    blasts.tvManSuperPower = AddBlast(blasts.gameObject);
    blasts.muzzleFlash = AddFlash(blasts.gameObject);
    AddPower<SkinSquidSuperPower>(powers, "Doll", "magic", false).duration = SquidDoll::usualLifetime;
}

const PlayLayer powers(540, "SkinPowers", BuildPowers);

}  // namespace

// Adds a sound that comes from the object's place and is heard while the object is active.
static void AddVoice(GameObject& object, const char* sound, bool loops) {
    AddPlacedSound(object, {.clip = MakeSound(sound, 17), .loop = loops, .minDistance = 4, .maxDistance = 60});
}

void AddPowerEffects(GameObject& avatar) {
    auto& effects = avatar.AddComponent<OnlineSkinsSuperPowersManager>();
    GameObject& middle = avatar.AddChild("Power Effects", {0, 1.2f, 0});
    GameObject& lines = AddSpeedLines(&middle.GetTransform());
    // The lines are in front of the player's own eyes. The trail that other players see stays behind him.
    AddEffect(&lines.GetTransform(), "Trail", "speed-trail", {0, 0, 5.2f}).SetActive(true);
    effects.speedLines = lines;
    effects.roviroFx = AddEffect(&middle.GetTransform(), "Waves", "sound-waves", {0, 0, 0.4f});
    AddVoice(*effects.roviroFx, "scream", false);
    GameObject& wind = middle.AddChild("Wind");
    wind.SetActive(false);
    AddVoice(wind, "wind", true);
    effects.speedSound = wind;
    effects.blast = AddBlast(middle);
    effects.muzzleFlash = AddFlash(middle);
}

}  // namespace game
