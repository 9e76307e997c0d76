// Makes vehicles drive. The catalogue says what they look like, their model which parts move, and their Handling how
// they drive.

#include <cmath>

#include "catalogue/Catalogue.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Wheel.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/vehicles/GunSeat.h"
#include "vehicles/Bike.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/VehicleEffects.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/kit/Wheel.h"
#include "vehicles/riders/SeatedRider.h"

namespace game {

static bool IsFront(const Transform& part) { return part.Name().starts_with("WheelFront"); }

// Moves the looks of a wheel onto an object below it, which damage can put askew.
static void MakeBendable(Transform& view) {
    auto* looks = view.GetComponent<MeshRenderer>();
    if (!looks) return;
    auto& copy = view.AddChild("Rim").gameObject.AddComponent<MeshRenderer>();
    copy.mesh = looks->mesh;
    copy.materials = looks->materials;
    DestroyNow(*looks);
}

Trundor::Wheel& AddWheel(Transform& view, GameObject& root, const Handling& handling, float load) {
    const auto* looks = view.GetComponentInChildren<MeshRenderer>(true);
    const float radius = looks ? looks->GetBounds().extents.y : 0.35f;
    MakeBendable(view);
    GameObject& axle = root.AddChild(view.Name() + "Axle");
    // At rest the spring is pressed half way in.
    axle.GetTransform().SetLocalPosition(root.GetTransform().InverseTransformPoint(view.Position()) +
                                         Vector3::Up * (handling.travel / 2));
    auto& physical = axle.AddComponent<engine::Wheel>();
    physical.radius = radius;
    physical.mass = std::clamp(load * 0.08f, 1.0f, 60.0f);
    physical.damping = 0.005f * load * radius * radius;
    physical.suspensionDistance = handling.travel;
    const float swing = 11 / handling.softness;  // radians a second
    physical.suspension = {load * swing * swing, load * swing * 0.9f, 0.5f};
    // The rear holds better than the front: too fast into a bend, a car runs wide instead of spinning.
    const bool front = IsFront(view);
    const float grip = handling.grip * (front ? 1 : 1.2f);
    physical.forwardFriction = {0.3f, grip, 0.8f, grip * 0.7f};
    physical.sidewaysFriction = {0.14f, grip, 0.45f, grip * 0.85f};

    auto& wheel = axle.AddComponent<Trundor::Wheel>();
    wheel.WheelView = view;
    wheel.SteerPercent = front ? 1 : 0;
    wheel.HandBrakeWheel = !front;
    wheel.DriveWheel = handling.drive == "all" || (handling.drive == "front") == front;
    wheel.MaxBrakeTorque = handling.brakes * load * radius;
    return wheel;
}

namespace {

using Trundor::CarController;

Handling HandlingOf(const std::string& type) {
    const auto table = Resources().Load<HandlingTable>("vehicles/handling");
    const auto found = table ? table->find(type) : HandlingTable::iterator();
    return table && found != table->end() ? found->second : Handling();
}

// --- Engine and steering ---

void SetUpEngine(CarController& car, const Handling& handling, float mass, float radius) {
    // At this engine speed the highest gear runs as fast as the car goes.
    constexpr float rpmAtTop = 6600, radians = 2 * Pi / 60;
    const auto ratioFor = [&](float speed) { return rpmAtTop * radians * radius / speed; };
    const int gears = std::max(handling.gears, 2);
    const float firstSpeed = handling.topSpeed * std::max(0.3f, 1 / float(gears));
    car.Gearbox.MainRatio = 1;
    for (int i = 0; i < gears; ++i) {
        const float part = float(i) / float(gears - 1);
        car.Gearbox.GearsRatio.push_back(ratioFor(firstSpeed * std::pow(handling.topSpeed / firstSpeed, part)));
    }
    car.Gearbox.ReversGearRatio = car.Gearbox.GearsRatio.front() * 1.2f;
    car.Engine.MaxMotorTorque = handling.pull * mass * radius / car.Gearbox.GearsRatio.front();
    car.Engine.MotorTorqueFromRpmCurve =
        Curve::Smooth({{0, 0.6f}, {1, 0.75f}, {3, 0.95f}, {4.5f, 1}, {6, 0.95f}, {7, 0.75f}});
    car.Engine.RPMToNextGear = 6200;
    car.Engine.EnableTurbo = handling.turbo;
    car.Engine.EnableBoost = handling.boost;
}

void SetUpSteering(CarController& car, const Handling& handling) {
    auto& steer = car.Steer;
    steer.MaxSteerAngle = handling.steer;
    steer.SteerLimitCurve = Curve::Smooth({{0, 1}, {8, 0.8f}, {18, 0.42f}, {30, 0.25f}, {50, 0.15f}, {90, 0.08f}});
    steer.SteerChangeSpeedToVelocity = Curve::Linear(0, 110, 40, 320);
    steer.SteerChangeSpeedFromVelocity = Curve::Linear(0, 90, 40, 160);
    steer.AngularHelperCurve = Curve::Smooth({{0, 0}, {8, 0.004f}, {30, 0.02f}, {90, 0.03f}, {120, 0}});
    steer.PositiveChangeIntensity = Curve::Linear(0, 1, 1.6f, 0);
    steer.OppositeChangeIntensity = Curve::Linear(0, 1, 2, 2.5f);
    // The part to the left of zero is the help with the hand brake, the part to the right the speed of a spin on the
    // spot.
    steer.HandBrakeAngularHelpCurve = Curve::Smooth({{-2.4f, 0}, {-1, 0.05f}, {0, 0.08f}, {0.1f, 0.45f}, {3, 0.45f}});
    car.SteerWheelMaxAngle = 130;
}

// --- Wheels ---

std::vector<Transform*> FindWheels(const GameObject& root) {
    std::vector<Transform*> wheels;
    for (Transform* part : root.GetTransform().Children())
        if (part->Name().starts_with("Wheel")) wheels.push_back(part);
    std::ranges::stable_sort(wheels, {}, [](Transform* part) { return !IsFront(*part); });
    return wheels;
}

// Lets a vehicle that is one large wheel stand on two points of the wheel's rim.
void AddRim(CarController& car, Transform& view, GameObject& root, const Handling& handling, float load) {
    for (const float ahead : {0.25f, -0.25f}) {
        Trundor::Wheel& point = AddWheel(view, root, handling, load);
        point.transform.SetLocalPosition(point.transform.LocalPosition() + Vector3::Forward * ahead);
        point.SteerPercent = ahead > 0 ? 1 : 0;
        point.DriveWheel = point.HandBrakeWheel = true;
        point.UpdateWheelPosition = false;
        if (ahead > 0) point.WheelView = {};
        car.Wheels.emplace_back(point);
    }
}

// --- Two wheels ---

// Places the forks: at rest the wheels press their springs half way in, and the fork moves with them, see
// TwoWheeler::ShowForks.
void SetUpForks(Trundor::BikeController& bike, GameObject& root) {
    if (Transform* part = root.GetTransform().Find("FrontFork")) {
        const float spring = bike.Wheels.front()->GetComponent<engine::Wheel>()->suspensionDistance;
        part->SetLocalPosition(part->LocalPosition() + Vector3::Up * (spring / 2));
        bike.FrontFork = *part;
    }
    if (Transform* part = root.GetTransform().Find("RearFork")) bike.RearFork = *part;
}

// Sets how far a rider can move the weight towards either wheel.
void SetUpLeaning(Trundor::BikeController& bike, GameObject& root) {
    const float base =
        std::abs(bike.Wheels.front()->transform.LocalPosition().z - bike.Wheels.back()->transform.LocalPosition().z);
    const auto add = [&](const char* name, float part) {
        Transform& place = root.AddChild(name).GetTransform();
        place.SetLocalPosition(bike.COM->LocalPosition() + Vector3::Forward * (base * part));
        return Ref(place);
    };
    bike.FrontComPosition = add("FrontCOM", 0.3f);
    bike.RearComPosition = add("RearCOM", -0.3f);
}

void SetUpBike(Trundor::BikeController& bike, GameObject& root) {
    SetUpForks(bike, root);
    SetUpLeaning(bike, root);
    auto& config = static_cast<Trundor::TwoWheeler&>(bike).Bike;
    // Degrees of lean, positive to the left. They are those of real physics, a little more at low speeds.
    config.SpeedRollAngle = Curve::Smooth({{-40, 50}, {-18, 40}, {-6, 16}, {0, 0}, {6, -16}, {18, -40}, {40, -50}});
    config.RollAngualrLimit = Curve::Linear(0, 0, 30, 4);
    if (Transform* part = root.GetTransform().Find("SteeringWheel")) bike.Handlebar = *part;
    if (auto* bicycle = dynamic_cast<Trundor::Bike*>(&bike)) {
        if (Transform* part = root.GetTransform().Find("Pedals")) bicycle->_pedal = *part;
        bicycle->_maxSpeed = HandlingOf(bike.VehicleName).topSpeed;
        bicycle->_pedalRotationSpeed = 500;
    }
}

// Removes colliders that hang down between the wheels, such as mudguards: they would catch on every kerb.
void ClearGround(GameObject& root, float radius) {
    const auto solids = root.GetComponents<Collider>();
    for (Collider* solid : solids)
        if (solids.size() > 1 && solid->GetBounds().Min().y < radius * 0.45f) DestroyNow(*solid);
}

// --- Body ---

// Puts the centre of mass low, and lets the tyres push almost at its height: so the car leans a little and never tips
// over.
void SetUpBody(CarController& car, GameObject& root, const Bounds& bounds, float radius) {
    const float height = std::min(radius * 1.1f, bounds.Size().y * 0.35f);
    const float middle = (car.Wheels.front()->transform.Position().z + car.Wheels.back()->transform.Position().z) / 2;
    GameObject& center = root.AddChild("COM", {0, height, middle});
    car.COM = center.GetTransform();
    for (const auto& wheel : car.Wheels) wheel->GetComponent<engine::Wheel>()->forcePointDistance = height * 0.8f;
    auto* body = root.GetComponent<Body>();
    body->SetInterpolated(true);
    body->SetDrag(0.02f);
    body->SetAngularDrag(0.3f);
}

// The height of the roof above a place in the vehicle; infinite in an open one.
float RoofAbove(const GameObject& root, Vector3 place) {
    const auto* looks = root.GetComponent<MeshRenderer>();
    float lowest = INFINITY;
    if (!looks || !looks->mesh) return lowest;
    const Mesh& mesh = *looks->mesh;
    const auto side = [&](Vector3 from, Vector3 to) {
        return (to.x - from.x) * (place.z - from.z) - (to.z - from.z) * (place.x - from.x);
    };
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const Vector3 a = mesh.vertices[mesh.triangles[i]], b = mesh.vertices[mesh.triangles[i + 1]],
                      c = mesh.vertices[mesh.triangles[i + 2]];
        const float u = side(b, c), v = side(c, a), w = side(a, b), sum = u + v + w;
        if (std::abs(sum) < 1e-6f || u * sum < 0 || v * sum < 0 || w * sum < 0) continue;
        const float height = (a.y * u + b.y * v + c.y * w) / sum;
        if (height > place.y + 0.25f) lowest = std::min(lowest, height);
    }
    return lowest;
}

// Moves the driver's camera down and forwards until the front edge of the roof is at the upper rim of the view, so that
// the driver sees the road and his hands instead of the roof.
void PlaceBelowRoof(Transform& eyes, const Transform& seat, const GameObject& root, const Bounds& bounds) {
    const Vector3 place = seat.LocalPosition();
    const float roof = RoofAbove(root, place);
    constexpr float head = 0.62f, down = 8, free = 21;  // metres above the seat, and degrees
    eyes.SetLocalPose({0, head, 0.1f}, Quaternion::Euler(down, 0, 0));
    if (roof == INFINITY) return;
    float edge = place.z, height = roof;
    const float below = std::min(place.y + 0.3f, roof - 0.4f);  // neither the wheel nor the dashboard is a roof
    for (float z = place.z; z < bounds.Max().z; z += 0.05f) {
        const float above = RoofAbove(root, {place.x, below, z});
        if (std::abs(above - roof) > 0.15f) break;  // the windscreen begins
        edge = z;
        height = above;
    }
    const Transform* wheel = root.GetTransform().Find("SteeringWheel");
    const float foremost = wheel ? std::max(wheel->LocalPosition().z - place.z - 0.32f, 0.1f) : 0.3f;
    const float highest = std::min(head, roof - place.y - 0.1f);
    const float lowest = std::min(highest, wheel ? wheel->LocalPosition().y - place.y + 0.12f : 0.36f);
    for (float part = 0; part <= 1; part += 0.1f) {
        const Vector3 eye{0, Math::Lerp(highest, lowest, part), Math::Lerp(0.1f, foremost, part)};
        eyes.SetLocalPosition(eye);
        const Vector3 way = Vector3(place.x, height, edge) - place - eye;
        if (std::atan2(way.y, way.z) * RadiansToDegrees > free) break;
    }
}

// Lowers and shrinks a rider until he fits below the roof of a closed car.
GameObject* FitBelowRoof(GameObject* rider, const GameObject& root) {
    if (!rider) return nullptr;
    constexpr float sitting = 1.1f;  // metres from the seat to the top of the head
    Transform& place = rider->GetTransform();
    const Vector3 seat = place.Parent()->LocalPosition();
    const float room = RoofAbove(root, seat) - seat.y;
    if (room > sitting) return rider;
    const float lower = std::min(0.25f, sitting - room), size = (room + lower) / sitting;
    place.SetLocalPosition(place.LocalPosition() * size + Vector3::Down * lower);
    place.SetLocalScale(Vector3::One * size);
    return rider;
}

// In a low car puts the rider's feet forward, so that his legs don't stick out through the floor.
void StretchLegs(GameObject* rider, GameObject& root) {
    const auto* looks = root.GetComponent<MeshRenderer>();
    if (!rider || !looks || !looks->mesh) return;
    float floor = INFINITY;
    for (const Vector3& vertex : looks->mesh->vertices) floor = std::min(floor, vertex.y);
    const Transform& body = rider->GetTransform();
    const float size = body.LocalScale().y;
    const Vector3 soles = root.GetTransform().InverseTransformPoint(body.Position());
    floor += 0.1f;
    if (soles.y > floor) return;
    auto& pose = *rider->GetComponent<SeatedRider>();
    for (auto [foot, side] : {std::pair(&pose.leftFoot, -0.1f), {&pose.rightFoot, 0.1f}}) {
        GameObject& place = root.AddChild("Foot", {soles.x + side * size, floor, soles.z + 0.75f * size});
        *foot = place.GetTransform();
    }
}

// Returns how many metres behind the driver a seat has room for a head, and is below a roof if the driver has one. 0:
// nowhere.
float BackSeat(const GameObject& root, const Bounds& bounds, Vector3 driver) {
    const bool open = RoofAbove(root, driver) == INFINITY;
    for (float behind = 0.9f; behind > 0.6f; behind -= 0.05f) {
        const Vector3 place = driver + Vector3::Back * behind;
        const float roof = RoofAbove(root, place);
        if (place.z > bounds.Min().z + 0.7f && roof > place.y + 0.5f && (open || roof < INFINITY)) return behind;
    }
    return 0;
}

// Adds seats beside the driver and behind, unless he sits in the middle.
void AddPassengers(GameObject& root, std::vector<TarnwickOnline::VehicleSeats::SeatPreset>& seats,
                   const Bounds& bounds) {
    const Transform* driver = root.GetTransform().Find("Seat");
    if (!driver || driver->LocalPosition().x > -0.2f) return;
    const float back = BackSeat(root, bounds, driver->LocalPosition());
    const Vector3 beside = Vector3::Left * (2 * driver->LocalPosition().x), behind = Vector3::Back * back;
    for (const Vector3 place : {beside, behind, beside + behind}) {
        if (back == 0 && place != beside) continue;
        GameObject* rider = FitBelowRoof(AddRider(root), root);
        rider->GetTransform().SetLocalPosition(rider->GetTransform().LocalPosition() + place);
        StretchLegs(rider, root);
        auto& seat = seats.emplace_back();
        seat.Type = TarnwickOnline::VehicleSeats::SeatType::Passenger;
        seat.View = Ref<GameObject>(rider);
    }
}

CarController& AddController(GameObject& root, const Handling& handling, size_t wheels) {
    if (wheels > 2) return root.AddComponent<CarController>();
    if (handling.kind == "bicycle") return root.AddComponent<Trundor::Bike>();
    return root.AddComponent<Trundor::BikeController>();
}

void MakeVehicle(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    const std::vector<Transform*> wheels = FindWheels(root);
    const auto model = Model::Load(row.model);
    const Body* body = root.GetComponent<Body>();
    const Handling handling = HandlingOf(row.type);
    if (handling.kind == "tracks" || wheels.empty() || !model || !body) return;
    const Bounds bounds = model->GetBounds();

    CarController& car = AddController(root, handling, wheels.size());
    car.VehicleName = row.type;
    car.isPlatform = row.type.starts_with("Platform");
    if (wheels.size() == 1)
        AddRim(car, *wheels.front(), root, handling, body->Mass() / 2);
    else
        for (Transform* part : wheels)
            car.Wheels.emplace_back(AddWheel(*part, root, handling, body->Mass() / float(wheels.size())));
    const float radius = car.Wheels.back()->GetComponent<engine::Wheel>()->radius;
    SetUpEngine(car, handling, body->Mass(), radius);
    SetUpSteering(car, handling);
    SetUpBody(car, root, bounds, radius);
    ClearGround(root, radius);

    if (auto* bike = dynamic_cast<Trundor::BikeController*>(&car))
        SetUpBike(*bike, root);
    else if (Transform* part = root.GetTransform().Find("SteeringWheel"))
        car.SteerWheel = *part;
    AddHitch(car);
    if (Transform* seat = root.GetTransform().Find("Seat")) {
        GameObject& eyes = GameObject::Create("Eyes", seat);
        eyes.GetTransform().SetLocalPosition({0, 0.66f, 0.1f});
        if (wheels.size() > 2) PlaceBelowRoof(eyes.GetTransform(), *seat, root, bounds);
        car.FirstPersonCameraPos = eyes.GetTransform();
    }
    car.carExplosion = AddWreck(root);
    car.fireFx = AddFlames(root, bounds);
    car.burnable = true;
    auto& seats = root.AddComponent<TarnwickOnline::VehicleSeats>()._seats;
    seats.resize(1);
    GameObject* driver = FitBelowRoof(AddRider(root), root);
    if (wheels.size() > 2) StretchLegs(driver, root);
    // In an open vehicle the camera goes with the driver's head and looks down at his hands.
    const Transform* seat = root.GetTransform().Find("Seat");
    if (driver && RoofAbove(root, seat->LocalPosition()) == INFINITY) {
        driver->GetComponent<SeatedRider>()->eyes = car.FirstPersonCameraPos;
        car.FirstPersonCameraPos->SetLocalEulerAngles({14, 0, 0});
    }
    seats.front().View = Ref<GameObject>(driver);
    AddGunSeat(root, type);
    AddPassengers(root, seats, bounds);
    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>().height = bounds.Max().y + 0.4f;
    AddDoor(root, bounds);
    AddEffects(car, handling, row.model);
    AddDamage(car, bounds);
}

const ArchetypePart vehicle("vehicle", 400, MakeVehicle);

}  // namespace

}  // namespace game
