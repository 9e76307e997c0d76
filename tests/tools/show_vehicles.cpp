// Draws vehicles with a driver: from the left, from behind, from the front, and as the driver sees them.
//     show_vehicles picture.png [--size 480] TYPE or prefab...
#include <algorithm>
#include <iostream>

#include "SavePicture.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "engine/render/Window.h"
#include "vehicles/CarController.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/riders/SeatedRider.h"

using namespace game;

static const GameObject* Find(const std::string& name) {
    if (const auto type = EnumFromName<GameObjectType>(name))
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (auto& [each, row] : chapter.rows)
                if (each == *type) return Resources().Load<GameObject>(TemplatePath(chapter.chapter, each));
    return Resources().Load<GameObject>("Prefabs/" + name);
}

int main(int count, char** arguments) {
    std::vector<std::string> names(arguments + 1, arguments + count);
    int side = 400;
    if (const auto size = std::ranges::find(names, "--size"); names.end() - size > 1) {
        side = std::clamp(std::atoi(size[1].c_str()), 64, 1024);
        names.erase(size, size + 2);
    }
    if (names.size() < 2) {
        std::cerr << "show_vehicles picture.png [--size pixels] TYPE...\n";
        return 2;
    }
    const std::string file = names.front();
    names.erase(names.begin());

    World world;
    const World::Scope scope(world);
    SetUpCollisionLayers();
    const int rows = int(names.size());
    Window window({.title = "Vehicles", .width = side * 4, .height = side * 3 / 4 * rows, .offscreen = true});
    Graphics().Attach(&window);
    GameObject& ground = GameObject::Create("Ground");
    ground.GetTransform().SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({4000, 1, 400});
    auto& lawn = ground.AddComponent<MeshRenderer>();
    lawn.mesh = std::make_shared<Mesh>(Solids::Box({4000, 1, 400}, 0));
    lawn.materials = {std::make_shared<Material>("Lawn", *PaletteColor("grass+"))};

    for (int row = 0; row < rows; ++row) {
        const GameObject* original = Find(names[row]);
        if (!original) {
            std::cerr << "there is no " << names[row] << '\n';
            continue;
        }
        const Vector3 place(60.0f * float(row), 0.05f, 0);
        GameObject& vehicle = Instantiate(*original, place, {});
        if (const auto* seats = vehicle.GetComponent<TarnwickOnline::VehicleSeats>())
            for (const auto& seat : seats->_seats)
                if (seat.View) seat.View->SetActive(true);
        Bounds bounds(place + Vector3::Up, {});
        for (const auto* part : vehicle.GetComponentsInChildren<MeshRenderer>()) bounds.Encapsulate(part->GetBounds());
        const float size = std::max({bounds.extents.x, bounds.extents.y * 1.3f, bounds.extents.z}) + 0.5f;
        // In the driver's own view his head is hidden.
        GameObject& driven = Instantiate(*original, place + Vector3::Forward * 80, {});
        const auto* car = driven.GetComponent<Trundor::CarController>();
        if (car && car->Seats && car->Seats->_seats.front().View) {
            GameObject& driver = *car->Seats->_seats.front().View;
            driver.SetActive(true);
            driver.GetComponent<SeatedRider>()->headless = true;
        }
        for (int view = 0; view < 4; ++view) {
            Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
            camera.viewport = {float(view) / 4, 1 - float(row + 1) / float(rows), 0.25f, 1 / float(rows)};
            camera.depth = float(row * 4 + view);
            camera.fieldOfView = 40;
            if (view == 3 && car && car->FirstPersonCameraPos) {
                camera.fieldOfView = 65;
                camera.transform.SetParent(car->FirstPersonCameraPos.Get());
                camera.transform.SetLocalPosition({});
                camera.transform.SetLocalRotation({});
                continue;
            }
            constexpr float turns[] = {90, 20, 205, 300};
            const Quaternion way = Quaternion::Euler(view == 0 ? 4 : 16, turns[view], 0);
            camera.transform.SetPose(bounds.center - way * Vector3::Forward * (size * 3.1f), way);
        }
    }
    for (int frame = 0; frame < 40; ++frame) world.Step(1.0 / 60);
    SavePicture(*Graphics().Capture(), file);
    Graphics().Attach(nullptr);
}
