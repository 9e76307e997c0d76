/*
 * Exercises routines, tasks, events, object references and per-world statics in a test world whose
 * time the tests move by hand. The Flasher component supplies the coroutines and leaves its
 * progress in `state`, or in the file-wide `events` list where the object may be gone by the time
 * of the check. MakeLamp empties that list, so a test that reads it has to call MakeLamp first.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "support/TestWorld.h"

namespace game {
namespace {

std::vector<std::string> events;

class Flasher : public Component {
public:
    std::string state = "off";
    Event<int> onFlash;
    Task<int> work;

    Routine Blink(int times) {
        for (int i = 0; i < times; ++i) {
            state = "on " + std::to_string(i);
            co_await Seconds(0.1f);
        }
        state = "done";
    }
    Routine BlinkTwice() {
        co_await Blink(2);
        state = "twice";
        co_await Blink(1);
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("burnt out");
    }
    // The failure of an awaited routine comes out of the co_await as an exception, so it can be
    // caught here and does not reach the log.
    Routine FailInside() {
        try {
            co_await Fail();
        } catch (const std::runtime_error& error) {
            state = error.what();
        }
    }
    Routine StopOthersAndSelf() {
        co_await NextFrame();
        StopAllRoutines();
        state = "stopped itself";  // a stopped routine still runs up to its next wait
        co_await NextFrame();
        state = "never";
    }
    Routine DestroySelf() {
        co_await NextFrame();
        DestroyNow(gameObject);
        state = "gone";
        // Written after the object was destroyed: the stretch in progress still finishes, while
        // the wait below does not return.
        events.push_back(state);
        co_await NextFrame();
        events.push_back("never");
    }
    // Takes the task by copy. A caller that kept its own handle can still ask it for the result,
    // since both refer to the same run.
    Routine Await(Task<int> task) { state = std::to_string(co_await task); }

    Task<int> Work(std::string note) {
        co_await RealSeconds(0.1f);
        co_await NextFrame();
        state = note;  // the object may be destroyed by now, but its fields can still be read
        events.push_back(state);
        co_return 42;
    }
    Task<> FailLater() {
        co_await NextFrame();
        throw std::runtime_error("lost");
    }
};

Flasher& MakeLamp() {
    events.clear();
    return GameObject::Create("lamp").AddComponent<Flasher>();
}

TEST(Routines, WaitNestAndStop) {
    TestWorld world;
    Flasher& lamp = MakeLamp();
    lamp.StartRoutine(lamp.BlinkTwice());
    EXPECT_EQ(lamp.state, "on 0") << "the first stretch runs at once";
    // Blink(2) ends after 0.2 s, then Blink(1) starts and sets "on 0" again. At 0.21 s the state
    // is therefore the first one of the second call, and 0.1 s later it becomes "done".
    world.RunSeconds(0.21);
    EXPECT_EQ(lamp.state, "on 0") << "the inner part is over, the next has begun";
    world.RunSeconds(0.2);
    EXPECT_EQ(lamp.state, "done");

    auto handle = lamp.StartRoutine(lamp.Blink(100));
    world.RunSeconds(0.11);
    handle.Stop();
    EXPECT_FALSE(handle.IsRunning());
    world.RunSeconds(0.5);
    EXPECT_EQ(lamp.state, "on 1");

    lamp.StartRoutine(lamp.StopOthersAndSelf());
    world.RunFrames(5);
    EXPECT_EQ(lamp.state, "stopped itself");

    lamp.StartRoutine(lamp.FailInside());
    world.RunFrames(3);
    EXPECT_EQ(lamp.state, "burnt out");
    lamp.StartRoutine(lamp.Fail());
    world.RunFrames(3);
    // FailInside caught its exception, so just the bare Fail is counted.
    world.ExpectExceptions(1);

    handle = lamp.StartRoutine(lamp.Blink(100));
    lamp.SetEnabled(false);
    world.RunSeconds(0.11);
    EXPECT_EQ(lamp.state, "on 1") << "a disabled component's routines go on";
    lamp.gameObject.SetActive(false);
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_FALSE(lamp.StartRoutine(lamp.Blink(1)).IsRunning()) << "none starts on an inactive object";
}

TEST(Routines, EndWithTheirObjectAlsoFromInside) {
    TestWorld world;
    Flasher& lamp = MakeLamp();
    lamp.StartRoutine(lamp.DestroySelf());
    world.RunFrames(5);
    EXPECT_EQ(events, std::vector<std::string>{"gone"});
}

TEST(Tasks, OutliveTheirObjectAndItsScene) {
    TestWorld world;
    Flasher& lamp = MakeLamp();
    Ref<Flasher> ref = &lamp;
    Task<int> task = lamp.Work("after the end");
    auto& other = GameObject::Create("other").AddComponent<Flasher>();
    other.StartRoutine(other.Await(task));
    Destroy(lamp.gameObject);
    // One short frame carries out the delayed destruction but is far less than the 0.1 real
    // seconds that Work waits, so the reference is empty while the task still runs.
    world.Step(0.01);
    EXPECT_FALSE(ref);
    EXPECT_FALSE(task.IsDone());
    world.RunRealSeconds(0.2);
    EXPECT_EQ(events, std::vector<std::string>{"after the end"});
    EXPECT_EQ(task.Result(), 42);
    EXPECT_EQ(other.state, "42");
}

TEST(Tasks, LogAFailureThatNobodyLooksAt) {
    TestWorld world;
    Flasher& lamp = MakeLamp();
    lamp.FailLater();
    auto watched = lamp.FailLater();
    world.RunFrames(3);
    EXPECT_THROW(watched.Result(), std::runtime_error);
    // Both tasks failed, but Result() has looked at this one. Its handle is dropped before the
    // count, so that a second log entry on release would show.
    watched = {};
    world.ExpectExceptions(1);
    EXPECT_TRUE(world.Logged(LogKind::Exception, "Flasher, in a task: lost"));
}

TEST(Tasks, ThatStillWaitEndWithTheWorld) {
    Task<int> task;
    {
        TestWorld world;
        Flasher& lamp = MakeLamp();
        task = lamp.Work("never");
        Flasher& second = GameObject::Create("second").AddComponent<Flasher>();
        second.StartRoutine(second.Await(task));
        // The object holds a task that itself runs on that object, a circle that the end of the
        // world has to break.
        second.work = second.Work("never either");
        world.RunFrames(2);
    }
    EXPECT_FALSE(task.IsDone());
    EXPECT_TRUE(events.empty());
}

TEST(Tasks, BringResultsFromOtherThreads) {
    TestWorld world;
    auto task = InBackground([] { return std::string("read"); });
    auto failing = InBackground([]() -> int { throw std::runtime_error("no file"); });
    world.RunFrames(1);
    EXPECT_EQ(task.Result(), "read");
    EXPECT_THROW(failing.Result(), std::runtime_error);
}

TEST(Tasks, InTheBackgroundLeaveTheProcessorsToTheFrames) {
    TestWorld world;
    auto priority = InBackground([] { return getpriority(PRIO_PROCESS, 0); });
    world.RunFrames(1);
    // On Linux this value is the niceness of the calling thread. A higher one means that others go
    // first, and the default is 0.
    EXPECT_GE(priority.Result(), 10);
}

TEST(Events, SurviveHandlersThatChangeEverything) {
    TestWorld world;
    auto* source = new Event<int>();
    Flasher& first = MakeLamp();
    Flasher& second = GameObject::Create("second").AddComponent<Flasher>();
    std::vector<std::string> heard;
    source->Add(first, [&](int value) {
        heard.push_back("first " + std::to_string(value));
        // The handler removes itself while it runs and goes on to use its captures, so these must
        // outlast the removal. The listener destroyed next is skipped in this same raise, and the
        // handler added last waits for the following one.
        source->RemoveAll(first);
        DestroyNow(second.gameObject);
        source->Add([&](int) { heard.push_back("late"); });
    });
    source->Add(second, [&](int) { heard.push_back("dead"); });
    source->Add([](int) { throw std::runtime_error("handler"); });
    source->Add([&](int value) {
        heard.push_back("last " + std::to_string(value));
        // Deleting the event in the middle of Raise(2) must not cut the round short: "late", which
        // was added during Raise(1), comes after this handler and is still heard.
        if (value == 2) delete source;
    });
    source->Raise(1);
    EXPECT_EQ(heard, (std::vector<std::string>{"first 1", "last 1"}));
    heard.clear();
    source->Raise(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"last 2", "late"}));
    world.ExpectExceptions(2);
}

class Suicidal : public Component {
public:
    Ref<GameObject> victim;
    Suicidal() = default;
    Suicidal(const Suicidal& original) : Component(original), victim(original.victim) {
        if (victim) DestroyNow(*victim);  // destroys the other object while the tree is being copied
    }
    void Update() override {
        DestroyNow(gameObject);
        Name();  // can still be called until the frame ends
    }
    void OnDisable() override { Destroy(gameObject); }
    void OnDestroy() override { GameObject::Create("grave"); }
};

TEST(Handles, HoldWhenObjectsDieInTheirOwnCallbacks) {
    TestWorld world;
    auto& bystander = GameObject::Create("bystander");
    auto& suicidal = GameObject::Create("suicidal").AddComponent<Suicidal>();
    suicidal.victim = bystander;
    auto& copy = Instantiate(suicidal.gameObject);
    EXPECT_EQ(GameObject::Find("bystander"), nullptr);
    // The copy took over the reference before its constructor destroyed the target, and the
    // reference then turned empty by itself.
    EXPECT_FALSE(copy.GetComponent<Suicidal>()->victim);
    world.RunFrames(3);
    EXPECT_EQ(GameObject::Find("suicidal"), nullptr);
    EXPECT_NE(GameObject::Find("grave"), nullptr);
}

// Values that all objects of a class share, as game code declares them.
class Score {
public:
    static inline Static<int> best{5};
    static inline Static<Ref<GameObject>> leader;
};

TEST(Worlds, KeepTheirStaticsApart) {
    TestWorld first;
    Score::best = 9;
    Score::leader = GameObject::Create("leader");
    {
        TestWorld second;
        // The new world begins with the initial value 5 although the first one has set 9. Once it
        // ends, the first world's values are back in force.
        EXPECT_EQ(Score::best.Get(), 5);
        EXPECT_FALSE(Score::leader.Get());
    }
    EXPECT_EQ(Score::best.Get(), 9);
    EXPECT_EQ(Score::leader.Get()->name, "leader");
}

}  // namespace
}  // namespace game
