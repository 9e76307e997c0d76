// The statue of the event: a monster of the catalogue under a crust of stone, on a pedestal that shows the remaining
// time.
#include "actors/ActorAnimators.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/WorldText.h"
#include "modes/party/FireworkSky.h"
#include "modes/party/StatueMobEventHandler.h"
#include "modes/party/StatueMobEvent_MapHandler.h"
#include "modes/party/StatueStones.h"

namespace game {

namespace {

constexpr float top = 1.4f;  // height of the pedestal, in metres
constexpr int pieces = 96;

// Adds a line of text on the plate at the pedestal's front.
WorldText& Write(GameObject& parent, const char* name, float height, float size, const char* text) {
    GameObject& line = parent.AddChild(name, {0, height, 3.09f});
    line.GetTransform().SetLocalRotation(Quaternion::Euler(0, 180, 0));
    return line.AddComponent<WorldText>([&](WorldText& letters) {
        letters.text = text;
        letters.lineHeight = size;
        letters.bold = true;
        letters.color = *PaletteColor("yellow");
    });
}

void AddStones(GameObject& content, const CatalogueRow& row) {
    GameObject& stones = content.AddChild("Stones", {0, top, 0});
    auto& model = content.AddComponent<StatueMobEvent_ShatteringModel>();
    model._targetObject = stones.GetTransform();
    for (const StatueStone& stone : BreakStatue(*Model::Load(row.model), row.scale, pieces)) {
        GameObject& piece = stones.AddChild("Stone", stone.place);
        piece.SetLayer(Layer::IgnoreRaycast);
        piece.AddComponent<MeshRenderer>([&](MeshRenderer& looks) { looks.mesh = stone.mesh; });
    }
    model._center = content.AddChild("Center", {0, top + 1, 0}).GetTransform();
    GameObject& debris = content.AddChild("Debris");
    debris.SetActive(false);
    GameObject& dust = debris.AddChild("Dust");
    model._debrisObject = debris;
    model._debrisFX = BuildEffect("blast-dust", dust);
    GameObject& sounds = content.AddChild("Cracks");
    auto& source = AddPlacedSound(sounds, {.playOnWake = false, .minDistance = 8});
    auto& cracks = sounds.AddComponent<FightSoundsManager>();
    cracks.audioSource = source;
    for (unsigned seed = 0; seed < 4; ++seed) cracks.fightSounds.push_back(MakeSound("thud.stone", 80 + seed));
    model._stoneCrackSounds = cracks;
}

// Adds the monster below the stone. It doesn't move until the event ends.
Animator& AddMonster(GameObject& content, const CatalogueRow& row) {
    GameObject& monster = content.AddChild("Monster", {0, top, 0});
    GameObject& body = monster.AddChild("Body");
    BuildModel(row.model, body, {.colors = {}, .scale = row.scale, .colliders = false});
    auto& solid = monster.AddComponent<BoxCollider>();  // narrower than the stones that fall round it
    solid.SetCenter({0, 1.3f, 0});
    solid.SetSize({0.9f, 2.4f, 1.2f});
    return monster.AddComponent<Animator>([&](Animator& animator) {
        animator.SetController(CreatureAnimator(monster));
        animator.SetEnabled(false);
    });
}

GameObject& AddFireworks(GameObject& content) {
    GameObject& show = content.AddChild("Fireworks");
    show.SetActive(false);
    float side = -6;
    for (const char* type : {"FireworkRocket_03", "FireworkRocket_07", "FireworkRocket_04"}) {
        auto& sky = Logic::Fireworks::BuildFireworkSky(type, show.AddChild(type, {side, 0, -3}));
        sky.shells->playOnEnable = sky.shells->loops = true;
        sky.shells->duration = std::max(sky.shells->duration, 4.0f);
        side += 6;
    }
    return show;
}

GameObject* MakeStatue() {
    const auto* event = StatueMobEventHandler::Instance();
    const auto type = EnumFromName<GameObjectType>(event ? event->CurrentMobType() : "");
    const CatalogueRow* row = type ? FindCatalogueRow(*type) : nullptr;
    if (!row) return nullptr;
    GameObject& content = GameObject::CreateTemplate("StatueMob_Content");
    BuildModel("events/mob-pedestal", content);
    content.AddComponent<NavObstacle>([](NavObstacle& pedestal) {
        pedestal.center = {0, top / 2, 0};
        pedestal.size = {4.6f, top, 6.8f};
    });
    auto& statue = content.AddComponent<StatueMobEvent_MapStatue>();
    statue.Animator = AddMonster(content, *row);
    AddStones(content, *row);

    GameObject& timer = content.AddChild("Timer");
    Write(timer, "Title", 0.92f, 0.2f, "COMES TO LIFE IN");
    auto& display = timer.AddComponent<GlobalTimerDisplay>();
    display._createTimerOnStart = display._autoRestartTimer = false;
    display._timeMeshDisplay = Write(timer, "Time", 0.62f, 0.4f, "");
    statue.TimerObject = timer;
    GameObject& unlocked = content.AddChild("Unlocked");
    Write(unlocked, "Title", 0.74f, 0.26f, "IT IS FREE! FIND IT\nIN YOUR CATALOGUE");
    unlocked.SetActive(false);
    statue.UnlockedTextObject = unlocked;

    GameObject& explosion = content.AddChild("Explosion", {0, top + 1, 0});
    explosion.GetTransform().SetLocalScale(Vector3::One * 2.5f);
    explosion.SetActive(false);
    statue.ExplosionFX = BuildEffect("explosion", explosion);
    statue.Fireworks = AddFireworks(content);
    return &content;
}
const ResourceMaker<GameObject> statue(StatueMobEvent_MapHandler::STATUE_PREFAB_PATH, MakeStatue);

const ResourceMaker<GameObject> place("Prefabs/StatueMobEvent/Place", [] {
    GameObject& made = GameObject::CreateTemplate("StatueMobEvent");
    made.AddComponent<StatueMobEvent_MapHandler>();
    return &made;
});

}  // namespace

}  // namespace game
