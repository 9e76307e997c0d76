/*
 * Checks the order of component hooks, the copying and searching of object trees, calls by method
 * name, scene changes and transform arithmetic. Recorder writes its hooks into the shared `calls`
 * list, and TakeCalls hands that list over and empties it, so an expectation covers what happened
 * since the previous TakeCalls. Tests also call it just before the part they examine, to drop
 * entries from the set-up or an earlier test. The scene builders at file scope are found by name
 * when a test loads them.
 */
#include <gtest/gtest.h>

#include "support/TestWorld.h"

namespace game {
namespace {

std::vector<std::string> calls;

class Recorder : public Component {
public:
    void Wake() override { Note("wake"); }
    void OnEnable() override { Note("enable"); }
    void Start() override { Note("start"); }
    void PhysicsStep() override { Note("physics"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

private:
    void Note(const char* what) { calls.push_back(Name() + " " + what); }
};

using Calls = std::vector<std::string>;
Calls TakeCalls() { return std::exchange(calls, {}); }

TEST(LifeCycle, RunsTheHooksInOrder) {
    TestWorld world;
    TakeCalls();
    auto& parent = GameObject::Create("a");
    parent.SetActive(false);
    parent.AddComponent<Recorder>();
    // The child is created under an inactive parent, so it is inactive in the hierarchy as well
    // and its recorder stays silent.
    auto& child = GameObject::Create("b", &parent.GetTransform());
    auto& recorder = child.AddComponent<Recorder>();
    EXPECT_EQ(TakeCalls(), Calls{}) << "an object that was never active never wakes";

    // Wake runs through the whole tree before the first OnEnable, so a component's OnEnable finds
    // the others in the tree awake.
    parent.SetActive(true);
    EXPECT_EQ(TakeCalls(), (Calls{"a wake", "b wake", "a enable", "b enable"}));
    // A step of 0.02 s contains one physics step, whereas the step of 0 further down has none and
    // its list shows no physics calls.
    world.Step(0.02);
    EXPECT_EQ(TakeCalls(),
              (Calls{"a start", "b start", "a physics", "b physics", "a update", "b update", "a late", "b late"}));

    recorder.SetEnabled(false);
    world.Step(0.02);
    EXPECT_EQ(TakeCalls(), (Calls{"b disable", "a physics", "a update", "a late"}));

    Destroy(parent);
    EXPECT_TRUE(parent.IsDestroying());
    EXPECT_EQ(GameObject::Find("a"), &parent) << "it works on until the end of the frame";
    // The frame still updates "a" and destroys it afterwards. "b" gets no second disable call
    // because SetEnabled(false) has already caused one.
    world.Step(0);
    EXPECT_EQ(TakeCalls(), (Calls{"a update", "a late", "a disable", "a destroy", "b destroy"}));
    EXPECT_EQ(GameObject::Find("a"), nullptr);
}

class Holder : public Component {
public:
    Ref<GameObject> inside, outside;
    std::vector<Ref<Recorder>> list;
    Event<> happened;
    int number = 0;
};

TEST(LifeCycle, CopiesATreeWithItsReferences) {
    TestWorld world;
    auto& outside = GameObject::Create("outside");
    auto& original = GameObject::CreateTemplate("door");
    auto& holder = original.AddComponent<Holder>();
    auto& leaf = GameObject::Create("leaf", &original.GetTransform());
    auto& inner = GameObject::Create("hinge", &leaf.GetTransform());
    auto& second = GameObject::Create("second", &original.GetTransform());
    holder.inside = inner;
    holder.outside = outside;
    holder.list = {Ref<Recorder>(second.AddComponent<Recorder>())};
    holder.number = 7;
    holder.happened.Add([] { FAIL() << "subscribers are not copied"; });
    TakeCalls();

    auto& copy = Instantiate(original, {1, 2, 3}, Quaternion::Identity);
    EXPECT_EQ(copy.name, "door(Clone)");
    EXPECT_EQ(TakeCalls(), (Calls{"second wake", "second enable"})) << "awake before the call returns, started later";
    auto* copied = copy.GetComponent<Holder>();
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied->number, 7);
    // A reference into the copied tree is turned to the matching object of the copy, and one that
    // leads out of the tree keeps its target. The same turning is checked for a reference inside a
    // vector.
    EXPECT_EQ(copied->inside.Get(), &copy.GetTransform().Find("leaf/hinge")->gameObject);
    EXPECT_EQ(copied->outside.Get(), &outside);
    EXPECT_EQ(copied->list[0].Get(), copy.GetComponentInChildren<Recorder>());
    EXPECT_EQ(copy.GetTransform().Position(), Vector3(1, 2, 3));
    copied->happened.Raise();
    EXPECT_FALSE(original.ActiveInHierarchy());

    // A copy has to serve as an original too: its references must lead into the new tree and not
    // back into the first copy.
    auto& copyOfCopy = Instantiate(copy);
    EXPECT_EQ(copyOfCopy.GetComponent<Holder>()->inside.Get(),
              &copyOfCopy.GetTransform().Find("leaf/hinge")->gameObject);
}

class Thrower : public Component {
public:
    void Update() override { throw std::runtime_error("broken"); }
};

TEST(LifeCycle, AnExceptionEndsOnlyItsOwnCallback) {
    TestWorld world;
    world.ExpectExceptions(1);
    GameObject::Create("x").AddComponent<Thrower>();
    GameObject::Create("y").AddComponent<Recorder>();
    TakeCalls();
    world.Step(0);
    EXPECT_EQ(TakeCalls(), (Calls{"y start", "y update", "y late"}));
    EXPECT_TRUE(world.Logged(LogKind::Exception, "Thrower: broken"));
}

class Opener {
public:
    virtual ~Opener() = default;
    virtual int Open() = 0;
};
class Door : public Component, public Opener {
public:
    int Open() override { return opened += 1; }
    void OpenBy(float degrees) { angle = degrees; }
    // The CallInfo parameter is filled in by the call itself: a peer passes one argument, the int,
    // and Shut learns the sender from `info`.
    void Shut(int, const CallInfo& info) { shutBy = info.sender; }
    void Creak() {}
    // Extends the table of the base class. An entry without a Caller, like Open, can be called by
    // name locally but is refused to a peer, even to the owner. Anybody lets strangers in, and
    // Owner admits the owner but no stranger.
    static MethodTable Methods() {
        return Component::Methods().With(
            {{"Open", &Door::Open}, {"OpenBy", &Door::OpenBy, Caller::Anybody}, {"Shut", &Door::Shut, Caller::Owner}});
    }
    int opened = 0, shutBy = 0;
    float angle = 0;
};

TEST(LifeCycle, FindsTheFirstOfANameInATree) {
    TestWorld world;
    Transform& root = GameObject::Create("root").GetTransform();
    Transform& first = GameObject::Create("a", &root).GetTransform();
    Transform& second = GameObject::Create("b", &root).GetTransform();
    Transform& deep = GameObject::Create("hand", &first).GetTransform();
    GameObject::Create("hand", &second);
    // The hand under the first child is inactive and is found all the same, ahead of the active
    // one under the second child.
    deep.gameObject.SetActive(false);
    EXPECT_EQ(root.FindChildByName("hand"), &deep);
    EXPECT_EQ(root.FindChildByName("root"), &root);
    EXPECT_EQ(root.FindChildByName("root", false), nullptr);
    EXPECT_EQ(root.FindChildByName("foot"), nullptr);
}

TEST(LifeCycle, FindsComponentsByInterfaceTagAndPath) {
    TestWorld world;
    auto& house = GameObject::Create("house");
    auto& front = GameObject::Create("front", &house.GetTransform());
    auto& door = front.AddComponent<Door>();
    front.SetTag("Buildings");

    // Opener is the second base of Door, so its address within the object differs from that of the
    // Component. The search has to return the adjusted pointer.
    EXPECT_EQ(house.GetComponentInChildren<Opener>(), static_cast<Opener*>(&door));
    EXPECT_EQ(house.GetComponentInChildren<Recorder>(), nullptr);
    EXPECT_EQ(FindComponent<Opener>(), &door);
    EXPECT_EQ(GameObject::FindWithTag("Buildings"), &front);
    EXPECT_EQ(GameObject::Find("house/front"), &front);
    Ref<Opener> opener = &door;
    EXPECT_EQ(opener->Open(), 1);

    house.SetActive(false);
    EXPECT_EQ(FindComponent<Opener>(), nullptr);
    EXPECT_EQ(FindComponent<Opener>(true), &door);
    EXPECT_EQ(GameObject::FindWithTag("Buildings"), nullptr);

    Destroy(house);
    world.Step(0);
    EXPECT_FALSE(opener);
    EXPECT_THROW(opener->Open(), MissingObject);
}

TEST(LifeCycle, CallsMethodsByName) {
    TestWorld world;
    auto& door = GameObject::Create("door").AddComponent<Door>();
    EXPECT_TRUE(door.Call("Open"));
    EXPECT_TRUE(door.Call("OpenBy", 90)) << "a whole number serves as a float";
    EXPECT_EQ(door.angle, 90);
    EXPECT_FALSE(door.Call("OpenBy", "wide"));
    EXPECT_FALSE(door.Call("OpenBy", std::numeric_limits<float>::infinity()));
    EXPECT_FALSE(door.Call("Destroy"));

    // The first call comes after 0.5 s, then one each second: 0.5, 1.5 and 2.5 lie within 2.6 s.
    // With the direct call above that makes 4.
    door.CallRepeatedly("Open", 0.5f, 1);
    door.gameObject.SetActive(false);
    world.RunSeconds(2.6);
    EXPECT_EQ(door.opened, 4) << "delayed calls go on while the object is inactive";
    door.CancelCalls("Open");
    world.RunSeconds(2);
    EXPECT_EQ(door.opened, 4);
    door.CallLater(&Door::Open, 1);
    door.CallLater(&Door::Open, 3);
    world.RunSeconds(2);
    // The call due after 1 s has run and brought the count to 5. Cancelling by method pointer
    // removes the one due after 3 s.
    door.CancelCalls(&Door::Open);
    world.RunSeconds(2);
    EXPECT_EQ(door.opened, 5);
    EXPECT_EQ(CallName(&Door::Shut), "Shut");
    EXPECT_THROW(CallName(&Door::Creak), std::logic_error) << "its table lacks it";

    auto& methods = door.Type().methods;
    const CallInfo stranger{.sender = 3}, owner{.sender = 2, .fromOwner = true};
    EXPECT_EQ(methods.CallFromPeer(door, "Open", {}, owner), CallResult::NotAllowed);
    EXPECT_EQ(methods.CallFromPeer(door, "OpenBy", {1.5f}, stranger), CallResult::Called);
    EXPECT_EQ(methods.CallFromPeer(door, "Shut", {1}, stranger), CallResult::NotAllowed);
    EXPECT_EQ(methods.CallFromPeer(door, "Shut", {1}, owner), CallResult::Called);
    EXPECT_EQ(door.shutBy, 2);
}

const SceneBuilder meadow("TestMeadow", 1, "Grass", [](Scene&) {
    // This check runs whenever the meadow is built. It matters most when TestLayer, with its
    // player, was open just before.
    EXPECT_EQ(GameObject::Find("player"), nullptr) << "what it replaces goes first: there is no room for both";
    GameObject::Create("grass").AddComponent<Recorder>();
});
const SceneBuilder layer("TestLayer", 1, "Player",
                         [](Scene&) { GameObject::Create("player").AddComponent<Recorder>(); });

TEST(Scenes, LoadInOrderAndHoldTheirActivation) {
    TestWorld world;
    auto& kept = GameObject::Create("kept");
    kept.KeepAcrossScenes();
    auto meadowLoad = GetScenes().Load("Maps/TestMeadow.scene");
    auto layerLoad = GetScenes().Load("TestLayer", SceneMode::Added);
    // The loads are handled in order, so holding back the first also holds the added layer behind
    // it. Progress stays at 0.9 and nothing wakes.
    meadowLoad->allowActivation = false;
    TakeCalls();
    world.RunFrames(10);
    EXPECT_FLOAT_EQ(meadowLoad->Progress(), 0.9f);
    EXPECT_EQ(TakeCalls(), Calls{});

    meadowLoad->allowActivation = true;
    ASSERT_TRUE(world.RunUntil([&] { return layerLoad->IsDone(); }));
    EXPECT_EQ(GetScenes().Active().Name(), "TestMeadow");
    ASSERT_EQ(GetScenes().Loaded().size(), 2u);
    EXPECT_EQ(GetScenes().Loaded()[1]->Name(), "TestLayer");
    EXPECT_TRUE(GameObject::Find("grass") && GameObject::Find("player"));

    TakeCalls();
    GetScenes().LoadNow("TestMeadow");
    const Calls change = TakeCalls();
    // Two recorders disable and destroy, which makes four calls, and the new grass wakes and is
    // enabled, two more. "kept" has no recorder and adds none.
    ASSERT_EQ(change.size(), 6u);
    EXPECT_EQ(change.back(), "grass enable") << "the old scenes are gone before the new objects wake";
    EXPECT_EQ(GameObject::Find("player"), nullptr);
    EXPECT_EQ(GameObject::Find("kept"), &kept);
    EXPECT_TRUE(GetScenes().Load("Nowhere")->Done().HasFailed());
    world.ExpectExceptions(1);
}

const SceneBuilder cellar("TestCellar", 1, "Lamp", [](Scene&) {
    GameObject& lamp = GameObject::Create("lamp");
    // Marked as kept while its scene is still being built and before the recorder is added. It
    // must still wake once and survive the next load.
    lamp.KeepAcrossScenes();
    lamp.AddComponent<Recorder>();
});

TEST(Scenes, LeaveWhatWasKeptWhileTheyWereBuilt) {
    TestWorld world;
    TakeCalls();
    GetScenes().LoadNow("TestCellar");
    EXPECT_EQ(TakeCalls(), (Calls{"lamp wake", "lamp enable"}));
    GetScenes().LoadNow("TestMeadow");
    EXPECT_TRUE(GameObject::Find("lamp"));
}

TEST(Transforms, KeepTheWorldPoseUnderANewParent) {
    TestWorld world;
    auto& parent = GameObject::Create("parent").GetTransform();
    parent.SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    parent.SetLocalScale({2, 2, 2});
    auto& child = GameObject::Create("child").GetTransform();
    child.SetPose({10, 0, -4}, Quaternion::Euler(0, 45, 0));
    child.SetParent(&parent);
    EXPECT_EQ(child.Position(), Vector3(10, 0, -4));
    // The child lies 4 units along -z from the parent. A turn of 90 degrees about y maps the
    // parent's x axis to -z, so that is 4 along local x, and the scale of 2 halves it to 2.
    EXPECT_EQ(child.LocalPosition(), Vector3(2, 0, 0));
    EXPECT_NEAR(child.EulerAngles().y, 45, 1e-3);
    EXPECT_EQ(child.LossyScale(), Vector3::One);
    parent.SetPosition({0, 1, 0});
    EXPECT_EQ(child.Position(), Vector3(0, 1, -4));
    EXPECT_THROW(parent.SetParent(&child), std::invalid_argument);
    // With false the local values are kept instead of the world pose, so the local position (2, 0,
    // 0) becomes the world position.
    child.SetParent(nullptr, false);
    EXPECT_EQ(child.Position(), Vector3(2, 0, 0));
}

}  // namespace
}  // namespace game
