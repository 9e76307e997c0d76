#include "engine/anim/Animator.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/anim/ClipPlayer.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// Logs the calls that clips make at certain moments.
class Fighter : public Component {
public:
    std::string log;
    std::function<void()> onStrike;

    void Strike(int damage) {
        log += "strike" + std::to_string(damage) + " ";
        if (onStrike) onStrike();
    }
    void Step() { log += "step "; }

    static MethodTable Methods() {
        return Component::Methods().With({{"Strike", &Fighter::Strike}, {"Step", &Fighter::Step}});
    }
};

AnimationClipRef Clip(std::string name, float length, bool loops, std::vector<AnimationEvent> events = {}) {
    auto clip = std::make_shared<AnimationClip>(std::move(name), length, loops);
    for (auto& event : events) clip->Call(event.time, event.method, event.value);
    return clip;
}

// Three states: idle, a walk with two steps a second, and a blow of one second, which strikes at 0.3 s and returns to
// idle at 0.9 s.
std::shared_ptr<AnimatorController> MakeController() {
    auto controller = std::make_shared<AnimatorController>();
    controller->Trigger("Fight").Trigger("Idle").Bool("walking").Float("Blend").Float("Pace", 1);
    auto& base = controller->Layer("Base Layer");
    base.State("Idle", Clip("idle", 1, true)).To("Move.Walk").When("walking").Fade(0.2f);
    base.State("Move.Walk", Clip("walk", 1, true, {{0, "Step", {}}, {0.5f, "Step", {}}})).SpeedFrom("Pace");
    base.State("Fight", Clip("fight", 1, false, {{0.3f, "Strike", 7}})).To("Idle").After(0.9f).Fade(0.2f);
    base.FromAny("Fight").When("Fight").Fade(0.1f);
    base.FromAny("Idle").When("Idle").Fade(0.1f);
    return controller;
}

struct Stage {
    TestWorld world;
    Animator& animator;
    Fighter& fighter;

    explicit Stage(AnimatorControllerRef controller = MakeController())
        : animator(GameObject::Create("actor").AddComponent<Animator>()),
          fighter(animator.gameObject.AddComponent<Fighter>()) {
        animator.SetController(std::move(controller));
        world.Step(0);
    }
    std::string Take() { return std::exchange(fighter.log, {}); }
};

constexpr double frames[] = {1.0 / 144, 1.0 / 60, 0.07, 0.31};

TEST(Animator, StrikesOnceABlowAtAnyFrameRate) {
    for (const double frame : frames) {
        Stage stage;
        stage.animator.SetTrigger("Fight");
        for (double time = 0; time < 2; time += frame) stage.world.Step(frame);
        EXPECT_EQ(stage.Take(), "strike7 ") << frame;
        EXPECT_TRUE(stage.animator.CurrentState().Is("Idle")) << frame;
        EXPECT_FALSE(stage.animator.GetBool("Fight")) << "the trigger is used up";
    }
}

TEST(Animator, CountsEveryStepOfALoop) {
    for (const double frame : frames) {
        Stage stage;
        stage.animator.Play("Walk");
        stage.animator.SetFloat("Pace", 2);
        double time = 0;
        while (time < 5.1) stage.world.Step(frame), time += frame;
        stage.animator.SetFloat("Pace", 0.5f);  // changes the speed in the middle of a loop
        const double rounds = time * 2;
        while (time < 9) stage.world.Step(frame), time += frame;
        const double all = rounds + (time - rounds / 2) * 0.5;
        const std::string log = stage.Take();
        EXPECT_EQ(std::count(log.begin(), log.end(), ' '), int(std::floor(all * 2 + 1e-4)) + 1) << frame;
    }
}

TEST(Animator, KeepsTheMomentsOfBothSidesOfAFade) {
    for (const double frame : frames) {
        Stage stage;
        stage.animator.Play("Fight", 0, 0.25f);
        // The fade takes 0.4 of the walk's length, so that the blow at 0.3 s still lands.
        stage.animator.CrossFade("Walk", 0.4f);
        for (double time = 0; time < 0.45; time += frame) stage.world.Step(frame);
        const std::string log = stage.Take();
        EXPECT_EQ(log.find("strike"), log.rfind("strike")) << frame;
        EXPECT_NE(log.find("strike7"), std::string::npos) << frame;
        EXPECT_NE(log.find("step"), std::string::npos) << frame;

        // A blow that begins while another one still fades out: both strike.
        stage.animator.Play("Fight");
        stage.animator.Advance(0.2f);
        stage.animator.CrossFadeSeconds("Fight", 0.2f);
        stage.animator.Advance(0.35f);
        EXPECT_EQ(stage.Take(), "strike7 strike7 ");
    }
}

TEST(Animator, AMomentMayChangeEverything) {
    Stage stage;
    stage.fighter.onStrike = [&] { stage.animator.SetEnabled(false); };
    stage.animator.Play("Fight");
    stage.world.Step(0.3);
    stage.world.Step(0.3);
    EXPECT_EQ(stage.Take(), "strike7 ");
    EXPECT_NEAR(stage.animator.CurrentState().normalizedTime, 0.3f, 1e-3f) << "it stands still at the blow";
    stage.animator.SetEnabled(true);
    stage.world.RunFrames(3, 0.3);
    EXPECT_EQ(stage.Take(), "") << "the blow is not repeated";

    stage.fighter.onStrike = [&] { stage.animator.SetController(MakeController()); };
    stage.animator.Play("Fight");
    stage.world.RunFrames(3, 0.2);
    EXPECT_TRUE(stage.animator.CurrentState().Is("Idle"));
    stage.fighter.onStrike = [&] { DestroyNow(stage.fighter.gameObject); };
    stage.animator.Play("Fight");
    stage.world.RunFrames(3, 0.2);
}

TEST(Animator, FindsStatesByEachOfTheirNames) {
    Stage stage;
    for (const char* name : {"Walk", "Move.Walk", "Base Layer.Move.Walk"}) {
        stage.animator.Play("Idle");
        stage.animator.Play(AnimatorName(name).hash, 0, 0.25f);
        EXPECT_TRUE(stage.animator.CurrentState().Is(name));
        EXPECT_FLOAT_EQ(stage.animator.CurrentState().normalizedTime, 0.25f);
    }
    stage.animator.Play("Dance");
    stage.animator.SetTrigger("Dance");
    EXPECT_TRUE(stage.animator.CurrentState().Is("Walk")) << "unknown names change nothing";
    EXPECT_FALSE(stage.animator.HasParameter("Dance"));
    EXPECT_EQ(stage.animator.Parameters().size(), 5u);
    EXPECT_EQ(stage.animator.LayerIndex("Base Layer"), 0);
    EXPECT_EQ(stage.animator.LayerIndex("Arms"), -1);
}

TEST(Animator, TakesTransitionsWhenTheirConditionsHold) {
    Stage stage;
    stage.animator.SetTrigger("Fight");
    stage.animator.SetTrigger("Idle");
    stage.animator.ResetAllTriggers();
    stage.world.RunFrames(2);
    EXPECT_TRUE(stage.animator.CurrentState().Is("Idle"));
    stage.animator.SetTrigger("Idle");  // the actor is idle already, so this trigger must not end the blow that follows
    stage.world.RunFrames(1, 0.05);
    stage.animator.SetTrigger("Fight");
    stage.world.RunFrames(2, 0.05);
    EXPECT_TRUE(stage.animator.CurrentState().Is("Fight"));
    stage.animator.Play("Idle");

    stage.animator.SetBool("walking", true);
    stage.world.RunFrames(1, 0.05);
    EXPECT_TRUE(stage.animator.CurrentState().Is("Walk"));
    EXPECT_TRUE(stage.animator.IsFading());
    stage.world.RunFrames(4, 0.05);
    EXPECT_FALSE(stage.animator.IsFading());

    stage.animator.SetFloat("Blend", 1, 0.1f, 0.05f);
    EXPECT_GT(stage.animator.GetFloat("Blend"), 0.2f);
    EXPECT_LT(stage.animator.GetFloat("Blend"), 0.8f);

    stage.animator.gameObject.SetActive(false);
    EXPECT_FALSE(stage.animator.GetBool("walking"));
    stage.animator.gameObject.SetActive(true);
    EXPECT_TRUE(stage.animator.CurrentState().Is("Idle")) << "it begins again";
}

std::string scriptLog;
class Note : public StateScript {
public:
    std::string name;
    int visits = 0;
    void OnEnter(Animator& animator, const AnimatorStateInfo& state, int) override {
        scriptLog += "+" + name + std::to_string(++visits) + (state.Is("Empty") ? "" : "!") + " ";
        if (name == "b") animator.SetTrigger("on");  // leaves the state in the moment in which it is entered
    }
    void OnExit(Animator&, const AnimatorStateInfo&, int) override { scriptLog += "-" + name + " "; }
};

TEST(Animator, RunsTheScriptsOfItsStates) {
    scriptLog.clear();
    auto controller = std::make_shared<AnimatorController>();
    controller->Trigger("on");
    auto& layer = controller->Layer("Base Layer");
    for (const char* name : {"a", "b", "c"}) {
        auto& state = layer.State(std::string(name) + ".Empty");
        state.Script<Note>([=](Note& note) { note.name = name; });
    }
    layer.states[0].To("b.Empty").When("on").Fade(0);
    layer.states[1].To("c.Empty").When("on").Fade(0.5f);
    Stage stage(controller);
    stage.animator.SetTrigger("on");
    stage.world.Step(0.1);
    EXPECT_EQ(scriptLog, "+a1 -a +b1 -b +c1 ");
    stage.animator.Play("a.Empty");
    EXPECT_EQ(scriptLog, "+a1 -a +b1 -b +c1 -c +a2 ");
}

// --- Poses ---

AnimationClipRef Turning(float degrees, float length = 1) {
    auto clip = std::make_shared<AnimationClip>("turn", length, true);
    clip->Turn("arm", [=](float) { return Vector3(0, degrees, 0); });
    return clip;
}

TEST(Animator, BlendsByFadesParametersAndLayers) {
    auto controller = std::make_shared<AnimatorController>();
    controller->Float("Blend");
    auto& base = controller->Layer("Base");
    base.State("Mixed").Blend("Blend", {{Turning(0), 0}, {Turning(40, 3), 1}});
    base.State("Far", Turning(80));
    auto& over = controller->Layer("Over", 0);
    over.State("Nothing");
    over.State("Back", Turning(-20));

    TestWorld world;
    auto& object = GameObject::Create("thing");
    auto& arm = GameObject::Create("arm", &object.GetTransform()).GetTransform();
    arm.SetLocalEulerAngles({0, 10, 0});  // pose at rest
    auto& animator = object.AddComponent<Animator>();
    animator.SetController(controller);
    const auto yaw = [&] { return arm.LocalEulerAngles().y; };
    world.Step(0);
    EXPECT_NEAR(yaw(), 10, 0.01f);
    animator.SetFloat("Blend", 0.5f);
    EXPECT_FLOAT_EQ(animator.CurrentState().length, 1.5f);
    world.Step(0.1);
    EXPECT_NEAR(yaw(), 30, 0.5f);
    animator.CrossFadeSeconds("Far", 0.4f);
    world.Step(0.2);
    EXPECT_NEAR(yaw(), 60, 1);
    world.Step(0.3);
    EXPECT_NEAR(yaw(), 90, 0.01f);
    animator.SetLayerWeight(1, 0.5f);
    world.Step(0.1);
    EXPECT_NEAR(yaw(), 90, 0.01f) << "a state without a clip leaves the layers below alone";
    animator.Play("Back");
    world.Step(0.1);
    EXPECT_NEAR(yaw(), 40, 1);

    // A copy made while the arm moves still knows the arm's pose at rest.
    auto& copy = Instantiate(object, {}, {});
    world.Step(0.1);
    EXPECT_NEAR(copy.GetTransform().Child(0).LocalEulerAngles().y, 10, 0.01f);
}

class Panel : public Component {
public:
    float alpha = 0.3f;
};

TEST(Animator, SetsPropertiesAndParameters) {
    const auto fade = [](const char* name, float from, float to) {
        auto clip = std::make_shared<AnimationClip>(name, 0.5f);
        clip->Set(
            "panel", "alpha", [=](float t) { return from + (to - from) * t; },
            [](GameObject& object, float value) { object.GetComponent<Panel>()->alpha = value; });
        clip->SetParameter("Open", [=](float t) { return from + (to - from) * t; });
        return clip;
    };
    auto controller = std::make_shared<AnimatorController>();
    controller->Float("Open");
    auto& base = controller->Layer("Base");
    base.State("Rest");
    base.State("In", fade("in", 0, 1));
    base.State("Out", fade("out", 1, 0));

    TestWorld world;
    auto& object = GameObject::Create("screen");
    auto& panel = GameObject::Create("panel", &object.GetTransform()).AddComponent<Panel>();
    auto& animator = object.AddComponent<Animator>();
    animator.SetController(controller);
    animator.realTime = true;
    world.Time().SetScale(0);
    world.RunFrames(3, 0.1);
    EXPECT_FLOAT_EQ(panel.alpha, 0.3f) << "nothing plays that knows it";
    animator.Play("In");
    world.RunFrames(1, 0.25);
    EXPECT_FLOAT_EQ(panel.alpha, 0.5f);
    EXPECT_FLOAT_EQ(animator.GetFloat("Open"), 0.5f);
    world.RunFrames(2, 0.25);
    EXPECT_FLOAT_EQ(panel.alpha, 1);
}

TEST(Animator, HandsOverTheWayOfTheWholeObject) {
    auto walk = std::make_shared<AnimationClip>("walk", 1, true);
    walk->rootVelocity = {0, 0, 2};
    walk->rootTurn = 90;
    auto controller = std::make_shared<AnimatorController>();
    controller->Layer("Base").State("Walk", walk).Speed(0.5f);
    Stage stage(controller);
    stage.animator.transform.SetEulerAngles({0, 90, 0});
    Vector3 way;
    stage.animator.OnRootMotion.Add([&] { way += stage.animator.DeltaPosition(); });
    stage.world.RunFrames(10, 0.1);
    EXPECT_TRUE((way - Vector3(1, 0, 0)).Length() < 1e-4f);
    EXPECT_NEAR(stage.animator.DeltaRotation().EulerAngles().y, 4.5f, 1e-3f);
    EXPECT_EQ(stage.animator.transform.Position(), Vector3::Zero) << "nobody moved it";
}

// --- People ---

Transform& MakePerson(float height) {
    auto& person = GameObject::Create("person").GetTransform();
    std::array<Transform*, HumanBoneCount> bones;
    for (int i = 0; i < HumanBoneCount; ++i) {
        Transform* parent = i == 0 ? &person : bones[int(HumanBones[i].parent)];
        bones[i] = &GameObject::Create(std::string(HumanBones[i].name), parent).GetTransform();
        bones[i]->SetLocalPosition(HumanBones[i].position * (height / 1.9f));
    }
    return person;
}

TEST(Animator, PosesPeopleOfAnySize) {
    auto controller = std::make_shared<AnimatorController>();
    auto bow = std::make_shared<AnimationClip>("bow", 1, true);
    bow->Body([](float) {
        HumanPose pose;
        pose[HumanBone::Spine] = Quaternion::Euler(90, 0, 0);
        pose[HumanBone::LeftUpperArm] = Quaternion::Euler(0, 0, -90);
        pose.hips = {0, -0.4f, 0};
        return pose;
    });
    auto wave = std::make_shared<AnimationClip>("wave", 1, true);
    wave->Body([](float) {
        HumanPose pose;
        pose[HumanBone::RightUpperArm] = Quaternion::Euler(0, 0, 180);
        pose[HumanBone::Spine] = Quaternion::Euler(0, 50, 0);
        return pose;
    });
    controller->Layer("Base").State("Bow", bow);
    controller->Layer("Arm", 1, RightArm).State("Wave", wave);

    TestWorld world;
    Transform& person = MakePerson(3.8f);
    auto& animator = person.gameObject.AddComponent<Animator>();
    animator.SetController(controller);
    world.RunFrames(2);
    using enum HumanBone;
    EXPECT_NEAR(animator.GetBone(Hips)->Position().y, 0.8f, 1e-4f);
    EXPECT_NEAR(animator.GetBone(Head)->Position().z, 2 * (0.16f + 0.29f + 0.075f), 1e-3f);
    const auto turnedBy = [&](HumanBone bone, Quaternion turn) {
        return Quaternion::Angle(animator.GetBone(bone)->LocalRotation(), turn) < 0.1f;
    };
    EXPECT_TRUE(turnedBy(RightUpperArm, Quaternion::Euler(0, 0, 180))) << "from the layer";
    EXPECT_TRUE(turnedBy(Spine, Quaternion::Euler(90, 0, 0))) << "not the layer's part of the body";
    EXPECT_EQ(animator.GetBone(LeftHand)->Name(), "LeftHand");
}

// A person who hangs on balloons in a saved map falls over before the first frame after the load.
TEST(Animator, KnowsTheBodyAtRestOfWhoFallsAtOnce) {
    auto controller = std::make_shared<AnimatorController>();
    auto stand = std::make_shared<AnimationClip>("stand", 1, true);
    stand->Body([](float) { return HumanPose(); });
    controller->Layer("Base").State("Stand", stand);

    TestWorld world;
    Transform& person = MakePerson(1.9f);
    auto& animator = person.gameObject.AddComponent<Animator>();
    animator.SetController(controller);
    Transform& hips = *person.FindChildByName("Hips");
    const Vector3 standing = hips.Position();
    animator.SetEnabled(false);
    hips.SetPosition({2, -3, 0});
    animator.SetEnabled(true);
    world.RunFrames(2);
    EXPECT_LT(Vector3::Distance(hips.Position(), standing), 1e-3f) << "the body lies below the ground for good";
}

TEST(Animator, ReachesForItsTargets) {
    auto controller = std::make_shared<AnimatorController>();
    auto stand = std::make_shared<AnimationClip>("stand", 1, true);
    stand->Body([](float) { return HumanPose(); });
    controller->Layer("Base").State("Stand", stand);
    TestWorld world;
    Transform& person = MakePerson(1.9f);
    person.SetPose({3, 0, 3}, Quaternion::Euler(0, 90, 0));
    auto& animator = person.gameObject.AddComponent<Animator>();
    animator.SetController(controller);

    const Vector3 grip = person.TransformPoint({0.1f, 1.2f, 0.35f});
    animator.OnPosed.Add([&] {
        animator.rightHand.position = grip;
        animator.rightHand.rotation = person.Rotation();
        animator.rightHand.positionWeight = animator.rightHand.rotationWeight = 1;
    });
    animator.leftFoot.position = person.TransformPoint({-0.12f, 0.35f, 0.1f});
    animator.leftFoot.positionWeight = 1;
    animator.look = {person.TransformPoint({5, 1.45f, 5}), 1, 0, 1};
    world.RunFrames(2);

    using enum HumanBone;
    EXPECT_LT(Vector3::Distance(animator.GetBone(RightHand)->Position(), grip), 2e-3f);
    EXPECT_GT(Vector3::Dot(-animator.GetBone(RightHand)->Up(), person.Forward()), 0.999f) << "fingers forward";
    EXPECT_LT(Vector3::Distance(animator.GetBone(LeftFoot)->Position(), animator.leftFoot.position), 2e-3f);
    EXPECT_GT(person.InverseTransformPoint(animator.GetBone(LeftLowerLeg)->Position()).z, 0.1f) << "knees bend forward";
    EXPECT_LT(animator.GetBone(RightLowerArm)->Position().y, 1.15f) << "elbows hang";
    EXPECT_NEAR(Vector3::Angle(animator.GetBone(Head)->Forward(), person.Forward()), 45, 2);

    // Out of reach: the arm is stretched towards it.
    animator.rightHand.position = person.TransformPoint({0.5f, 1, 50});
    animator.OnPosed.Clear();
    world.RunFrames(1);
    EXPECT_GT(person.InverseTransformPoint(animator.GetBone(RightHand)->Position()).z, 0.4f);
}

TEST(ClipPlayer, PlaysSingleClips) {
    TestWorld world;
    auto& object = GameObject::Create("gun");
    auto& slide = GameObject::Create("slide", &object.GetTransform()).GetTransform();
    auto& fighter = object.AddComponent<Fighter>();
    auto shot = std::make_shared<AnimationClip>("shot", 0.4f);
    shot->Move("slide", [](float t) { return Vector3(0, 0, -0.1f * t); }).Call(0.2f, "Strike", 3).Call(0.4f, "Step");
    auto& player = object.AddComponent<ClipPlayer>();
    player.clips = {shot};
    EXPECT_EQ(player.Play("reload"), 0);
    EXPECT_FLOAT_EQ(player.Play("shot", 2), 0.2f);
    world.Step(0.1);
    EXPECT_NEAR(slide.LocalPosition().z, -0.05f, 1e-5f);
    EXPECT_EQ(fighter.log, "strike3 ");
    EXPECT_TRUE(player.IsPlaying("shot"));
    world.Step(0.25);
    EXPECT_NEAR(slide.LocalPosition().z, -0.1f, 1e-5f);
    EXPECT_EQ(fighter.log, "strike3 step ");
    EXPECT_FALSE(player.IsPlaying());
}

}  // namespace
}  // namespace game
