#include <memory>

#include "Compare.h"
#include "engine/base/World.h"

using namespace engine;

namespace {

class Idle : public Component {};

class Counter : public Component {
public:
    int count = 0;
    void Update() override { ++count; }
};

class Virtual {
public:
    virtual ~Virtual() = default;
    virtual void Update() = 0;
};
class VirtualCounter : public Virtual {
public:
    int count = 0;
    void Update() override { ++count; }
};

}  // namespace

// A frame over 10,000 objects of which 1,000 override Update, against a loop over 1,000 virtual functions.
void BenchmarkObjects() {
    World world;
    World::Scope scope(world);
    for (int i = 0; i < 10000; ++i) {
        auto& object = GameObject::Create("object");
        if (i % 10 == 0)
            object.AddComponent<Counter>();
        else
            object.AddComponent<Idle>();
    }
    std::vector<std::unique_ptr<Virtual>> bare;
    for (int i = 0; i < 1000; ++i) bare.push_back(std::make_unique<VirtualCounter>());
    world.Step(0);
    Compare(
        "world_10000_objects", [&] { world.Step(0); },
        [&] {
            for (auto& each : bare) each->Update();
        },
        1001);
}

// Copying a template of 30 objects with 60 components, against allocating as many objects of the same sizes.
void BenchmarkInstantiate() {
    World world;
    World::Scope scope(world);
    auto& root = GameObject::CreateTemplate("root");
    std::vector<GameObject*> objects{&root};
    while (objects.size() < 30)
        objects.push_back(&GameObject::Create("part", &objects[objects.size() / 3]->GetTransform()));
    for (GameObject* object : objects) {  // with its Transform, each object has two components
        object->AddComponent<Counter>();
    }
    std::vector<GameObject*> copies;
    std::vector<void*> bare;
    Compare(
        "instantiate_tree",
        [&] {
            for (int i = 0; i < 100; ++i) copies.push_back(&Instantiate(root));
        },
        [&] {
            for (int i = 0; i < 3000; ++i)
                for (size_t size : {sizeof(GameObject), sizeof(Transform), sizeof(Counter)})
                    bare.push_back(::operator new(size));
        },
        31);
    for (void* memory : bare) ::operator delete(memory);
}
