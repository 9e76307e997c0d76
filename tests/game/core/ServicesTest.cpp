/*
 * Tests the services the game's code leans on: the clock that asks a server for the time, settings
 * that arrive from outside, data banks loaded as resources, and the registry of services. The
 * clock tests put the server's address into the platform's settings before they create a Timer,
 * then run the world until it reports that it is initialized. The data bank test loads what the
 * maker at file level builds, and a counter shows how often that happens.
 */
#include <gtest/gtest.h>

#include "boot/Timer.h"
#include "core/DataBank.h"
#include "core/RemoteConfig.h"
#include "core/ServiceLocator.h"
#include "engine/net/Web.h"
#include "support/TestWorld.h"
#include "support/WebServer.h"

namespace game {
namespace {

TEST(Timer, KeepsTheServersTimeWhateverTheDeviceSaysAndAlsoThroughSleep) {
    WebServer server([](auto&) { return WebServer::Answer(R"({"utc_datetime": "2026-03-01T12:00:00+02:00"})"); });
    TestWorld world;
    Platform().settings["timeService"] = server.Address("/utc");
    // The web is cut off at first: a second of failing must leave the timer uninitialized rather
    // than make it fall back on the device's time.
    Web().SetReachable(false);
    GameObject::Create("timer").AddComponent<Timer>();
    GameObject& second = GameObject::Create("timer");
    second.AddComponent<Timer>();
    world.RunRealSeconds(1);
    EXPECT_FALSE(*Timer::initialized);
    EXPECT_EQ(FindComponents<Timer>().size(), 1u);

    Web().SetReachable(true);
    ASSERT_TRUE(world.RunUntil([] { return *Timer::initialized; }));
    // The server says 12:00 at +02:00, which is 10:00 in UTC, so the offset has to be applied.
    const DateTime noon = DateTime::FromParts(2026, 3, 1, 10);
    EXPECT_NEAR(*Timer::TimeNow - noon, 0, 0.1) << "the wait for the answer does not count";
    // The device's date jumps by years, yet the clock may move on by just the 60 seconds that
    // pass.
    world.Time().SetDate(DateTime::FromParts(2030, 1, 1));
    world.RunRealSeconds(60);
    EXPECT_NEAR(*Timer::TimeNow - noon, 60, 0.1);
    Timer::Instance()->AddSleep(8 * 3600);
    world.RunRealSeconds(60);
    // 60 seconds before the sleep, 28800 asleep and 60 after it make 28920.
    EXPECT_NEAR(*Timer::TimeNow - noon, 8 * 3600 + 120, 0.1);
    EXPECT_EQ(server.Requests().size(), 1u);
}

TEST(Timer, TakesTheDevicesTimeWithoutAProperAnswer) {
    // An empty body, a missing field, a field that is no date, and a list instead of an object.
    for (const char* body : {"", "{}", R"({"utc_datetime": "soon"})", "[]"}) {
        WebServer server([=](auto&) { return WebServer::Answer(body); });
        TestWorld world;
        Platform().settings["timeService"] = server.Address();
        GameObject::Create("timer").AddComponent<Timer>();
        ASSERT_TRUE(world.RunUntil([] { return *Timer::initialized; })) << body;
        EXPECT_TRUE(world.Logged(LogKind::Info, "Error parsing server time")) << body;
        EXPECT_NEAR(*Timer::TimeNow - world.Time().UtcDate(), 0, 1);
    }
}

TEST(RemoteConfig, GivesTheMakersSettingsOnceTheyAreThere) {
    TestWorld world;
    auto& settings = Platform().remoteSettings;
    settings.values = {{"ONLINE_MAX_USERS", "20"}, {"ON", "True"}, {"OFF", "false"}, {"ONE", "1"}, {"SPEED", "1.5"}};
    // Nothing has been requested yet, so the default comes back although 20 is already waiting.
    EXPECT_EQ(RemoteConfig::GetValue("ONLINE_MAX_USERS", 1950), 1950);
    settings.Request();
    ASSERT_TRUE(world.RunUntil([] { return RemoteConfig::IsReady(); }));
    EXPECT_EQ(RemoteConfig::GetValue("ONLINE_MAX_USERS", 1950), 20);
    EXPECT_EQ(RemoteConfig::GetValue("MISSING", 7), 7);
    EXPECT_TRUE(RemoteConfig::GetValue("ON", false));
    EXPECT_FALSE(RemoteConfig::GetValue("OFF", true));
    EXPECT_EQ(RemoteConfig::GetValue("SPEED", 1.0f), 1.5f);
    // A value of the wrong kind throws instead of giving the default: "1" is no bool and "1.5" is
    // no int.
    EXPECT_THROW(RemoteConfig::GetValue("ONE", true), std::invalid_argument);
    EXPECT_THROW(RemoteConfig::GetValue("SPEED", 1), std::invalid_argument);
    TarnwickOnline::RemoteConfig::GetValue<std::string>("SPEED", "?");
    EXPECT_TRUE(world.Logged(LogKind::Info, "RemoteConfig: SPEED == 1.5 | ?"));
}

struct Tool : DataBanks::DataBankItem {
    Tool(int number, std::string name) : name(std::move(name)) { id = number; }
    std::string name;
};
struct ToolsDataBank : DataBanks::DataBank<ToolsDataBank, Tool> {};
// Has no maker, so its Instance() must stay empty.
struct NoDataBank : DataBanks::DataBank<NoDataBank, Tool> {};

int banksMade = 0;
const ResourceMaker<ToolsDataBank> tools("DataBanks/ToolsDataBank", [] {
    ++banksMade;
    auto bank = std::make_shared<ToolsDataBank>();
    bank->items = {{3, "saw"}, {5, "axe"}, {3, "file"}};
    return bank;
});

TEST(DataBank, IsLoadedOnceAndFindsItemsByNumber) {
    TestWorld world;
    // The counter outlives a test, so a repeated run has to start from 0.
    banksMade = 0;
    ASSERT_TRUE(ToolsDataBank::Instance());
    EXPECT_EQ(ToolsDataBank::Instance()->GetItem(3)->name, "saw") << "the first one counts";
    EXPECT_EQ(ToolsDataBank::Instance()->GetItem(4), nullptr);
    EXPECT_EQ(banksMade, 1);
    EXPECT_FALSE(NoDataBank::Instance());
}

struct IClock : IGameService {
    int hour = 0;
};

TEST(ServiceLocator, KeepsTheFirstServiceOfEachKit) {
    TestWorld world;
    using Offline = Ombrevo::Kestrune::ServiceLocator;
    using Online = OmbrevoCOnline::Kestrune::ServiceLocator;
    const auto first = std::make_shared<IClock>(), second = std::make_shared<IClock>();
    Offline::Current().Register<IClock>(first);
    Offline::Current().Register<IClock>(second);
    EXPECT_EQ(&Offline::Current().Get<IClock>(), first.get());
    EXPECT_TRUE(
        world.Logged(LogKind::Error, "You have been warned that: Attempted to register service of type IClock"));
    // The two registries share nothing: what was registered in the first is unknown here.
    EXPECT_THROW(Online::Current().Get<IClock>(), std::logic_error);
    Offline::Initialize();
    EXPECT_THROW(Offline::Current().Get<IClock>(), std::logic_error);
}

}  // namespace
}  // namespace game
