/*
 * Destroys objects, components, scenes and worlds at awkward moments: inside hooks, while a tree
 * is copied, in a routine's wait condition, during a task and while an event is raised. Actor runs
 * the function that a test has put into one of its slots and appends a letter to `calls` for the
 * hook. DestroyNow takes effect at once, but the destructor runs later, so tests take another step
 * before they read what onDelete has saved.
 */
#include <gtest/gtest.h>

#include <functional>

#include "support/TestWorld.h"

namespace game {
namespace {

// Does what the test wants in one of its hooks, and notes which hooks were called. Copies do nothing.
class Actor : public Component {
public:
    std::function<void(Actor&)> onCopy, onWake, onEnable, onUpdate, onDisable, onDestroy, onLayer, onDelete;
    std::string calls;
    Event<> event;

    Actor() = default;
    // Calls the hook of the original with the new object. The functions and `calls` are not
    // copied, so a copy starts with an empty record and cannot set off the same destruction again.
    Actor(const Actor& original) : Component(original) {
        if (original.onCopy) original.onCopy(*this);
    }
    ~Actor() override { Do(onDelete, "x"); }
    void Wake() override { Do(onWake, "w"); }
    void OnEnable() override { Do(onEnable, "e"); }
    void Update() override { Do(onUpdate, "u"); }
    void OnDisable() override { Do(onDisable, "d"); }
    void OnDestroy() override { Do(onDestroy, "z"); }
    void OnLayerChanged() override { Do(onLayer, "l"); }

    // `note` is captured by the condition, whose copy lives in the coroutine. It must stay intact whatever `act`
    // destroys.
    Routine WaitWith(std::function<void()> act) {
        // A string of 100 characters is normally kept on the heap, so reading it after the
        // condition was destroyed is likely to show. An intact note makes the condition true, and
        // the routine would go on unless it has been ended.
        const auto condition = [act = std::move(act), note = std::string(100, 'n')] {
            act();
            return note == std::string(100, 'n');
        };
        co_await Until(condition);
        calls += "!";
    }
    Task<std::string> Work(Ref<GameObject> other) {
        co_await NextFrame();
        DestroyNow(*other);
        // In the test, destroying `other` has already taken this object along as its child, so
        // this destroys the same object a second time.
        DestroyNow(gameObject);
        co_await NextFrame();
        co_await NextFrame();
        co_return Name() + calls;
    }

private:
    void Do(const std::function<void(Actor&)>& act, const char* call) {
        calls += call;
        if (act) act(*this);
    }
};

Actor& MakeActor(const std::string& name, Transform* parent = nullptr) {
    return GameObject::Create(name, parent).AddComponent<Actor>();
}

TEST(Removal, MayBeginAnywhereInATree) {
    TestWorld world;
    using Slot = std::function<void(Actor&)> Actor::*;
    // The middle one of three nested objects destroys the top one, itself, the lowest one or another object's
    // component, at once or at the end of the frame.
    for (Slot slot : {&Actor::onUpdate, &Actor::onDisable, &Actor::onDestroy, &Actor::onDelete}) {
        for (int target = 0; target < 4; ++target) {
            for (bool now : {true, false}) {
                Actor& top = MakeActor("top");
                Actor& middle = MakeActor("middle", &top.transform);
                Actor& low = MakeActor("low", &middle.transform);
                Actor& other = MakeActor("other");
                const Ref<Object> targets[] = {&top.gameObject, &middle.gameObject, &low.gameObject, &other};
                // Four slots, four targets and two times make 32 cases. The hook holds a Ref and
                // tests it, because the target can be gone before the hook runs.
                middle.*slot = [aim = targets[target], now](Actor&) {
                    if (aim) now ? DestroyNow(*aim) : Destroy(aim);
                };
                world.Step(0.01);
                // Destroys what the step has left, and so also sets off the hooks that an ordinary
                // frame does not reach. "low" goes with "middle".
                for (const char* name : {"middle", "top", "other"})
                    if (GameObject* object = GameObject::Find(name)) DestroyNow(*object);
                world.RunFrames(2);
                for (const char* name : {"top", "middle", "low", "other"}) EXPECT_FALSE(GameObject::Find(name));
            }
        }
    }
}

TEST(Removal, OfAComponentKeepsNoOtherFromHearing) {
    TestWorld world;
    Actor& first = MakeActor("a");
    auto& second = first.gameObject.AddComponent<Actor>();
    auto& third = first.gameObject.AddComponent<Actor>();
    second.onLayer = [&](Actor& self) {
        DestroyNow(first);
        DestroyNow(self);
    };
    // The second of three components removes the first and itself while the object announces its
    // new layer. The third must still get its "l".
    first.gameObject.SetLayer(5);
    EXPECT_EQ(third.calls, "wel");
    third.onDisable = [](Actor& self) { DestroyNow(self); };
    auto& last = third.gameObject.AddComponent<Actor>();
    std::string calls;
    last.onDelete = [&](Actor& self) { calls = self.calls; };
    // `third` removes itself in its own OnDisable while the whole object is going down. `last`
    // must still get its full round of disable, destroy and delete.
    DestroyNow(last.gameObject);
    world.Step(0);
    EXPECT_EQ(calls, "wedzx");
}

TEST(Removal, WhileATreeIsCopied) {
    TestWorld world;
    Actor& root = MakeActor("root");
    Actor& leaf = MakeActor("leaf", &root.transform);
    Actor& last = MakeActor("last", &root.transform);
    // The originals are destroyed one after the other, before the copy is complete.
    leaf.onCopy = [&](Actor&) { DestroyNow(leaf.gameObject); };
    last.onCopy = [&](Actor&) { DestroyNow(root.gameObject); };
    GameObject& copy = Instantiate(root.gameObject);
    EXPECT_FALSE(GameObject::Find("root"));
    ASSERT_EQ(copy.GetTransform().ChildCount(), 2);
    EXPECT_EQ(copy.GetTransform().Child(1).gameObject.name, "last");
    world.Step(0);
    EXPECT_EQ(copy.GetTransform().Child(0).GetComponent<Actor>()->calls, "weu");

    // The copy is destroyed before it wakes.
    Ref<GameObject> gone;
    Instantiate(copy, nullptr, nullptr, [&](GameObject& made) {
        gone = made;
        DestroyNow(made);
    });
    EXPECT_FALSE(gone);
    world.Step(0);
    EXPECT_EQ(FindComponents<Actor>().size(), 3u);

    // A second tree is copied while the first copy is under way. References must still lead into the right copy.
    Actor& outer = MakeActor("outer");
    outer.onCopy = [&](Actor&) { Instantiate(copy); };
    GameObject::Create("inner", &outer.transform).AddComponent<Actor>();
    Instantiate(outer.gameObject);
    // Three actors in `copy`, three in the copy that onCopy made of it, two in the "outer" tree
    // and two in its copy.
    EXPECT_EQ(FindComponents<Actor>().size(), 3u + 3 + 2 + 2);
}

TEST(Removal, InTheConditionThatARoutineWaitsFor) {
    TestWorld world;
    for (int way = 0; way < 3; ++way) {
        Actor& actor = MakeActor("actor");
        std::string calls;
        actor.onDelete = [&](Actor& self) { calls = self.calls; };
        actor.StartRoutine(actor.WaitWith([&, way] {
            if (way == 0) DestroyNow(actor.gameObject);
            if (way == 1) actor.gameObject.SetActive(false);
            if (way == 2) actor.StopAllRoutines();
        }));
        world.RunFrames(3);
        if (way > 0) DestroyNow(actor.gameObject);
        world.Step(0);
        EXPECT_EQ(calls.find('!'), calls.npos) << "an ended routine does not go on: " << way;
    }
}

TEST(Removal, WhileATaskRunsOnIt) {
    TestWorld world;
    Actor& parent = MakeActor("parent");
    Actor& worker = MakeActor("worker", &parent.transform);
    const Ref<Actor> ref = worker;
    auto task = worker.Work(parent.gameObject);
    world.RunFrames(2);
    EXPECT_FALSE(ref);
    EXPECT_FALSE(task.IsDone());
    world.RunFrames(3);
    // The name, then wake, enable, one update, disable and destroy. The "x" is missing because the
    // destructor has not run while the task still uses the fields.
    EXPECT_EQ(task.Result(), "workerweudz") << "its fields and its object stay until the task has ended";
}

TEST(Removal, OfTheOneWhoRaisesAnEvent) {
    TestWorld world;
    Actor& source = MakeActor("source");
    Actor& listener = MakeActor("listener");
    int heard = 0;
    source.event.Add(listener, [&] {
        ++heard;
        DestroyNow(source.gameObject);
        DestroyNow(listener.gameObject);
    });
    source.event.Add(listener, [&] { heard += 10; });
    source.event.Add([&] { heard += 100; });
    source.event.Raise();
    // 1 comes from the first handler and 100 from the one without a listener, which runs although
    // the event's owner is destroyed. The 10 is missing because its listener is gone.
    EXPECT_EQ(heard, 101);
    world.Step(0);
}

const SceneBuilder yard("TestYard", 1, "Phoenix", [](Scene&) { MakeActor("phoenix"); });

TEST(Removal, ThatBringsNewObjectsEndsWithTheScene) {
    TestWorld world;
    GetScenes().LoadNow("TestYard");
    int born = 0;
    std::function<void(Actor&)> rise = [&](Actor&) {
        // A failed ASSERT returns from the function, so a chain of rebirths stops at 50 instead of
        // running on forever.
        ASSERT_LT(++born, 50) << "what comes while its scene closes comes no more to life";
        MakeActor("phoenix").onDestroy = rise;
    };
    FindComponent<Actor>()->onDestroy = rise;
    DestroyNow(FindComponent<Actor>()->gameObject);
    EXPECT_EQ(born, 1);
    Actor& kept = MakeActor("kept");
    kept.gameObject.KeepAcrossScenes();
    kept.onDestroy = rise;  // is destroyed when the world ends, after all scenes
    GetScenes().LoadNow("TestYard");
    // Closing the yard destroyed the phoenix and raised the count to 2. The one born from that did
    // not run its hook, or the count would be higher.
    EXPECT_EQ(born, 2);
    EXPECT_EQ(FindComponents<Actor>().size(), 2u);
}

// Counts the objects of TestQueue that exist: up when the scene is built, down in the destructor.
int waiting = 0;
const SceneBuilder queue("TestQueue", 1, "Waiting", [](Scene&) {
    ++waiting;
    MakeActor("waiting").onDelete = [](Actor&) { --waiting; };
});

TEST(Removal, OfAWorldTakesAlongTheSceneThatWasToComeNext) {
    {
        TestWorld world;
        const auto next = GetScenes().Load("TestQueue", SceneMode::Added);
        next->allowActivation = false;
        world.RunFrames(2);
        EXPECT_EQ(waiting, 1);
    }
    EXPECT_EQ(waiting, 0);
}

}  // namespace
}  // namespace game
