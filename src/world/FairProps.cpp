// The props of a fair: searchlights that sweep the sky, a billboard with blinking lamps, music, and confetti for
// players who arrive. Also weapons that lie in other places each time.

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/WorldText.h"
#include "scene/BlackFridayBilboard.h"
#include "scene/DealySoundActivation.h"
#include "scene/DelayDeactivation.h"
#include "scene/LightRotator.h"
#include "scene/PlaceholdersSpawner.h"

namespace game {

namespace {

// Makes a searchlight that swings from one side of its front to the other.
GameObject* MakeSearchlight() {
    GameObject& object = GameObject::CreateTemplate("Searchlight");
    BuildModel("circus/searchlight", object);
    GameObject& head = object.AddChild("Head", {0, 1.3f, 0}, Quaternion::Euler(-52, -50, 0));
    for (const char* name : {"Lamp", "Beam"}) {
        Transform* part = object.GetTransform().Find(name);
        part->SetParent(&head.GetTransform(), false);
        part->SetLocalPose({}, Quaternion::Identity);
    }
    auto& beam = *head.GetTransform().Find("Beam")->GetComponent<MeshRenderer>();
    auto light = std::make_shared<Material>("Beam", PaletteColor("yellow++")->WithAlpha(0.06f));
    light->transparent = light->additive = light->unlit = light->twoSided = true;
    beam.materials = {light};
    beam.castsShadows = false;
    head.AddComponent<Light>([](Light& lamp) {
        lamp.kind = Light::Kind::Spot;
        lamp.color = *PaletteColor("yellow++");
        lamp.intensity = 5;
        lamp.range = 60;
        lamp.spotAngle = 16;
        lamp.innerSpotAngle = 8;
    });
    auto& sweep = head.AddComponent<LightRotator>();
    sweep._targetRotation = {-52, 50, 0};
    sweep._time = 7;
    return &object;
}

GameObject* MakeBillboard() {
    GameObject& object = GameObject::CreateTemplate("Billboard");
    BuildModel("circus/billboard", object);
    GameObject& words = object.AddChild("Words", {0, 4.6f, 0.16f}, Quaternion::Euler(0, 180, 0));
    words.AddComponent<WorldText>([](WorldText& text) {
        text.text = "BIG SALE";
        text.lineHeight = 0.9f;
        text.bold = true;
        text.color = *PaletteColor("yellow+");
    });
    object.AddComponent<BlackFridayBilboard>([&](BlackFridayBilboard& board) {
        auto& looks = *object.GetComponent<MeshRenderer>();
        board._billboardRenderer = {Ref<MeshRenderer>(looks)};
        board._lightOnMaterial = looks.materials.at(1);
        board._lightOffMaterial = std::make_shared<Material>(*board._lightOnMaterial);
        board._lightOffMaterial->glow = Color::Black;
        board._lightOffMaterial->color = {0.45f, 0.42f, 0.4f};
    });
    return &object;
}

// Makes the music of the fair. It begins when somebody is near enough to hear it.
GameObject* MakeFairMusic() {
    GameObject& object = GameObject::CreateTemplate("FairMusic");
    GameObject& organ = object.AddChild("Organ");
    organ.SetActive(false);
    organ.AddComponent<AudioSource>([](AudioSource& music) {
        music.clip = MakeSound("music", 4);
        music.loop = true;
        music.volume = 0.5f;
        music.spatialBlend = 1;
        music.minDistance = 14;  // metres; the music can be heard from the gate
        music.maxDistance = 90;
    });
    object.AddComponent<DealySoundActivation>();
    return &object;
}

GameObject* MakeWelcome() {
    GameObject& object = GameObject::CreateTemplate("Welcome");
    BuildEffect("confetti-rain", object);
    object.AddComponent<DelayDeactivation>().time = 20;
    return &object;
}

// Makes the hidden weapons. Every fifth is a rare one.
GameObject* MakeHiddenWeapons() {
    GameObject& object = GameObject::CreateTemplate("HiddenWeapons");
    object.AddComponent<PlaceholdersSpawner>([](PlaceholdersSpawner& hidden) {
        const auto add = [](auto& holders, const char* name) {
            if (GameObject* pickup = Resources().Load<GameObject>(std::string("Prefabs/Pickups/") + name))
                holders.emplace_back(*pickup);
        };
        for (const char* name : {"Revolver", "SMG04", "AssaultRifle2", "Crossbow"}) add(hidden.freeHolders, name);
        for (const char* name : {"Minigun", "LaserGun"}) add(hidden.adHolders, name);
        hidden.adHolderChance = 20;
        hidden.boxSize = {180, 3, 180};
        hidden.amount = 6;
        hidden.iterations = 2000;  // points are tried in a wide ball, and few of them lie near the ground
        hidden.minDistToAnotherLoot = 25;
    });
    return &object;
}

const ResourceMaker<GameObject> searchlight("Prefabs/Props/Searchlight", MakeSearchlight);
const ResourceMaker<GameObject> billboard("Prefabs/Props/Billboard", MakeBillboard);
const ResourceMaker<GameObject> music("Prefabs/Props/FairMusic", MakeFairMusic);
const ResourceMaker<GameObject> welcome("Prefabs/Props/Welcome", MakeWelcome);
const ResourceMaker<GameObject> weapons("Prefabs/Props/HiddenWeapons", MakeHiddenWeapons);

}  // namespace

}  // namespace game
