// Draws a map from several places, so that its makers can look at it:
//     show_map MAP [--night] [--after seconds] [--from x,y,z,yaw,pitch picture.png]...
// It also tells how long the map takes to load, to run and to draw.
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "SavePicture.h"
#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Window.h"
#include "world/DayTime.h"

using namespace engine;

static double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Draws the same frame again and again and prints what the fastest one cost the processor: in all threads, since a
// machine without a graphics processor draws in several, and in this one alone.
static void MeasureDrawing(const std::string& name) {
    auto work = [](clockid_t clock) {
        timespec time;
        clock_gettime(clock, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
    };
    double all = INFINITY, own = INFINITY;
    for (int i = 0; i < 30; ++i) {
        const double allStart = work(CLOCK_PROCESS_CPUTIME_ID), ownStart = work(CLOCK_THREAD_CPUTIME_ID);
        Graphics().Draw();
        const double ownEnd = work(CLOCK_THREAD_CPUTIME_ID);
        glFinish();
        all = std::min(all, work(CLOCK_PROCESS_CPUTIME_ID) - allStart);
        own = std::min(own, ownEnd - ownStart);
    }
    const auto cost = Graphics().LastCost();
    std::printf("%s: %zu draw calls, %zu triangles; %.1f ms of all threads, %.1f ms of the main one\n", name.c_str(),
                cost.calls, cost.triangles, all, own);
}

int main(int count, char** arguments) {
    struct View {
        Vector3 place;
        float yaw, pitch;
        std::string file;
    };
    std::vector<View> views;
    std::string map;
    double after = 3;
    bool night = false;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--after" && i + 1 < count) {
            after = std::strtod(arguments[++i], nullptr);
        } else if (argument == "--night") {
            night = true;
        } else if (argument == "--from" && i + 2 < count) {
            View view{};
            std::sscanf(arguments[i + 1], "%f,%f,%f,%f,%f", &view.place.x, &view.place.y, &view.place.z, &view.yaw,
                        &view.pitch);
            view.file = arguments[i + 2];
            views.push_back(view);
            i += 2;
        } else {
            map = argument;
        }
    }
    if (map.empty()) {
        std::fputs("show_map MAP [--night] [--after seconds] [--from x,y,z,yaw,pitch picture.png]...\n", stderr);
        return 2;
    }

    Window window({.title = "Map", .width = 1280, .height = 720, .offscreen = true});
    World world;
    const World::Scope scope(world);
    world.SetRepeatable(true);
    game::SetUpCollisionLayers();
    Files::SetRoot(std::filesystem::temp_directory_path() / "show_map");
    // Places the map's objects of the catalogue.
    GameObject::Create("GameObjectManager").AddComponent<game::GameObjectManager>();
    GameObject::Create("ActorsController").AddComponent<game::ActorsController>().gameObject.KeepAcrossScenes();
    double start = Now();
    GetScenes().LoadNow(map);
    const double loaded = Now() - start;
    start = Now();
    world.Step(1.0 / 60);
    const double first = Now() - start;
    // Lets objects come to rest and the navigation mesh be built first.
    while (Time().Now() < after) world.Step(1.0 / 60);
    constexpr int frames = 60;
    start = Now();
    for (int i = 0; i < frames; ++i) world.Step(1.0 / 60);
    const double frame = (Now() - start) / frames;
    size_t triangles = 0;
    for (auto* renderer : FindComponents<MeshRenderer>())
        if (renderer->mesh) triangles += renderer->mesh->triangles.size() / 3;
    std::printf(
        "%s: loaded in %.2f s, first frame %.2f s, then %.2f ms a frame; %zu renderers, "
        "%zu triangles, %zu colliders\n",
        map.c_str(), loaded, first, 1000 * frame, FindComponents<Renderer>().size(), triangles,
        FindComponents<Collider>().size());

    std::map<std::string, int> awake;
    for (auto* body : FindComponents<Body>())
        if (!body->IsKinematic() && !body->IsSleeping()) ++awake[body->Name()];
    for (auto& [name, number] : awake) std::printf("  %d %s still moving\n", number, name.c_str());

    game::SetNight(night);
    Graphics().Attach(&window);
    Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
    camera.gameObject.SetTag("MainCamera");
    for (const View& view : views) {
        camera.transform.SetPose(view.place, Quaternion::Euler(view.pitch, view.yaw, 0));
        Graphics().drawsScreen = false;  // gives objects time to appear that are only there while somebody is near
        for (int i = 0; i < 90; ++i) world.Step(1.0 / 60);
        Graphics().drawsScreen = true;
        world.Step(1.0 / 60);
        SavePicture(*Graphics().Capture(), view.file);
        MeasureDrawing(view.file);
    }
    Graphics().Attach(nullptr);
}
