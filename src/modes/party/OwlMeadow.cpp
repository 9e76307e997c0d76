// The owl's meadow: the hedge before the start, the owl in its nest at the far end, its tunes, and what the screen
// shows of the game. Alone nobody plays it: then the meadow is a place to build on.
#include <cmath>
#include <numbers>
#include <random>

#include "core/Format.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "modes/RoomModeRules.h"
#include "modes/party/OwlMatch.h"
#include "online/session/NetCore.h"
#include "player/ChangeWeaponPanel.h"
#include "player/HudBuilder.h"
#include "player/LocalPlayer.h"
#include "player/Tutorial.h"

namespace game {

namespace {

using namespace Widgets;

constexpr const char* meadow = "OwlMeadow";

// Teams and bosses are fought without it.
bool HasOwlInRoom() {
    return TarnwickOnline::NetCore::IsOnline() && !IsRoomOf(GameMode::Shooter5x5) && !IsRoomOf(GameMode::KillOrDie);
}

bool IsOwlPlayed() { return HasOwlInRoom() && GetScenes().Find(meadow); }

// Things are placed and built only between the runs.
class OwlRules : public ModeRules {
public:
    bool IsPlayed() const override { return IsOwlPlayed(); }
    bool MayPlace(Vector3, Asks) const override { return IsTimeToBuild(); }
    bool MayBuild(Vector3, const GameObject*, std::optional<Quaternion>, Asks) const override {
        return IsTimeToBuild();
    }

    // Nobody is hurt while all wait behind the hedge.
    bool IsSafeAt(Vector3) const override {
        const auto match = OwlMatch::Instance();
        return match && match->Is(OwlMatch::Phase::Preparation);
    }

private:
    static bool IsTimeToBuild() {
        const auto match = OwlMatch::Instance();
        return !match || match->Is(OwlMatch::Phase::Building);
    }
};

const ModeRules::Registration<OwlRules> rules;

// --- The meadow ---

// The end of the run.
class Nest : public Component {
public:
    void OnTriggerEnter(Collider& other) override {
        if (const auto match = OwlMatch::Instance(); match && LocalPlayer::Is(other)) match->ReachNest();
    }
};

// A tune of its own for each seed: soft notes that wander up and down five tones, faster towards the end.
AudioClipRef MakeTune(unsigned seed, int notes, float beat) {
    constexpr int rate = 22050;
    std::vector<float> starts{0};
    for (int i = 0; i < notes; ++i) starts.push_back(starts.back() + beat * (1 - 0.45f * float(i) / float(notes)));
    auto clip = std::make_shared<AudioClip>();
    clip->name = "owl tune " + std::to_string(seed);
    clip->rate = rate;
    const auto count = size_t(starts.back() * rate);
    clip->MakeSamplesLater(count, [=] {
        constexpr float scale[] = {0, 3, 5, 7, 10};
        std::minstd_rand random(seed * 977 + 5);
        std::vector<float> sum(count);
        int step = 5;
        for (int i = 0; i < notes; ++i) {
            step = std::clamp(step + int(random() / 7 % 5) - 2, 0, 11);
            const float pitch = 233 * std::exp2((scale[step % 5] + 12 * float(step / 5)) / 12);
            const auto from = size_t(starts[size_t(i)] * rate);
            for (size_t k = from; k < count; ++k) {
                const float t = float(k - from) / rate, turn = 2 * std::numbers::pi_v<float> * pitch * t;
                if (t > 1.2f) break;
                sum[k] += std::min(t * 60, 1.0f) * std::exp(-4 * t) * (std::sin(turn) + 0.3f * std::sin(2 * turn));
            }
        }
        std::vector<int16_t> samples(count);
        for (size_t k = 0; k < count; ++k) samples[k] = int16_t(std::clamp(sum[k] * 0.35f, -1.0f, 1.0f) * 32000);
        return samples;
    });
    return clip;
}

AudioSource& AddSource(GameObject& owl, const char* name) {
    GameObject& object = GameObject::Create(name, &owl.GetTransform());
    return object.AddComponent<AudioSource>([](AudioSource& source) {
        source.playOnWake = false;
        source.volume = 0.8f;
    });
}

void BuildMeadow(Scene&) {
    GameObject& owl = GameObject::Create("Owl");
    owl.GetTransform().SetPosition({0, 0, 47});
    BuildModel("owl/keeper", owl);

    GameObject& nest = GameObject::Create("Nest");
    nest.SetLayer(Layer::IgnoreRaycast);
    nest.GetTransform().SetPosition({0, 1.5f, 39});
    nest.AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetTrigger(true);
        box.SetSize({44, 5, 8});
    });
    nest.AddComponent<Nest>();

    GameObject& hedge = GameObject::Create("Start Hedge");
    hedge.GetTransform().SetPosition({0, 0, -32});
    for (int i = -5; i <= 5; ++i) {
        GameObject& part = GameObject::Create("Part", &hedge.GetTransform());
        part.GetTransform().SetLocalPosition({4.0f * float(i), 0, 0});
        BuildModel("owl/hedge", part);
    }
    hedge.SetActive(false);

    if (!HasOwlInRoom()) return;
    GameObject::Create("Owl Match").AddComponent<OwlMatch>([&](OwlMatch& match) {
        match.startWall = hedge;
        match.head = Ref<Transform>(owl.GetTransform().FindChildByName("Head"));
        match.song = AddSource(owl, "Song");
        match.shot = AddSource(owl, "Shot");
        match.shot->clip = MakeSound("shot.rifle", 3);
        match.songs = {MakeTune(1, 16, 0.5f), MakeTune(2, 12, 0.42f), MakeTune(3, 20, 0.36f),
                       MakeTune(4, 9, 0.4f),  MakeTune(5, 15, 0.3f),  MakeTune(6, 8, 0.34f)};
    });
}

const SceneBuilder meadowBuilder(meadow, 700, "Owl", BuildMeadow);

// --- The screen ---

// The time that is left of each phase, and a lantern in the colour of the light.
class OwlScreen : public Component {
public:
    struct Clock {
        Ref<GameObject> panel;
        Ref<Text> time;
    };
    Clock preparation, run, building;
    Ref<Image> lantern;
    Ref<Text> word;
    Ref<GameObject> spawnButton;

    // The guide for beginners would point at buttons that come only later.
    void Start() override {
        if (auto* guide = FindComponent<Tutorial>(true)) guide->gameObject.SetActive(false);
    }
    void Update() override {
        const auto match = OwlMatch::Instance();
        if (!match) return;
        using Phase = OwlMatch::Phase;
        Show(preparation, match->Is(Phase::Preparation), match->TimeLeft());
        Show(run, match->Is(Phase::Run), match->TimeLeft());
        Show(building, match->Is(Phase::Building), match->TimeLeft());
        lantern->gameObject.SetActive(match->Is(Phase::Run));
        lantern->color = match->IsRed() ? Danger : *PaletteColor("green");
        word->SetText(match->IsRed() ? "STOP!" : "RUN!");
        if (spawnButton) spawnButton->SetActive(match->Is(Phase::Building));
        const auto* weapons = ChangeWeaponPanel::Instance();
        if (weapons && weapons->gravyGunButton && !IsRoomOf(GameMode::BuildBattle))
            weapons->gravyGunButton->gameObject.SetActive(match->Is(Phase::Building));
    }

private:
    static void Show(Clock& clock, bool on, double left) {
        clock.panel->SetActive(on);
        const int seconds = int(std::ceil(left));
        if (on) clock.time->SetText(Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
    }
};

OwlScreen::Clock AddClock(GameObject& parent, const char* name, const char* title, Color color) {
    auto& panel = Panel(parent, name, color);
    panel.isTarget = false;
    panel.GetRect().Pin(HudBuilder::top, {0, -34}, {230, 72});
    auto& heading = Label(panel.gameObject, "Title", title, 17, {0.5f, 1});
    heading.GetRect().Stretch(0, 0, 0, 6);
    heading.isTarget = false;
    auto& time = Label(panel.gameObject, "Time", "", 34);
    time.GetRect().Stretch(0, 0, 0, 20);
    time.isTarget = false;
    panel.gameObject.SetActive(false);
    return {panel.gameObject, time};
}

void BuildScreen(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen || !IsOwlPlayed()) return;
    GameObject& screen = *hud->mainPlayScreen;
    auto& area = Place(screen, "OwlScreen");
    area.Stretch();
    auto& lantern = Panel(area.gameObject, "Lantern", Danger);
    lantern.isTarget = false;
    lantern.GetRect().Pin(HudBuilder::top, {0, -112}, {150, 44});
    auto& word = Label(lantern.gameObject, "Text", "", 24);
    word.GetRect().Stretch();
    word.isTarget = false;
    const Transform* button = screen.GetTransform().FindChildByName("SpawnPanelButton");
    area.gameObject.AddComponent<OwlScreen>([&](OwlScreen& made) {
        made.preparation = AddClock(area.gameObject, "PrepareTimer", "The run begins in", PanelColor);
        made.run = AddClock(area.gameObject, "GameTimer", "Reach the owl's nest!", PanelColor);
        made.building = AddClock(area.gameObject, "BreakTimer", "Time to build", PanelColor);
        made.lantern = lantern;
        made.word = word;
        if (button) made.spawnButton = button->gameObject;
    });
}

const PlayLayer screen(395, "Owl Screen", BuildScreen);

}  // namespace

}  // namespace game
