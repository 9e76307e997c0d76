// Draws models side by side into a picture, so that their makers can look at them:
//     show_models picture.png [--turn degrees] [--after seconds] model...
// An effect is written effect-fire, a picture monster with words for its face (monster-angry-banana), a person with
// clothes, their colours and a movement: person+head-camera+suit+tie=yellow+run
#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <sstream>

#include "SavePicture.h"
#include "catalogue/FacePicture.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Humanoid.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Solids.h"
#include "engine/render/Window.h"

using namespace game;

constexpr std::pair<std::string_view, HumanMove> moves[] = {
    {"walk", HumanMove::Walk},        {"run", HumanMove::Run},     {"jump", HumanMove::Jump},
    {"fall", HumanMove::Fall},        {"hover", HumanMove::Hover}, {"sit", HumanMove::Sit},
    {"punch", HumanMove::PunchRight}, {"kick", HumanMove::Kick},   {"lie", HumanMove::DieOnBack},
};

static void Strike(const HumanPose& pose, GameObject& person) {
    std::array<Transform*, HumanBoneCount> bones;
    for (int i = 0; i < HumanBoneCount; ++i) {
        Transform& parent = i == 0 ? person.GetTransform() : *bones[int(HumanBones[i].parent)];
        bones[i] = parent.Find(HumanBones[i].name);
        bones[i]->SetLocalRotation(pose.turns[i]);
    }
    bones[0]->Translate(pose.hips);
}

static Bounds BuildPerson(const std::string& text, GameObject& object) {
    HumanoidLooks looks;
    std::istringstream words(text);
    std::string word;
    HumanPose pose;
    std::getline(words, word, '+');
    while (std::getline(words, word, '+'))
        if (const size_t equals = word.find('='); equals != word.npos)
            looks.colors[word.substr(0, equals)] = PaletteColor(word.substr(equals + 1)).value_or(Color::White);
        else if (word.starts_with("head-"))
            looks.head = word;
        else if (word.starts_with("body-"))
            looks.body = word;
        else if (const auto move = std::ranges::find(moves, word, &std::pair<std::string_view, HumanMove>::first);
                 move != std::end(moves))
            pose = HumanoidPoses::At(move->second, move->second == HumanMove::DieOnBack ? 1 : 0.35f);
        else
            looks.wears.push_back(word);
    BuildHumanoid(looks, object);
    Strike(pose, object);
    return object.GetComponentInChildren<SkinnedMeshRenderer>()->GetBounds();
}

int main(int count, char** arguments) {
    std::vector<std::string> names;
    std::string file;
    float turn = 25, after = 0.25f;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--turn" && i + 1 < count)
            turn = std::strtof(arguments[++i], nullptr);
        else if (argument == "--after" && i + 1 < count)
            after = std::strtof(arguments[++i], nullptr);
        else if (file.empty())
            file = argument;
        else
            names.push_back(argument);
    }
    if (names.empty()) {
        std::cerr << "show_models picture.png [--turn degrees] [--after seconds] model...\n";
        return 2;
    }

    Window window({.title = "Models", .width = 1280, .height = 720, .offscreen = true});
    World world;
    const World::Scope scope(world);
    Graphics().Attach(&window);

    auto& ground = GameObject::Create("Ground").AddComponent<MeshRenderer>();
    ground.mesh = std::make_shared<Mesh>(Solids::Box({400, 1, 400}));
    ground.materials = {std::make_shared<Material>("Ground", *PaletteColor("grass"))};
    ground.transform.SetPosition({0, -0.5f, 0});

    float x = 0, height = 0, depth = 0;
    for (auto& name : names) {
        GameObject& object = GameObject::Create(name);
        Vector3 size;
        ModelOptions options;
        options.colliders = false;
        if (name.starts_with("monster")) {
            BuildPictureMonster(DrawFace(uint32_t(std::hash<std::string>()(name)), name)[0], object, options);
            size = {1.7f, 2.1f, 0.3f};
        } else if (name.starts_with("effect-")) {
            BuildEffect(name.substr(7), object);
            size = {1, 2, 1};
        } else if (name.starts_with("person")) {
            size = BuildPerson(name, object).Size();
        } else {
            BuildModel(name, object, options);
            size = Model::Load(name)->GetBounds().Size();
        }
        size_t triangles = 0;
        for (auto* renderer : object.GetComponentsInChildren<MeshRenderer>())
            triangles += renderer->mesh->triangles.size() / 3;
        for (auto* renderer : object.GetComponentsInChildren<SkinnedMeshRenderer>())
            triangles += renderer->mesh->triangles.size() / 3;
        std::cout << name << ": " << triangles << " triangles\n";
        // Leaves room for any turn.
        const float width = std::hypot(size.x, size.z);
        object.GetTransform().SetPose({-x - width / 2, 0, 0}, Quaternion::Euler(0, turn, 0));
        x += width * 1.05f;
        height = std::max(height, size.y);
        depth = std::max(depth, width);
    }
    Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
    camera.fieldOfView = 35;
    const Vector3 middle{-x / 2, height * 0.45f, 0};
    const float away = std::max(x / 1.1f, height * 1.9f) + depth / 2;
    camera.transform.SetPosition(middle + Vector3(0, away * 0.3f, away));
    camera.transform.LookAt(middle);

    Graphics().Attach(nullptr);
    while (Time().Now() < after) world.Step(1.0 / 60);
    Graphics().Attach(&window);
    world.Step(1.0 / 60);
    SavePicture(*Graphics().Capture(), file);
    Graphics().Attach(nullptr);
}
