#include "weapons/ToolGunBase.h"

#include <algorithm>
#include <set>

#include "actors/CombatActorBase.h"
#include "actors/EvilVehicleBrain.h"
#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/Drone.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Ground.h"
#include "core/Hit.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/data/Preferences.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/Roviro.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/session/Belongings.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "scene/RoviroModel.h"
#include "vehicles/IVehicle.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Rail.h"
#include "weapons/StickyRocket.h"
#include "world/BuildingComponent.h"
#include "world/LabubuTransformed.h"

namespace game {

void ToolGunBase::SetSyringe(game::Syringe newSyringe, SpriteRef icon) {
    syringe = newSyringe;
    syringeSprite = std::move(icon);
    if (!sign) return;
    sign->sprite = syringeSprite;
    if (const float width = sign->Size().x; width > 0) sign->transform.SetLocalScale(Vector3::One * (0.036f / width));
}

MuzzleFlash* ToolGunBase::GetFreezedShards(FreezeType type) const {
    return type == FreezeType::Lava && LavaShards ? LavaShards.Get() : IceShards.Get();
}

void ToolGunBase::Show(std::string_view message) {
    if (auto* screen = MessageOnTheScreen::Instance()) screen->ShowMesage(message);
}

CombatActorBase* ToolGunBase::ActorAt(const RaycastHit& hit) {
    return hit.Object().GetTransform().GetComponentInParent<CombatActorBase>(true);
}

bool ToolGunBase::IsInReach(const Transform& target) {
    LocalPlayer* player = LocalPlayer::Instance();
    return player && Vector3::Distance(player->TargetTransform().Position(), target.Position()) < Range;
}

Task<> ToolGunBase::SetupPrefabs() {
    GameObjectManager* registry = GameObjectManager::Instance();
    GameObject* original =
        registry ? co_await registry->ConvertEnumToPrefab(game::GameObjectType::StickyRocket) : nullptr;
    if (original)
        _stickyRocketPrefab = Ref<StickyRocket>(original->GetComponent<StickyRocket>());
    else
        LoggerHelper::LogError(logName + " StickyRocket prefab not found");
}

void ToolGunBase::TreatTarget(const RaycastHit& hit, CombatActorBase* actor) {
    // A ball must keep its size and nothing may stick to it, so that it can roll.
    if (Hittable::Above(*hit.collider, Hittable::Kind::Ball)) return Show("Try another object");
    if (TreatBuilding(hit)) return;
    if (syringe == Syringe::StickyRocket) {
        if (!actor || !actor->LevitationActive) Rocket(hit, actor);
        return;
    }
    if ((actor && actor->manikin) || Tie(hit, actor)) return;
    if (actor)
        Treat(*actor);
    else if (auto* simple = hit.collider->GetComponentInParent<TarnwickOnline::CombatActorBase>())
        Treat(*simple);
    else if (syringe == Syringe::EvilCar && hit.collider->GetComponentInParent<EvilVehicleBrain>(true))
        MakeEvil(hit);
    else if (hit.body)
        Show("Try another object");
}

void ToolGunBase::Rocket(const RaycastHit& hit, const CombatActorBase*) const { Stick(hit, hit.body.Get()); }

void ToolGunBase::Stick(const RaycastHit& hit, Body* to) const {
    if (!_stickyRocketPrefab) return;
    GameObject& rocket = Instantiate(_stickyRocketPrefab->gameObject, hit.point, Quaternion::Identity);
    rocket.GetComponent<StickyRocket>()->connectedBody = Ref<Body>(to);
}

// --- Characters and monsters ---

void ToolGunBase::Treat(CombatActorBase& actor) {
    if (actor.typeOfActor == TypeOfActor::Parasite || actor.LevitationActive) return;
    const auto tell = [&actor]<ListedMethod M>(M method, const Arguments<M>& args = {}) {
        CustomGameplayTools::InvokeActionForAllGameTypes(method, &actor, args);
    };
    const bool picture = actor.typeOfActor == TypeOfActor::Vorlims;
    if (syringe == Syringe::Resurrect) {
        if (!picture || !actor.inRoom) tell(&CombatActorBase::ToolGunResurrect);
        return;
    }
    if (actor.freezed) return;
    if (syringe == Syringe::Freeze) {
        if (iceFlow) iceFlow->Play();
        return tell(&CombatActorBase::FreezeIce);
    }
    if (syringe == Syringe::LavaFreeze) {
        if (picture && freezeLavaFx) freezeLavaFx->Play();
        return tell(&CombatActorBase::FreezeLava);
    }
    if (picture) return Show("Try another object");
    const bool sizesCount = ModeRules::Current().KeepsActors();
    switch (syringe) {
        case Syringe::Death: return tell(&CombatActorBase::ToolGunDie);
        case Syringe::Immortal: return tell(&CombatActorBase::Immortal);
        case Syringe::Virus: return tell(&CombatActorBase::Virus, {false});
        case Syringe::MinScale:
            if (!sizesCount) tell(&CombatActorBase::ChangeScale, {false});
            return;
        case Syringe::MaxScale:
            if (!sizesCount &&
                GameObjectManager::CheckMaxHeightHere(actor.transform.Position()) > 1.1f * actor.currentHeight)
                tell(&CombatActorBase::ChangeScale, {true});
            return;
        case Syringe::X5:
            if (!actor.Flies()) OnSyringeX5Activated(Ref<CombatActorBase>(actor));
            return;
        default: return Show("Try another object");
    }
}

// The simple fighters of rooms react to fewer syringes.
void ToolGunBase::Treat(TarnwickOnline::CombatActorBase& fighter) const {
    using Fighter = TarnwickOnline::CombatActorBase;
    const auto tell = [&fighter]<ListedMethod M>(M method, const Arguments<M>& args = {}) {
        CustomGameplayTools::InvokeActionForAllGameTypes(method, &fighter, args);
    };
    switch (syringe) {
        case Syringe::Resurrect: return tell(&Fighter::Resurrect);
        case Syringe::Death: return tell(&Fighter::ToolGunDie);
        case Syringe::Immortal: return tell(&Fighter::Immortal);
        case Syringe::Virus: return tell(&Fighter::Virus, {false});
        case Syringe::MinScale: return tell(&Fighter::ChangeScale, {false});
        case Syringe::MaxScale: return tell(&Fighter::ChangeScale, {true});
        default: return;
    }
}

// --- Copies of an actor ---

namespace {

constexpr uint32_t inTheWay = Layer::Mask(Layer::GravyGunObject, Layer::Enemy);

// Metres from an actor to its copy at its side or, as animals are longer than wide, behind it. Actors that were made
// smaller count as large as their copies, which have the original size.
float StepFrom(const CombatActorBase& actor, bool behind) {
    const auto* thing = actor.interactableGravyObject.Get();
    const float beside = (thing ? thing->offsetForX5 : 1) * actor.currentHeight / 2;
    return (behind ? std::max(beside, 2.7f * actor.girth) : beside) / std::min(actor.transform.LocalScale().y, 1.0f);
}

bool IsHemmedIn(const CombatActorBase& actor) {
    const Vector3 middle = actor.BodyPosition() + Vector3::Up * std::min(actor.currentHeight / 2, 1.0f);
    const Vector3 side = actor.transform.Right();
    const float reach = 2 * StepFrom(actor, false);
    return Physics().Raycast({middle, -side}, reach, inTheWay) || Physics().Raycast({middle, side}, reach, inTheWay);
}

Task<CombatActorBase*> Copy(Ref<GameObject> original, Ref<CombatActorBase> actor, Vector3 place) {
    const auto* own = actor->GetComponentInChildren<CompositeCharacter>(true);
    const std::optional parts = own ? std::optional(own->savedCharacter) : std::nullopt;
    const BonesAdjustmentSet* shaped = actor->size.Proportions();
    const std::optional proportions = shaped ? std::optional(*shaped) : std::nullopt;
    const Placeable item{.gameObjectType = actor->gameObjectType, .Id = actor->LoadedBundleId};
    GameObject* made = co_await GameObjectManager::Instance()->SpawnNewObject(
        original, place, actor->transform.Rotation(), true, false, item);
    auto* copy = made ? made->GetComponent<CombatActorBase>() : nullptr;
    if (copy && parts) CompositeCharacter::Build(*copy, *parts);
    if (copy && proportions) copy->size.SetProportions(*proportions);
    co_return copy;
}

}  // namespace

Task<> ToolGunBase::OnSyringeX5Activated(Ref<CombatActorBase> actor) {
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !actor) co_return;
    Ref<GameObject> original;
    try {
        original =
            Ref<GameObject>(co_await registry->ConvertEnumToPrefab(actor->gameObjectType, actor->LoadedBundleId));
    } catch (const std::exception& error) {
        LoggerHelper::LogError(logName + " OnSyringeX5Activated 1 error: " + error.what());
    }
    if (!original) {
        LoggerHelper::LogError(logName + " OnSyringeX5Activated 2 error: prefab == null");
        co_return;
    }
    if (!actor) co_return;
    if (IsHemmedIn(*actor)) {  // no room beside it: the row is placed behind it, and behind others that stand there
        std::set<const CombatActorBase*> passed;
        Vector3 behind;
        while (true) {
            if (!passed.insert(actor.Get()).second) co_return;
            behind = actor->BodyPosition() - actor->transform.Forward() * StepFrom(*actor, true);
            const RaycastHit hit =
                Physics().Linecast(actor->BodyPosition() + Vector3::Up, behind + Vector3::Up, inTheWay);
            if (!hit) break;
            actor = Ref<CombatActorBase>(hit.Object().GetTransform().GetComponentInParent<CombatActorBase>(true));
            if (!actor) co_return;
        }
        const auto place = FindFooting(behind, 10);
        if (!place) co_return;
        actor = Ref<CombatActorBase>(co_await Copy(original, actor, *place));
    }
    if (!actor) co_return;
    std::vector<Vector3> places;
    const Vector3 step = actor->transform.Right() * StepFrom(*actor, false);
    for (const float steps : {1.0f, 2.0f, -1.0f, -2.0f})
        if (const auto place = FindFooting(actor->BodyPosition() + step * steps, 1)) places.push_back(*place);
    for (const Vector3 place : places) {
        if (!actor) co_return;
        co_await Copy(original, actor, place);
    }
}

// --- Things ---

// Returns the thing that was hit. The leaf of a door has a body of its own, but is treated as its wall. Mines on walls
// aren't.
static GameObject& ThingAt(const RaycastHit& hit) {
    auto* thing = hit.Object().GetTransform().GetComponentInParent<InteractableGravyObject>(true);
    return thing && thing->GetComponent<BuildingComponent>() ? thing->gameObject : hit.Object();
}

bool ToolGunBase::TreatBuilding(const RaycastHit& hit) const {
    Transform& object = ThingAt(hit).GetTransform();
    if (object.Tag() != "Buildings") return false;
    if (object.GetComponentInParent<BuildingComponent>(true)) {
        Show("Wrong object! Try another one");
        return true;
    }
    auto* thing = object.GetComponentInParent<InteractableGravyObject>(true);
    if (!thing || (syringe != Syringe::MinScale && syringe != Syringe::MaxScale)) {
        Show("Try another object");
        return true;
    }
    const bool grows = syringe == Syringe::MaxScale;
    if (!grows || GameObjectManager::CheckMaxHeightHere(thing->transform.Position()) > 1.1f * thing->height)
        CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ChangeScale, thing, {grows});
    PlotAreaSaveManager::MovedByPlayer(thing->gameObject);
    return true;
}

void ToolGunBase::Levitate(const RaycastHit& hit, Vector3 eyes) const {
    if (auto* thing = hit.Object().GetTransform().GetComponentInParent<ILevitationSyringeTarget>(true))
        thing->ApplyLevitation(hit.point - eyes);
}

void ToolGunBase::MakeEvil(const RaycastHit& hit) const {
    auto* brain = hit.Object().GetTransform().GetComponentInParent<EvilVehicleBrain>(true);
    if (brain && brain->tempBlock) return Show("Try another object");
    if (brain)
        CustomGameplayTools::InvokeActionForAllGameTypes(&EvilVehicleBrain::MakeEvil, brain, {},
                                                         Target::All.LatestOnly());
}

// Whether the object is a part of the map: it has no tag, or one that the map's train or a kind of surface has.
static bool BelongsToTheMap(const GameObject& object) {
    constexpr std::string_view parts[] = {"Dirt", "Concrete", "Wood", "Metal", "Water", "Train"};
    return object.Tag() == "Untagged" || (std::ranges::count(parts, object.Tag()) &&
                                          !object.GetTransform().GetComponentInParent<InteractableGravyObject>(true));
}

void ToolGunBase::Remove(const RaycastHit& hit, CombatActorBase* actor) {
    // Of a music figure the shot hits only the model, so the actor has to be found through it.
    const auto* model = hit.Object().GetComponent<RoviroModel>();
    if (Code::Logic::DedevuzMod::Roviro* figure = model && !actor ? model->Roviro.Get() : nullptr) {
        if (!figure->Actor() || !ModeRules::Current().TryToRemove(figure->gameObject)) return;
        figure->TakeOff();
        actor = figure->Actor();
    }
    // Figures that the figure gun has made have no tag either, but can be removed.
    if (!actor && BelongsToTheMap(ThingAt(hit)) && !hit.Object().GetComponent<LabubuTransformed>()) return;
    GameObject& victim = actor ? actor->gameObject : ThingAt(hit);
    // Another player's ship, or one of the map.
    const bool isAnothersShip = victim.Layer() == Layer::Ship && !IsOwnThing(victim);
    if (isAnothersShip || !ModeRules::Current().TryToRemove(victim)) return;
    if (vaporFx) vaporFx->EmitAt(hit.point);
    if (actor) {
        if (ModeRules::Current().KeepsActors()) return;
        if (!actor->inRoom) actor->Die(true, false, true);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::DestroyMe, actor);
        return;
    }
    // Of a vehicle that the player has built, only the part that was hit goes.
    if (auto* part = hit.collider->GetComponentInParent<GluedPart>(true)) return part->TakeOff();
    TakeAway(victim);
}

// Remembers a thing and a vehicle, one with each shot, and then makes the thing a part of the vehicle.
void ToolGunBase::Glue(const RaycastHit& hit) {
    if (!hit.body) return;
    for (Ref<GameObject>* captured : {&props, &platform})
        if (*captured && !IsInReach((*captured)->GetTransform())) *captured = {};
    const auto explain = [](std::string_view message) {
        if (Preferences().GetInt("GlueTutorial") == 0) Show(message);
    };
    GameObject& object = ThingAt(hit);
    const std::string& tag = object.Tag();
    const auto* vehicle = object.GetComponent<IVehicle>();
    const bool isPlatform = vehicle && vehicle->isPlatform;
    if (tag == "Buildings" || tag == "Allies" || tag == "Enemy" || object.Layer() == Layer::Ragdoll) {
        props = object;
        explain(tag == "Buildings" ? "An object has been captured" : "A character has been captured");
    } else if (isPlatform || tag == "Fly") {
        if (isPlatform) platform = object;
        explain("A vehicle has been captured");
    } else {
        Show("Try another object");
    }
    if (!props || !platform) return;
    GameObjectManager::ConnectPropsToPlatform(*platform->GetComponent<IVehicle>(), *props);
    props = {};
    if (platform->Tag() != "Fly") platform = {};  // an aircraft also gets what is shot next
}

// --- Ropes, rods and rails ---

bool ToolGunBase::Tie(const RaycastHit& hit, const CombatActorBase* actor) {
    if (syringe != Syringe::Rope && syringe != Syringe::Rod && syringe != Syringe::Rail) return false;
    if (actor && actor->LevitationActive) return true;
    const GameObject& touched = hit.collider->gameObject;
    constexpr uint32_t holds = Layer::Mask(Layer::GravyGunObject, Layer::Default, Layer::Enemy, Layer::Ragdoll);
    if (!(holds >> touched.Layer() & 1)) return true;
    // Music figures that sing on their spot are only a model.
    const bool sings = !actor && hit.Object().GetComponent<RoviroModel>();
    if (touched.Tag() == "Ai" || sings || (actor && actor->Flies()) || hit.Object().GetComponent<Drone>())
        Show("Try another object");
    else if (actor && actor->typeOfActor == TypeOfActor::Vorlims)
        Show("Select another object");
    else if (syringe == Syringe::Rail)
        SetRail(hit);
    else
        SetRope(hit, syringe == Syringe::Rod);
    return true;
}

void ToolGunBase::SetRope(const RaycastHit& hit, bool rod) {
    if (currentRope && (currentRope->isRod != rod || currentRope->IsStartGone())) {
        DestroyNow(currentRope->gameObject);  // also frees the thing at its first end
        currentRope = {};
    }
    if (currentRope) {
        if (currentRope->SetEndPoint(MyRope::Hit(hit))) currentRope = {};
        return;
    }
    const GameObjectManager* registry = GameObjectManager::Instance();
    GameObject* original = rod ? rodPrefab.Get() : registry ? registry->ropePrefab.Get() : nullptr;
    if (!original) return;
    currentRope = Instantiate(*original, hit.point, Quaternion::Identity).GetComponent<MyRope>();
    currentRope->SetStartPoint(MyRope::Hit(hit));
    currentRope->gameObject.SetActive(false);
}

void ToolGunBase::DropFirstEnd() {
    if (currentRope) Destroy(currentRope->gameObject);
    if (currentRail) currentRail->Remove();
    currentRope = {};
    currentRail = {};
}

void ToolGunBase::SetRail(const RaycastHit& hit) {
    if (currentRail && currentRail->IsStartGone()) {
        currentRail->Remove();
        currentRail = {};
    }
    if (currentRail) {
        if (currentRail->TrySetSecondPoint(MyRope::Hit(hit))) currentRail = {};
        return;
    }
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !registry->railPrefab) return;
    Rail& rail = *Instantiate(*registry->railPrefab, hit.point, Quaternion::Identity).GetComponent<Rail>();
    if (rail.TrySetFirstPoint(MyRope::Hit(hit)))
        currentRail = rail;
    else
        rail.Remove();
}

}  // namespace game
