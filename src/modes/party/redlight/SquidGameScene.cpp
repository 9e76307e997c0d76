// The map of red and green light: a hedge before the start, and at the far end the doll, an owl, with its songs.
// Without a room the game isn't played, and the meadow is only a place to build.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "modes/RoomModeRules.h"
#include "modes/party/redlight/SquidGameHandler_GreenRedLightRoom.h"
#include "modes/party/redlight/SquidGameRoomHelper.h"

namespace game {

namespace {

// Players may place and build things only in the break.
class SquidGameRules : public ModeRules {
public:
    bool IsPlayed() const override { return SquidGameRoomHelper::IsSquidGameMode(); }
    bool MayPlace(Vector3, Asks) const override { return IsTimeToBuild(); }
    bool MayBuild(Vector3, const GameObject*, std::optional<Quaternion>, Asks) const override {
        return IsTimeToBuild();
    }

    // Players start without weapons, but may keep those that they find.
    bool IsBareHanded() const override { return !IsRoomOf(GameMode::BuildBattle); }

    // Nobody can be hurt while all wait behind the hedge.
    bool HasTruce() const override {
        const auto handler = SquidGameHandler_GreenRedLightRoom::Instance();
        return handler && handler->Is(GreenRedLightGameState::Preparation);
    }

private:
    static bool IsTimeToBuild() {
        const auto handler = SquidGameHandler_GreenRedLightRoom::Instance();
        return !handler || handler->Is(GreenRedLightGameState::Break);
    }
};

const ModeRules::Registration<SquidGameRules> rules;

// --- The map ---

// Makes a tune from a seed: soft notes that wander up and down a scale of five tones, faster towards the end.
AudioClipRef MakeTune(unsigned seed, int notes, float beat) {
    constexpr int rate = 22050;
    std::vector<float> starts{0};
    for (int i = 0; i < notes; ++i) starts.push_back(starts.back() + beat * (1 - 0.45f * float(i) / float(notes)));
    auto clip = std::make_shared<AudioClip>();
    clip->name = "doll song " + std::to_string(seed);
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

AudioSource& AddSource(GameObject& doll, const char* name) {
    GameObject& object = doll.AddChild(name);
    return object.AddComponent<AudioSource>([](AudioSource& source) {
        source.playOnWake = false;
        source.volume = 0.8f;
    });
}

// Adds invisible walls on the hedges round the waiting players, so that nobody flies over them with a jetpack.
void AddPen(GameObject& wall) {
    constexpr float height = 40, front = 0, back = -20, side = 22;  // metres from the start wall, which faces north
    constexpr float thick = 1.3f;  // thick enough that nobody can stand on a hedge beside it
    GameObject& pen = wall.AddChild("Pen");
    pen.SetLayer(Layer::IgnoreRaycast);
    const auto add = [&](Vector3 center, Vector3 size) {
        pen.AddComponent<BoxCollider>([&](BoxCollider& box) {
            box.SetCenter(center);
            box.SetSize(size);
        });
    };
    for (const float z : {front, back}) add({0, height / 2, z}, {2 * side + thick, height, thick});
    for (const float x : {-side, side}) add({x, height / 2, (front + back) / 2}, {thick, height, front - back + thick});
    add({0, height, (front + back) / 2}, {2 * side + thick, thick, front - back + thick});
}

void BuildField(Scene&) {
    GameObject& doll = GameObject::Create("Doll");
    doll.GetTransform().SetPosition({0, 0, 47});
    BuildModel("owl/keeper", doll);

    GameObject& finish = GameObject::Create("Finish");
    finish.SetLayer(Layer::IgnoreRaycast);
    finish.GetTransform().SetPosition({0, 1.5f, 39});
    finish.AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetTrigger(true);
        box.SetSize({44, 5, 8});
    });

    GameObject& wall = GameObject::Create("Start Wall");
    wall.GetTransform().SetPosition({0, 0, -32});
    for (int i = -5; i <= 5; ++i) {
        GameObject& part = wall.AddChild("Part", {4.0f * float(i), 0, 0});
        BuildModel("owl/hedge", part);
    }
    AddPen(wall);
    wall.SetActive(false);

    if (!SquidGameHandler_GreenRedLightRoom::IsGameAvailable()) return;
    using Handler = SquidGameHandler_GreenRedLightRoom;
    GameObject::Create("SquidGameHandler").AddComponent<Handler>([&](Handler& handler) {
        handler._startWall = wall;
        handler._playerTrigger = finish.AddComponent<PlayerColliderTrigger>();
        handler._doll = doll.AddComponent<RedGreenLightDoll>();
        handler._doll->_headTransform = Ref<Transform>(doll.GetTransform().FindChildByName("Head"));
        handler._dollSong = AddSource(doll, "Song");
        for (unsigned i = 1; i <= 3; ++i) {
            AudioSource& shot = AddSource(doll, "Shot");
            shot.clip = MakeSound("shot.rifle", i);
            shot.gameObject.SetActive(false);
            handler._shotSounds.emplace_back(shot);
        }
        handler._songClips = doll.AddComponent<AudioClipStorage>();
        handler._songClips->_clips = {MakeTune(1, 16, 0.5f), MakeTune(2, 12, 0.42f), MakeTune(3, 20, 0.36f),
                                      MakeTune(4, 9, 0.4f),  MakeTune(5, 15, 0.3f),  MakeTune(6, 8, 0.34f)};
    });
}

const SceneBuilder builder("SquidGame", 700, "Red And Green Light", BuildField);

}  // namespace

}  // namespace game
