// Lets some characters of the catalogue sing.
#include "modes/party/MusicFigure.h"

#include <algorithm>
#include <cmath>

#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/GameStatus.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "modes/party/Roviro.h"
#include "scene/RoviroModel.h"

namespace game::Code::Logic::DedevuzMod {

const MusicFigure* MusicFigure::Find(GameObjectType type) {
    using enum GameObjectType;
    constexpr RoviroType Good = RoviroType::Good, Evil = RoviroType::Evil;
    static constexpr MusicFigure figures[] = {
        {DedevuzGray, Good, "kick"},        {DedevuzGreen, Good, "shaker"},    {DedevuzOrange, Good, "clap"},
        {DedevuzFunBot, Good, "pluck"},     {DedevuzGold, Good, "bells"},      {DedevuzPink, Good, "doo"},
        {DedevuzPurple, Good, "bass"},      {DedevuzRed, Good, "beep"},        {DedevuzSky, Good, "aah"},
        {DedevuzYellow, Good, "whistle"},   {DedevuzEvilBlack, Evil, "thump"}, {DedevuzEvilBlue, Evil, "organ"},
        {DedevuzEvilBrown, Evil, "chain"},  {DedevuzEvilGreen, Evil, "growl"}, {DedevuzEvilLime, Evil, "saw"},
        {DedevuzEvilPink, Evil, "whisper"}, {DedevuzEvilPurple, Evil, "wail"}, {DedevuzEvilRed, Evil, "chant"},
    };
    const auto* found = std::ranges::find(figures, type, &MusicFigure::type);
    return found == std::end(figures) ? nullptr : found;
}

namespace {

// Starts the music at the place in the song that the other figures have reached, the same on all devices.
class InTime : public Component {
public:
    void OnEnable() override {
        auto* music = GetComponent<AudioSource>();
        const double now = GameStatus::IsOnline() ? Realtime().ServerTime() : Time().RealNow();
        music->Play();
        music->SetTime(float(std::fmod(now, music->clip->Length())));
    }
};

// A pose that sways to the beat with open arms, and throws the head back on each long note.
HumanPose Singing(float time) {
    using enum HumanBone;
    const auto wave = [=](float times) { return std::sin(time * times * 2 * Pi); };
    HumanPose pose = HumanoidPoses::At(HumanMove::Idle, 0);
    const float beat = wave(2), bounce = std::abs(wave(2));
    pose.hips.y -= 0.05f * bounce;
    pose[Hips] = Quaternion::Euler(0, 10 * wave(1), 3 * beat);
    pose[Chest] = Quaternion::Euler(-6, -14 * wave(1), -6 * beat);
    pose[Head] = Quaternion::Euler(-10 - 8 * bounce, 0, 7 * beat);
    pose[LeftUpperArm] = Quaternion::Euler(-35, 0, -52 - 16 * beat);
    pose[RightUpperArm] = Quaternion::Euler(-35, 0, 52 - 16 * beat);
    pose[LeftLowerArm] = pose[RightLowerArm] = Quaternion::Euler(-50 - 10 * bounce, 0, 0);
    return pose;
}

AnimatorControllerRef SingingAnimator() {
    static const AnimatorControllerRef shared = [] {
        auto clip = std::make_shared<AnimationClip>("IdleSing", 2.0f, true);  // seconds: a bar of the song
        clip->Body(Singing);
        auto controller = std::make_shared<AnimatorController>();
        controller->Layer("Base Layer").State("IdleSing", clip);
        return controller;
    }();
    return shared;
}

// Moves everything visible of the character below a child of its own, which can be separated from it.
GameObject& TakeOutModel(GameObject& root) {
    GameObject& model = root.AddChild("Model");
    model.SetLayer(Layer::Ragdoll);
    if (auto* skin = root.GetComponentInChildren<SkinnedMeshRenderer>(true)) {
        for (const auto& bone : skin->bones)
            if (bone && bone->Parent() == &root.GetTransform()) bone->SetParent(&model.GetTransform());
        skin->transform.SetParent(&model.GetTransform());
    }
    return model;
}

void LetSing(GameObjectType type, const CatalogueRow&, GameObject& root) {
    const MusicFigure* sings = MusicFigure::Find(type);
    if (!sings) return;
    GameObject& model = TakeOutModel(root);
    model.AddComponent<RoviroModel>();
    if (const auto* body = root.GetComponent<CapsuleCollider>())
        model.AddComponent<CapsuleCollider>([&](CapsuleCollider& solid) {
            solid.SetHeight(body->Height());
            solid.SetRadius(body->Radius());
            solid.SetCenter(body->Center());
            solid.SetEnabled(false);
        });
    model.AddComponent<Animator>([](Animator& animator) {
        animator.SetController(SingingAnimator());
        animator.SetEnabled(false);
    });

    GameObject& music = model.AddChild("Music", {0, 1.2f, 0});
    music.SetActive(false);
    AddPlacedSound(music, {.clip = MakeSound(std::string("song.") + sings->part),
                           .playOnWake = false,
                           .loop = true,
                           .volume = 0.5f,
                           .minDistance = 8,
                           .maxDistance = 60});
    music.AddComponent<InTime>();
    BuildEffect("notes", music.AddChild("Notes"));

    auto& figure = root.AddComponent<Roviro>();
    figure._type = sings->kind;
    figure._model = model;
    figure._musicSource = music;
    figure._gravyObject = root.GetComponent<InteractableGravyObject>();
}

const ArchetypePart singing("humanoid", 950, LetSing);

}  // namespace

}  // namespace game::Code::Logic::DedevuzMod
