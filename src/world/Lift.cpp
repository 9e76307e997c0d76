#include "world/Lift.h"

#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "player/LocalPlayer.h"

namespace game {

Lift::Now Lift::At(double time) const {
    const size_t last = doors.size() - 1;
    const float leg = stay + ride;
    const float part = float(std::fmod(time, double(leg) * double(2 * last)));
    const size_t number = std::min(size_t(part / leg), 2 * last - 1);
    const auto storey = [&](size_t stop) { return stop <= last ? stop : 2 * last - stop; };
    const size_t from = storey(number), to = storey(number + 1);
    const float since = part - float(number) * leg;
    const float way = Math::Clamp01((since - stay) / ride), eased = way * way * (3 - 2 * way);
    constexpr float opening = 0.5f;  // seconds
    const float open = std::min(Math::Clamp01(since / opening), Math::Clamp01((stay - since) / opening));
    return {Math::Lerp(doors[from].height, doors[to].height, eased), from, open < 0.01f ? 0 : open};
}

void Lift::Start() {
    time = Realtime().ServerTime();
    transform.SetPosition(transform.Position().WithY(At(time).height));
}

void Lift::PhysicsStep() {
    // The server's time stands still during a frame, and runs ten times as fast as the game in slow motion. If the
    // cabin caught up with it at once, it would throw out whatever lies there.
    const double round = (stay + ride) * 2 * double(doors.size() - 1);  // seconds to the top and back
    const double behind = std::remainder(Realtime().ServerTime() - time, round);
    time += Time().Delta() * std::clamp(1 + behind / 2, 0.8, 1.2);
    const Now now = At(time);
    GetComponent<Body>()->MoveTo(transform.Position().WithY(now.height));
    for (size_t i = 0; i < doors.size(); ++i) Slide(doors[i], i == now.storey ? now.open : 0);
}

// Moves a player who stands between the leaves to the nearer side, into the cabin or out of it. The leaves would push
// him up, and the cabin's roof would take him along.
void Lift::ClearDoorway(const Door& door) {
    constexpr float clear = 0.45f, wide = 0.9f, high = 2;  // metres
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !door.left) return;
    const Vector3 feet = player->TargetTransform().Position(), way = feet - (door.leftPlace + door.rightPlace) / 2;
    const Vector3 out = door.left->Forward();
    const float place = Vector3::Dot(way, out);
    if (std::abs(place) > clear || (way - out * place).WithY(0).Length() > wide || std::abs(way.y) > high) return;
    player->MoveTo(feet + out * (std::copysign(clear, place) - place));
}

void Lift::Slide(const Door& door, float open) const {
    if (open == 0 && door.left && !(door.left->Position() == door.leftPlace)) ClearDoorway(door);
    // The leaves fold up beside the door, as there is little room.
    constexpr float way = 0.49f, folded = 0.53f;  // metres, part of their width
    const auto move = [&](const Ref<Transform>& leaf, Vector3 closed, float side) {
        if (!leaf) return;
        const Vector3 place = closed + leaf->Right() * (side * way * open);
        if ((leaf->Position() - place).SqrLength() < 1e-8f) return;
        leaf->SetPosition(place);
        leaf->SetLocalScale({Math::Lerp(1, folded, open), 1, 1});
        // Open leaves have no colliders, so that no player is caught between them.
        for (Collider* solid : leaf->GetComponentsInChildren<Collider>(true)) solid->SetEnabled(open == 0);
    };
    move(door.left, door.leftPlace, -1);
    move(door.right, door.rightPlace, 1);
}

namespace {

// Puts the lift behind the doors that the hotel has for it.
void BuildLift(Scene& scene) {
    std::vector<Lift::Door> doors;
    std::vector<MeshRenderer*> parts;
    for (const Transform* root : scene.Roots())
        for (MeshRenderer* part : root->GetComponentsInChildren<MeshRenderer>(true)) parts.push_back(part);
    for (MeshRenderer* looks : parts) {
        if (looks->Name() != "LiftLeafLeft" && looks->Name() != "LiftLeafRight") continue;
        const Vector3 place = looks->transform.Position();
        auto door =
            std::ranges::find_if(doors, [&](const Lift::Door& each) { return std::abs(each.height - place.y) < 1; });
        if (door == doors.end()) door = doors.insert(doors.end(), Lift::Door{{}, {}, {}, {}, place.y});
        const bool left = looks->Name() == "LiftLeafLeft";
        (left ? door->left : door->right) = looks->transform;
        (left ? door->leftPlace : door->rightPlace) = place;
    }
    if (doors.size() < 2 || !doors.front().left || !doors.front().right) return;
    std::ranges::sort(doors, {}, &Lift::Door::height);
    const Lift::Door& lowest = doors.front();
    GameObject& cabin = GameObject::Create("Lift");
    cabin.GetTransform().SetPose((lowest.leftPlace + lowest.rightPlace) / 2 - lowest.left->Forward(),
                                 lowest.left->Rotation());
    BuildModel("hotel/lift", cabin);
    cabin.AddComponent<Body>().SetKinematic(true);
    cabin.AddComponent<MovingFloor>();
    GameObject& lamp = cabin.AddChild("Lamp", {0, 2.2f, 0});
    lamp.AddComponent<Light>([](Light& light) {
        light.color = *PaletteColor("yellow++");
        light.intensity = 0.9f;
        light.range = 3;
    });
    cabin.AddComponent<Lift>().doors = std::move(doors);
}
const SceneBuilder lift("Hotel", 610, "Lift", BuildLift);

}  // namespace

}  // namespace game
