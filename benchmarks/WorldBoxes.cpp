/*
 * Compares the time per step of two worlds with the same pile of boxes: the engine's own and plain
 * Bullet. Both constructors lay the ground and take the places of the boxes from PlaceOf, so both
 * start alike. Each round makes two fresh worlds and steps them in turn; the medians of the rounds
 * give the printed ratio.
 */
#include <btBulletDynamicsCommon.h>

#include <memory>

#include "Compare.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"

using namespace engine;

namespace {

constexpr int boxCount = 1000, stepCount = 300;

// Ten layers of ten by ten boxes, a little out of line.
Vector3 PlaceOf(int i) {
    // Box 234 is number 4 in row 3 of layer 2, which puts it at x = 4 * 1.5 + 2 * 0.1 = 6.2, y = 1
    // + 2 * 1.5 = 4 and z = 3 * 1.5 = 4.5.
    return {float(i % 10) * 1.5f + float(i / 100) * 0.1f, 1 + float(i / 100) * 1.5f, float(i / 10 % 10) * 1.5f};
}

class Worker : public Component {
public:
    int steps = 0;
    void PhysicsStep() override { ++steps; }
};

class OurBoxes {
public:
    OurBoxes() {
        World::Scope scope(world);
        auto& ground = GameObject::Create("ground");
        ground.GetTransform().SetPosition({0, -5, 0});
        // The ground is 10 high with its centre at -5, so its top lies at height 0.
        ground.AddComponent<BoxCollider>().SetSize({200, 10, 200});
        for (int i = 0; i < boxCount; ++i) {
            auto& box = GameObject::Create("box");
            box.GetTransform().SetPosition(PlaceOf(i));
            box.AddComponent<BoxCollider>();
            box.AddComponent<Body>();
            box.AddComponent<Worker>();
        }
        world.Step(0);
    }
    void Step() { world.Step(0.02); }

private:
    World world;
};

// The same bodies in Bullet alone, with the settings of our solver.
class BareBoxes {
public:
    BareBoxes() {
        btContactSolverInfo& info = world.getSolverInfo();
        info.m_numIterations = 15;
        info.m_solverMode |= SOLVER_USE_2_FRICTION_DIRECTIONS;
        info.m_linearSlop = 0.003f;
        info.m_splitImpulse = false;
        // This is a global of Bullet and not a setting of this world, so it holds for every Bullet
        // world in the process.
        gDeactivationTime = 0.6f;
        world.setGravity({0, -9.81f, 0});
        Add(0, groundShape, {0, -5, 0});
        for (int i = 0; i < boxCount; ++i) Add(1, boxShape, PlaceOf(i));
    }
    ~BareBoxes() {
        // The bodies are destroyed before the world, as they are declared last. They must leave it
        // first, or its destructor would still reach for them.
        for (auto& body : bodies) world.removeRigidBody(body.get());
    }
    // With 0 substeps Bullet takes the whole 0.02 s as one step instead of cutting it into its
    // fixed steps of 1/60 s.
    void Step() { world.stepSimulation(0.02f, 0); }

private:
    void Add(float mass, btBoxShape& shape, Vector3 place) {
        btVector3 inertia(0, 0, 0);
        // A mass of 0 makes a static body in Bullet; its inertia stays zero.
        if (mass > 0) shape.calculateLocalInertia(mass, inertia);
        btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, &shape, inertia);
        info.m_startWorldTransform.setIdentity();
        info.m_startWorldTransform.setOrigin({place.x, place.y, place.z});
        info.m_friction = 0.7746f;  // Bullet multiplies the friction of two bodies, which makes 0.6
        info.m_angularDamping = 0.05f;
        info.m_linearSleepingThreshold = 0.12f;
        info.m_angularSleepingThreshold = 0.3f;
        world.addRigidBody(bodies.emplace_back(std::make_unique<btRigidBody>(info)).get());
    }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    // The world keeps pointers to the four members above, so they must be declared before it and
    // thus outlive it.
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btBoxShape groundShape{{100, 5, 100}}, boxShape{{0.5f, 0.5f, 0.5f}};
    std::vector<std::unique_ptr<btRigidBody>> bodies;
};

}  // namespace

// 1,000 falling boxes in our world, each with a component that works in every physics step, against bare Bullet with
// the same bodies. In each round both fall, land and pile up from the start.
void BenchmarkWorldBoxes() {
    std::vector<double> ours, theirs;
    for (int round = 0; round < 5; ++round) {
        OurBoxes our;
        BareBoxes bare;
        double ourTime = 0, bareTime = 0;
        for (int i = 0; i < stepCount; ++i) {
            ourTime += MeasureWork([&] { our.Step(); });
            bareTime += MeasureWork([&] { bare.Step(); });
        }
        ours.push_back(ourTime);
        theirs.push_back(bareTime);
    }
    auto median = [](std::vector<double>& times) {
        std::sort(times.begin(), times.end());
        // The middle of the five sorted rounds, in microseconds a step: 0.6 s for 300 steps gives
        // 2,000.
        return times[times.size() / 2] / stepCount * 1e6;
    };
    const double left = median(ours), right = median(theirs);
    std::printf("world_1000_boxes %.2f %.2f %.2f\n", left, right, left / right);
}
