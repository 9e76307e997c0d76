#include "actors/ActorBeams.h"

#include "actors/CombatActorBase.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleEffect.h"
#include "world/MapBarrier.h"

namespace game {

int ActorBeams::Burn(CombatActorBase& actor, Transform& target) {
    const Vector3 aim = AimPoint(target);
    if (aimController) aimController->SetPosition(aim);
    TurnTo(actor.transform, target.Position());
    states.assign(lasers.size(), true);
    hitStates.assign(lasers.size(), false);
    int burning = 0;
    for (size_t i = 0; i < lasers.size(); ++i) {
        const LaserStruct& beam = lasers[i];
        const Vector3 start = beam.laserStart->Position();
        const RaycastHit wall = FindWall(start, aim);
        Place(beam, wall ? wall.point : aim);
        hitStates[i] = bool(Physics().Linecast(start, aim, AllLayers));
        burning += hitStates[i] && !wall;
        beam.laser->gameObject.SetActive(true);
        if (beam.hitEffect) beam.hitEffect->gameObject.SetActive(hitStates[i]);
    }
    return burning;
}

// The point to aim at: the middle of an actor's body, or a fixed height for the player and vehicles.
Vector3 ActorBeams::AimPoint(Transform& target) {
    const auto* other = target.GetComponent<CombatActorBase>();
    if (_lastTarget != &target) {
        _lastTarget = target;
        _attackTarget = other && target.Layer() != Layer::Character ? other->ropePoint : Ref<Transform>();
    }
    if (other && other->typeOfActor == TypeOfActor::Vorlims && !other->inRoom)
        return target.Position() + Vector3::Up * vorlimHeight;
    if (_attackTarget) return _attackTarget->Position();
    return target.Position() + Vector3::Up * (IsShared(target.gameObject) ? 1.5f : 0.7f);
}

void ActorBeams::TurnTo(Transform& actor, Vector3 target) {
    const Vector3 way = (target - actor.Position()).WithY(0);
    const float angle = Vector3::Angle(actor.Forward(), way);
    if (angle > 90) rotate = true;
    if (angle < 20) rotate = false;
    if (rotate)
        actor.SetRotation(Quaternion::Slerp(actor.Rotation(), Quaternion::LookRotation(way), 3 * Time().Delta()));
}

void ActorBeams::Place(const LaserStruct& beam, Vector3 end) {
    const Vector3 start = beam.laserStart->Position();
    for (auto* line : beam.laser->GetComponentsInChildren<LineRenderer>(true)) line->points = {start, end};
    if (beam.sparks) beam.sparks->SetPose(start, Quaternion::LookRotation(end - start));
    if (beam.hitEffect) beam.hitEffect->SetPose(end, Quaternion::LookRotation(start - end));
}

void ActorBeams::Draw(Vector3 target) {
    if (aimController) aimController->SetPosition(target);
    for (size_t i = 0; i < lasers.size(); ++i) {
        Place(lasers[i], target);
        lasers[i].laser->gameObject.SetActive(i < states.size() && states[i]);
        if (lasers[i].hitEffect) lasers[i].hitEffect->gameObject.SetActive(i < hitStates.size() && hitStates[i]);
    }
}

void ActorBeams::Show(bool shown) {
    states.assign(lasers.size(), shown);
    hitStates.assign(lasers.size(), shown);
    for (const LaserStruct& beam : lasers) {
        beam.laser->gameObject.SetActive(shown);
        if (beam.hitEffect) beam.hitEffect->gameObject.SetActive(shown);
    }
}

LaserStruct ActorBeams::Make(GameObject& from, Color color, float width) {
    const auto addLine = [](GameObject& object, Color shade, float thickness) -> LineRenderer& {
        auto& line = object.AddComponent<LineRenderer>();
        auto glow = std::make_shared<Material>("Beam", shade);
        glow->glow = shade * 1.6f;
        line.materials = {glow};
        line.startWidth = line.endWidth = thickness;
        line.castsShadows = false;
        return line;
    };
    LaserStruct beam;
    beam.laserStart = from.GetTransform();
    GameObject& object = from.AddChild("Beam");
    object.SetActive(false);
    beam.laser = addLine(object, color, width);
    addLine(object.AddChild("Core"), Color::White, width * 0.4f);
    AddPlacedSound(object,
                   {.clip = MakeSound("electric"), .loop = true, .volume = 0.35f, .minDistance = 2, .maxDistance = 40});
    GameObject& sparks = object.AddChild("Sparks");
    BuildEffect("beam-start", sparks);
    beam.sparks = sparks.GetTransform();
    GameObject& hit = from.AddChild("HitEffect");
    hit.SetActive(false);
    BuildEffect("beam-hit", hit);
    beam.hitEffect = hit.GetTransform();
    return beam;
}

}  // namespace game
