/*
 * Tests the patterns that other classes build on: logging with a label and a switch, singletons
 * that are looked up in the scene, and state machines that find their states by class. The
 * singleton test loads the scene defined here twice, so that a second Race meets the one that
 * outlived the first load. The states write each step into one shared string, so a single
 * comparison covers their order.
 */
#include <gtest/gtest.h>

#include "core/LoggerHelper.h"
#include "core/Singleton.h"
#include "core/StateMachine.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(LoggerHelper, FramesTheLabelAndHasOneSwitch) {
    TestWorld world;
    LoggerHelper::LogWarning("Boot", "late");
    LoggerHelper::LogError("plain");
    EXPECT_EQ(world.LogEntries().front().text, "[Boot]: late");
    EXPECT_TRUE(world.Logged(LogKind::Error, "plain"));
    LoggerHelper::SetUseLogging(false);
    LoggerHelper::LogError("Boot", "silent");
    EXPECT_EQ(world.LogEntries().size(), 2u);
}

class Board : public Singleton<Board> {};
class Builder : public BrevaltCOnline::Features::Runtime::Bases::Singleton<Builder> {};
class Race : public Trundor::Singleton<Race> {
public:
    int woken = 0;
    void AwakeSingleton() override { ++woken; }
};
const SceneBuilder scene("SingletonScene", 1, "Managers", [](Scene&) {
    auto& managers = GameObject::Create("managers");
    managers.AddComponent<Board>();
    managers.AddComponent<Race>().dontDestroyOnLoad = true;
});

TEST(Singletons, AreFoundOrRegisteredAndNeverMade) {
    TestWorld world;
    EXPECT_FALSE(Board::Instance());
    auto& hidden = GameObject::Create("hidden");
    hidden.SetActive(false);
    auto& board = hidden.AddComponent<Board>();
    hidden.AddComponent<Builder>();
    EXPECT_EQ(Board::Instance(), &board);
    EXPECT_FALSE(Builder::Instance()) << "this family does not see inactive objects";
    DestroyNow(hidden);
    EXPECT_FALSE(Board::Instance());

    GetScenes().LoadNow("SingletonScene");
    Ref<Race> race = Race::Instance();
    EXPECT_EQ(race->woken, 1);
    EXPECT_TRUE(Board::Instance());
    GetScenes().LoadNow("SingletonScene");
    world.Step(0);
    EXPECT_EQ(Race::Instance(), race);
    EXPECT_EQ(FindComponents<Race>().size(), 1u) << "the later one removed itself";
    // Now the later Race must remove just itself, because the kept one sits on the same object.
    race->gameObject.AddComponent<Race>();
    world.Step(0);
    EXPECT_EQ(Race::Instance(), race) << "also from the same object";
    EXPECT_EQ(GameObject::Find("managers")->GetComponent<Board>(), Board::Instance().Get());
}

std::string steps;
class Idle : public IState {
public:
    void Enter() override { steps += "idle+ "; }
    void Exit() override { steps += "idle- "; }
};
class LazyIdle : public Idle {};
// Can be entered with or without a target. The using line keeps the plain Enter visible, which the
// overload would otherwise hide.
class Chase : public IState, public IPayloadedState<int> {
public:
    using IState::Enter;
    void Enter(const int& target) override { steps += "chase" + std::to_string(target) + " "; }
};

TEST(StateMachine, LeavesBeforeItEntersAndFindsByClass) {
    steps.clear();
    StateMachine<IState, StateLookup::Exact> exact;
    StateMachine<IState, StateLookup::OrDerived> derived;
    exact.Add(std::make_unique<LazyIdle>());
    derived.Add(std::make_unique<LazyIdle>());
    derived.Add(std::make_unique<Chase>());
    EXPECT_EQ(exact.GetState<Idle>(), nullptr);
    EXPECT_NE(derived.GetState<Idle>(), nullptr);
    derived.Enter<Idle>();
    derived.Enter<Idle>();
    derived.Enter<Chase>(7);
    // Entering the active state again leaves it first, hence "idle- idle+" in the middle.
    EXPECT_EQ(steps, "idle+ idle- idle+ idle- chase7 ");
    exact.Enter<LazyIdle>();
    // This machine has no Chase, so it leaves LazyIdle and ends up with no active state.
    exact.Enter<Chase>();
    EXPECT_EQ(exact.ActiveState(), nullptr);
}

}  // namespace
}  // namespace game
