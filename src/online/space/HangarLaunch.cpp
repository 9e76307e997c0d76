#include "online/space/HangarLaunch.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/OrbitCamera.h"
#include "online/vehicles/effects/CarrierLaunch.h"

namespace game::TarnwickOnline {

void HangarLaunch::OnEnable() {
    StartShip_Vehicle::OnBoarded->Add(*this, &HangarLaunch::OnBoarded);
    if (launch) launch->onLaunched.Add(*this, &HangarLaunch::OnLaunched);
}

void HangarLaunch::OnDisable() {
    StartShip_Vehicle::OnBoarded->Remove(*this, &HangarLaunch::OnBoarded);
    if (launch) launch->onLaunched.Remove(*this, &HangarLaunch::OnLaunched);
}

// Whether no other ship stands in the way.
static bool IsWayFree(const StartShip_Vehicle& ship, Vector3 from, Vector3 to) {
    constexpr float wide = 3.5f;  // metres, to each side
    return std::ranges::all_of(Physics().OverlapCapsule(from, to, wide, Layer::Mask(Layer::Ship), Triggers::Ignore),
                               [&](const Collider* solid) { return solid->transform.IsChildOf(ship.transform); });
}

void HangarLaunch::OnBoarded(StartShip_Vehicle& ship) {
    auto* body = ship.GetComponent<Body>();
    const Vector3 place = transform.InverseTransformPoint(ship.transform.Position());
    if (!launch || !body || launch->IsLaunching() || !hangar.Contains(place)) return;
    // Metres by which the ship is lifted, so that its feet clear the floor, and its nose the edge of the hangar.
    constexpr float lift = 2.5f;
    launch->launchStart->SetLocalPosition(place + Vector3::Up * lift);
    launch->launchEnd->SetLocalPosition(place + Vector3(0, lift * 2, wayOut));
    if (!IsWayFree(ship, launch->launchStart->Position(), launch->launchEnd->Position())) return;
    launched = ship;
    ship.isLaunched = true;
    launch->Launch(*body);
    if (!view) return;
    view->_target = ship.GetComponent<FocusPoint>();
    view->_distance = 14 + hangar.extents.y;
}

void HangarLaunch::OnLaunched(Body&) {
    if (launched) launched->isLaunched = false;
}

// A launch also ends when its ship is removed.
void HangarLaunch::Update() {
    if (view) view->gameObject.SetActive(launch && launch->IsLaunching());
}

void AddHangarLaunch(GameObject& hangar) {
    auto& launch = hangar.AddChild("Launch").AddComponent<CarrierLaunch>();
    launch.launchStart = hangar.AddChild("LaunchStart").GetTransform();
    launch.launchEnd = hangar.AddChild("LaunchEnd").GetTransform();
    launch.launchAudio = launch.gameObject.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.clip = MakeSound("whoosh", 2);
        sound.playOnWake = false;
    });
    launch.launchAudioDelay = 1;

    GameObject& eyes = hangar.AddChild("LaunchCamera");
    eyes.SetActive(false);
    eyes.GetTransform().SetLocalEulerAngles({14, 24, 0});
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 60;
    camera.farDistance = 1600;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    auto& orbit = eyes.AddComponent<OrbitCamera>();
    eyes.AddComponent<CameraMouseInput>()._cam = orbit;

    hangar.AddChild("HangarLaunch").AddComponent<HangarLaunch>([&](HangarLaunch& made) {
        made.hangar = {{0, 9, 0}, {42, 10, 38}};
        made.launch = launch;
        made.view = orbit;
    });
}

}  // namespace game::TarnwickOnline
