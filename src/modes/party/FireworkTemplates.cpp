// Makes fireworks of models in the catalogue. assets/Configs/Fireworks.json says how each one flies and which picture
// it draws.
#include <algorithm>
#include <stdexcept>

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "modes/party/Firework.h"
#include "modes/party/FireworkParticleFollower.h"
#include "modes/party/FireworkSky.h"
#include "modes/party/FireworkStanding.h"

namespace game::Logic::Fireworks {

namespace {

struct FireworkRow {
    std::string type;
    int salvos = 0;                             // number of salvos of a standing firework; 0: it is a rocket
    int shells = 1;                             // number of shells in each salvo
    float spread = 18, height = 30, size = 16;  // degrees; metres up to the picture; width of the picture in metres
    std::vector<ColorName> colors;              // colours that the shells take in turn
    std::vector<std::string> picture;  // rows of stars: each letter is a colour of `inks`, * the colour of the shell

    RECORD_FIELDS(type, salvos, shells, spread, height, size, colors, picture)
};

struct FireworksConfig {
    std::map<std::string, ColorName> inks;
    std::vector<FireworkRow> fireworks;

    RECORD_FIELDS(inks, fireworks)
};

constexpr float salvoEvery = 0.9f;  // seconds between two salvos

std::vector<FireworkSky::Star> ReadPicture(const FireworkRow& row) {
    const std::map<std::string, ColorName>& inks = Resources().Load<FireworksConfig>("Configs/Fireworks")->inks;
    size_t width = 1;
    for (const std::string& line : row.picture) width = std::max(width, line.size());
    const float step = row.size / float(width);
    std::vector<FireworkSky::Star> stars;
    for (size_t y = 0; y < row.picture.size(); ++y)
        for (size_t x = 0; x < row.picture[y].size(); ++x) {
            const std::string ink(1, row.picture[y][x]);
            if (ink == " ") continue;
            const Vector2 place((float(x) - float(width - 1) / 2) * step,
                                (float(row.picture.size() - 1) / 2 - float(y)) * step);
            const auto color = inks.find(ink);
            stars.push_back({place,
                             color == inks.end() ? Color::White : PaletteColor(color->second).value_or(Color::White),
                             color == inks.end()});
        }
    return stars;
}

ParticleSystem& AddEffect(GameObject& firework, const char* name, const char* effect) {
    return BuildEffect(effect, firework.AddChild(name));
}

ParticleSystem& AddShells(GameObject& firework, const FireworkRow& row) {
    ParticleSystem& shells = AddEffect(firework, "Launch", "firework-shell");
    shells.bursts.clear();
    for (int salvo = 0; salvo < std::max(row.salvos, 1); ++salvo)
        shells.bursts.push_back({float(salvo) * salvoEvery, row.shells, row.shells});
    shells.duration = float(shells.bursts.size()) * salvoEvery;
    shells.angle = row.spread;
    const float flight = shells.startLifetime.high;
    shells.startSpeed = {row.height / flight * 0.92f, row.height / flight * 1.08f};
    return shells;
}

std::vector<Ref<AudioSource>> AddSources(GameObject& firework, int count) {
    std::vector<Ref<AudioSource>> sources;
    for (int i = 0; i < count; ++i)
        sources.emplace_back(
            AddPlacedSound(firework.AddChild("Sound"), {.playOnWake = false, .minDistance = 14, .maxDistance = 300}));
    return sources;
}

const FireworkRow* FindRow(std::string_view type) {
    const auto config = Resources().Load<FireworksConfig>("Configs/Fireworks");  // Resources() keeps it loaded
    if (!config) return nullptr;
    const auto row = std::ranges::find(config->fireworks, type, &FireworkRow::type);
    return row == config->fireworks.end() ? nullptr : &*row;
}

void MakeFirework(GameObjectType type, const CatalogueRow& catalogue, GameObject& root) {
    const FireworkRow* row = FindRow(catalogue.type);
    if (!row) return;

    GameObject& zone = root.AddChild("Zone");
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& reach = zone.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(3.2f);
    reach.SetCenter({0, 1, 0});

    const FireworkSky& sky = BuildFireworkSky(row->type, root);
    root.AddComponent<Firework>()._trigger = reach;
    const AudioClipRef burst = MakeSound("boom.firework", unsigned(type)),
                       rise = MakeSound("whoosh.rocket", unsigned(type));
    if (row->salvos == 0) {
        auto& rocket = root.AddComponent<FireworkParticleFollower>();
        rocket._model = root.GetTransform().Find("Model");
        rocket._targetFx = sky.shells;
        rocket._audioSources = AddSources(root, 2);
        rocket._explosionSfx = burst;
        rocket._flySfx = rise;
    } else {
        auto& standing = root.AddComponent<FireworkStanding>();
        standing._fx = sky.shells;
        standing._explosionSubFx = sky.stars;
        standing._audioSources = AddSources(root, 5);
        standing._explosionSfx = burst;
        standing._flySfx = rise;
    }
}
const ArchetypePart fireworks("firework", 320, MakeFirework);

}  // namespace

FireworkSky& BuildFireworkSky(std::string_view type, GameObject& object) {
    const FireworkRow* row = FindRow(type);
    if (!row) throw std::out_of_range("there is no firework " + std::string(type));
    ParticleSystem& shells = AddShells(object, *row);
    ParticleSystem& stars = AddEffect(object, "Stars", "firework-stars");
    const float spacing = row->size / float(std::max<size_t>(row->picture.front().size(), 1));
    stars.startSize = {spacing * 0.85f, spacing * 2};
    auto& sky = object.AddComponent<FireworkSky>();
    sky.shells = shells;
    sky.trail = AddEffect(object, "Trail", "firework-trail");
    sky.stars = stars;
    sky.picture = ReadPicture(*row);
    for (const std::string& color : row->colors) sky.colors.push_back(PaletteColor(color).value_or(Color::White));
    sky.flash = object.AddChild("Flash").AddComponent<Light>([&](Light& light) {
        light.intensity = 0;
        light.range = row->height * 1.8f;
    });
    return sky;
}

}  // namespace game::Logic::Fireworks
