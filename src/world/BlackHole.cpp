#include "world/BlackHole.h"

#include <algorithm>
#include <string_view>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "core/Syringe.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "modes/party/repo/IMazeItem.h"
#include "player/FreeCamModeButton.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/MyRope.h"
#include "world/BillboardCustom.h"
#include "world/HellicopterProp.h"

namespace game {

MethodTable BlackHole::Methods() { return Component::Methods().With({{"DestroyMe", &BlackHole::DestroyMe}}); }

void BlackHole::Start() {
    // A player who makes a black hole where the mode has none uses a changed game.
    const bool allowed = !IsShared(gameObject) || ModeRules::Current().HasTool(Syringe::BlackHole);
    if (!allowed) gameObject.SetActive(false);
    CallLater(&BlackHole::DestroyMe, allowed ? _lifeTime : 0);
}

void BlackHole::Update() {
    SwallowThings(_destroyRadius * greed);
    PullPlayer(_destroyRadius * greed);
}

// Metres inside the radius of the pull; negative outside.
float BlackHole::DepthOf(Vector3 place) const {
    return _defaultRadius - Vector3::Distance(place, transform.Position() + Vector3::Up * 0.3f);
}

static bool IsPrey(const InteractableGravyObject& thing) {
    static constexpr std::string_view tags[] = {"Enemy", "Allies", "Animal", "Vehicles",
                                                "Car",   "Bombs",  "Traps",  "Fly"};
    return std::ranges::count(tags, thing.Tag()) > 0 || thing.GetComponentInParent<Logic::RepoMazeMod::IMazeItem>();
}

static bool IsGiant(const CombatActorBase& actor) {
    using enum GameObjectType;
    const GameObjectType type = actor.gameObjectType;
    return type == Dinomegazord || type == DeerSeaEater || type == WatchmanDoom;
}

// Returns the body to pull. A living actor is taken off his feet first.
Body* BlackHole::Hold(InteractableGravyObject& actor) {
    if (!actor.manikin) {
        actor.blockNormalize = true;
        actor.Grab(true);  // again when a blast, or the end of a monster he was tied to, has let go of him
        if (!std::ranges::count(held, Ref(actor))) held.emplace_back(actor);
    }
    return actor.rb.Get();
}

// Pulls everything except the player on foot. Aircraft and mounts set their speed in each physics step. So the hole has
// to change it in each step, too, which comes after theirs as long as they are older than the hole.
void BlackHole::PhysicsStep() {
    greed = 1;
    std::vector<Body*> pulled;
    for (Collider* part :
         Physics().OverlapSphere(transform.Position(), _defaultRadius, _targetLayers, Triggers::Ignore)) {
        auto* thing = part->GetComponentInParent<InteractableGravyObject>();
        if (!thing || !DecidesFor(thing->gameObject) || std::ranges::count(swallowed, Ref(thing))) continue;
        const CombatActorBase* actor = thing->combatActor.Get();
        const bool limb = part->Layer() == Layer::Ragdoll;
        if (limb ? actor && !actor->dead : !IsPrey(*thing)) continue;
        Body* body = actor && !limb && !actor->posses ? Hold(*thing) : part->GetBody();
        if (!body || std::ranges::count(pulled, body)) continue;
        pulled.push_back(body);
        if (body->IsKinematic()) {
            body->SetKinematic(false);
            body->SetUsesGravity(true);
        }
        const auto* saddle = thing->GetComponentInChildren<Trundor::CarController>(true);
        if (saddle && saddle->isCharacter && saddle->playerIn) body->SetDrag(0);  // standing mounts and tornadoes brake
        const Vector3 place = part->transform.Position();
        const float depth = std::clamp(DepthOf(place), 0.0f, 20.0f);
        const bool giant = actor && IsGiant(*actor);
        if (giant) greed *= 1.8f;
        body->AddRelativeTorque(Vector3::Forward * ((giant ? 5 : 100) * Time().Delta()), ForceMode::VelocityChange);
        body->SetVelocity((transform.Position() - place).Normalized() * (_defaultMagnetPower * depth / 60));
    }
}

void BlackHole::SwallowThings(float radius) {
    for (Collider* part : Physics().OverlapSphere(transform.Position(), radius, _targetLayers, Triggers::Include)) {
        auto* thing = part->GetComponentInParent<InteractableGravyObject>();
        if (!thing || thing->manikin || !DecidesFor(thing->gameObject)) continue;
        if ((part->Layer() == Layer::Ragdoll || IsPrey(*thing)) && !std::ranges::count(swallowed, Ref(thing)))
            Swallow(*thing);
    }
}

// Shrinks the thing into the middle of the hole and removes it.
void BlackHole::Swallow(InteractableGravyObject& thing) {
    swallowed.emplace_back(thing);
    std::erase(held, Ref(thing));
    if (auto* actors = ActorsController::Instance(); actors && thing.combatActor)
        std::erase(actors->CombatActors, thing.combatActor);
    for (const Ref<MyRope>& rope : std::vector(thing.ropes))
        if (rope) Destroy(rope->gameObject);
    if (const auto* craft = thing.GetComponentInChildren<FlyController>(true); craft && craft->playerIn) {
        if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
        if (LocalPlayer* player = LocalPlayer::Instance())
            player->TakeHit({.amount = 100000, .by = *this, .countedBy = Hit::Device::Victim});
    }
    for (Body* body : thing.GetComponentsInChildren<Body>(true)) {
        body->SetVelocity({});
        body->SetKinematic(true);
    }
    Tweens::Move(thing.transform, transform.Position(), 0.3f);
    Tweens::Scale(thing.transform, 0.01f, 0.3f).OnComplete([object = Ref<GameObject>(thing.gameObject)] {
        if (object) Remove(*object);
    });
}

void BlackHole::PullPlayer(float swallows) {
    LocalPlayer* player = LocalPlayer::Instance();
    auto* legs = player ? player->TargetTransform().GetComponent<CharacterController>() : nullptr;
    if (!legs || !legs->IsActiveAndEnabled() || !player->IsAlive()) return;
    const Vector3 way = transform.Position() - legs->transform.Position();
    const float depth = DepthOf(legs->transform.Position());
    if (depth <= 0) return;
    legs->Move(way.Normalized() * (std::min(depth * 0.1f, 10.0f) * Time().Delta()));
    const auto* watching = FreeCamModeButton::Instance();
    if (way.Length() > swallows + legs->Radius() || (watching && watching->FreeCam())) return;
    player->TakeHit({.amount = IsShared(legs->gameObject) ? 1000.0f : 100000.0f,
                     .cause = TarnwickOnline::DamageCause::InstantKill,
                     .by = *this,
                     .countedBy = Hit::Device::Victim});
}

void BlackHole::DestroyMe() {
    Remove(gameObject);
    // Tries again in a room, where the player who controls the hole may just have left.
    CallLater(&BlackHole::DestroyMe, 1);
}

void BlackHole::OnDestroy() {
    for (const Ref<InteractableGravyObject>& actor : held)
        if (actor) actor->Throw();
    held.clear();
}

namespace {

GameObject* MakeBlackHole() {
    GameObject& hole = GameObject::CreateTemplate("BlackHole");
    hole.AddComponent<BlackHole>()._targetLayers =
        Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Ragdoll, Layer::Character);
    GameObject& looks = hole.AddChild("Looks", {0, 0.9f, 0});
    BuildModel("black-hole", looks, {.colors = {}, .colliders = false});
    for (MeshRenderer* part : looks.GetComponentsInChildren<MeshRenderer>(true)) part->castsShadows = false;
    if (Transform* disc = looks.GetTransform().Find("Disc"))
        disc->gameObject.AddComponent<HellicopterProp>().selfPropSpeed = 240;
    if (Transform* halo = looks.GetTransform().Find("Halo")) halo->gameObject.AddComponent<BillboardCustom>();
    GameObject& dust = looks.AddChild("Dust");
    BuildEffect("black-hole", dust);
    AddPlacedSound(hole, {.clip = MakeSound("wind", 9), .loop = true, .minDistance = 4, .maxDistance = 60});
    return &hole;
}

const ResourceMaker<GameObject> blackHole("Prefabs/Tools/BlackHole", MakeBlackHole);
// In a room each device has its own copy, which pulls the things that this device controls.
const ResourceMaker<GameObject> sharedBlackHole("Network/Tools/BlackHole_Online", [] {
    GameObject* hole = MakeBlackHole();
    hole->AddComponent<NetworkView>();
    return hole;
});

}  // namespace

}  // namespace game
