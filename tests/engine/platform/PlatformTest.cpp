#include "engine/platform/Platform.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/EnumNames.h"
#include "engine/data/Files.h"
#include "engine/platform/ChildProcess.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

// A folder that is gone after the test.
struct Folder {
    std::string path =
        (std::filesystem::temp_directory_path() / ("kelvary-platform-test-" + std::to_string(getpid()))).string();
    Folder() { std::filesystem::remove_all(path); }
    ~Folder() { std::filesystem::remove_all(path); }
};

// The ads' notices in their order.
struct AdWatch {
    std::string heard;
    explicit AdWatch(Ads& ads) {
        ads.OnLoaded.Add([this](AdFormat) { heard += "loaded "; });
        ads.OnLoadFailed.Add([this](AdFormat, std::string error) { heard += error + " "; });
        ads.OnRewarded.Add([this](AdFormat) { heard += "rewarded "; });
        ads.OnHidden.Add([this](AdFormat) { heard += "hidden "; });
        ads.OnDisplayFailed.Add([this](AdFormat, std::string) { heard += "not shown "; });
        ads.OnRevenuePaid.Add([this](const PaidImpression& paid) { heard += "paid " + paid.unit + " "; });
    }
};

}  // namespace

TEST(Ads, EndAsTheirSettingsSay) {
    using End = Ads::Behaviour::End;
    struct Case {
        bool available;
        End end;
        std::string expected;
    };
    for (auto& [available, end, expected] : std::initializer_list<Case>{
             {true, End::Rewarded, "loaded paid a rewarded hidden "},
             {true, End::ClosedEarly, "loaded paid a hidden "},
             {true, End::Failed, "loaded not shown "},
             {false, End::Rewarded, "NoFill not shown "},
         }) {
        TestWorld world;
        Ads& ads = Platform().ads;
        AdWatch watch(ads);
        Time().SetScale(0);  // an ad covers a paused game
        ads.behaviour.available = available;
        ads.behaviour.end = end;
        ads.Load(AdFormat::Rewarded, "a");
        EXPECT_FALSE(ads.IsReady("a"));
        world.RunRealSeconds(1.1);
        EXPECT_EQ(ads.IsReady("a"), available);
        ads.Show("a");
        EXPECT_EQ(ads.IsShowing(), available && end != End::Failed);
        world.RunRealSeconds(1.1);
        EXPECT_EQ(watch.heard, expected);
        EXPECT_FALSE(ads.IsShowing() || ads.IsReady("a"));
    }
}

TEST(PackDelivery, BringsPacksSlowlyOrNot) {
    Folder folder;
    std::filesystem::create_directories(folder.path + "/city");
    TestWorld world;
    PackDelivery& packs = Platform().packs;
    packs.folder = folder.path;
    packs.usual.seconds = 2;
    packs.special["slow"].stopsAt = 0.25f;
    packs.special["broken"].error = "NetworkError";

    auto city = packs.Retrieve("city"), slow = packs.Retrieve("slow"), broken = packs.Retrieve("broken"),
         none = packs.Retrieve("desert"), outside = packs.Retrieve("..");
    EXPECT_EQ(NameOf(city->Status()), "Pending");
    world.RunRealSeconds(1);
    EXPECT_NEAR(city->Progress(), 0.5f, 0.02f);
    EXPECT_EQ(NameOf(city->Status()), "Retrieving");
    EXPECT_EQ(broken->Error(), "NetworkError");
    world.RunRealSeconds(60);
    EXPECT_EQ(city->Status(), PackStatus::Loaded);
    EXPECT_EQ(city->Path(), folder.path + "/city");
    EXPECT_EQ(slow->Progress(), 0.25f);
    EXPECT_FALSE(slow->IsDone());
    slow->Cancel();
    city->Cancel();
    EXPECT_EQ(slow->Status(), PackStatus::Failed);
    EXPECT_EQ(city->Error(), "") << "it is there already";
    for (auto& missing : {none, outside}) EXPECT_EQ(missing->Error(), "PackUnavailable");

    auto size = packs.QuerySize("city"), noSize = packs.QuerySize("desert");
    world.Step(0.01);
    EXPECT_TRUE(size->isDone && size->bytes == 20 << 20 && noSize->error == "PackUnavailable");
}

TEST(Platform, OpensNothingButWebPages) {
    TestWorld world;
    for (auto address : {"https://example.org", "http://example.org:8080/a/b?c=d&e=%20#f", "https://1.2.3.4/"})
        EXPECT_TRUE(Platform().OpenLink(address)) << address;
    for (auto address :
         {"", "https://", "https:///etc/passwd", "file:///etc/passwd", "javascript:alert(1)", "--help", "HTTPS//x",
          "https://a b", "https://a\nb", "https://user:word@example.org", "https://-x/", "https://example.org/\"$(x)`"})
        EXPECT_FALSE(Platform().OpenLink(address)) << address;
    EXPECT_EQ(Platform().OpenedLinks().size(), 3u);
}

TEST(Platform, TheSettingsOfThePlayerCountMore) {
    Folder folder;
    Files::Write(folder.path + "/settings.json", R"({
        "device": {"kind": "Tablet", "permissions": {"microphone": "ShouldAsk"}, "permissionAnswers": {"microphone": "Denied"}},
        "remoteSettings": {"values": {"MIN_VERSION": "2"}}, "settings": {"token": "abc"}})");
    std::string id;
    {
        TestWorld world;
        Platform().LoadSettings(folder.path);
        id = Platform().device.id;
        EXPECT_EQ(Platform().device.kind, DeviceKind::Tablet);
        EXPECT_EQ(Platform().Setting("token"), "abc");
        EXPECT_EQ(Platform().Setting("other"), "");

        RemoteSettings& remote = Platform().remoteSettings;
        remote.Request();
        EXPECT_EQ(remote.Get("MIN_VERSION", "0"), "0") << "not there yet";
        world.RunRealSeconds(1);
        EXPECT_EQ(remote.Get("MIN_VERSION", "0"), "2");
        EXPECT_EQ(remote.Get("MULTIPLAYER_ON"), "True") << "from the game's own";

        EXPECT_EQ(Platform().device.Check("microphone"), Permission::ShouldAsk);
        Task<Permission> asked = Platform().device.Request("microphone");
        world.RunFrames(2);
        EXPECT_EQ(asked.Result(), Permission::Denied);

        int updates = 0;
        remote.OnUpdated.Add([&] { ++updates; });
        Platform().ReloadRemoteSettings();
        EXPECT_EQ(updates, 0) << "nothing new";
        Files::Write(folder.path + "/settings.json",
                     R"({"device": {"kind": "Phone"}, "remoteSettings": {"values": {"MIN_VERSION": "3"}}})");
        Platform().ReloadRemoteSettings();
        EXPECT_EQ(remote.Get("MIN_VERSION"), "3");
        EXPECT_EQ(updates, 1);
        EXPECT_EQ(Platform().device.kind, DeviceKind::Tablet) << "the device stays what it is";
    }
    Files::Write(folder.path + "/settings.json", R"({"ads": {"showSeconds": "long"}})");
    TestWorld world;
    Log::PrintFrom(LogKind::Exception);
    Platform().LoadSettings(folder.path);
    EXPECT_TRUE(world.Logged(LogKind::Error, "settings.json is wrong"));
    EXPECT_EQ(Platform().device.id, id) << "the same installation";
}

TEST(Pickers, HandOutCopies) {
    Folder folder;
    const std::string own = folder.path + "/mine/cat.png", saved = folder.path + "/saved/cat.png";
    Files::Write(own, "picture");
    TestWorld world;
    Pickers& pickers = Platform().pickers;
    pickers.folder = folder.path + "/copies";
    EXPECT_EQ(pickers.PickPicture("Choose").Result(), "") << "nothing chosen";
    pickers.answer = own;
    const std::string first = pickers.PickPicture("Choose").Result(), second = pickers.PickFile("png").Result();
    EXPECT_NE(first, second);
    EXPECT_EQ(std::filesystem::path(first).filename(), "cat.png");
    Files::Write(first, "changed");
    EXPECT_EQ(Files::Read(own), "picture");
    EXPECT_EQ(Files::Read(second), "picture");

    pickers.answer = saved;
    EXPECT_TRUE(pickers.Export(first).Result());
    EXPECT_EQ(Files::Read(saved), "changed");
    pickers.answer = "/dev/zero";
    EXPECT_EQ(pickers.PickFile("json").Result(), "") << "no file, and without an end";
}

TEST(ChildProcess, GetsItsArgumentsWithoutAShell) {
    auto run = [](std::vector<std::string> command) {
        ChildProcess process(command);
        while (!process.IsDone()) {}
        return process.Output();
    };
    EXPECT_EQ(run({"printf", "%s|%s", "$(id)", "a b; c"}), "$(id)|a b; c");
    EXPECT_EQ(run({"sh", "-c", "echo half; exit 3"}), "") << "it failed";
    EXPECT_THROW(run({"no-such-program-anywhere"}), std::runtime_error);
}

TEST(DebugConsole, ActionsGoWithTheirOwner) {
    TestWorld world;
    GameObject& owner = GameObject::Create("Station");
    int money = 0;
    Platform().console.Add(owner, "Add 25", [&] { money += 25; });
    EXPECT_TRUE(Platform().console.Run("Add 25"));
    EXPECT_EQ(money, 25);
    DestroyNow(owner);
    EXPECT_FALSE(Platform().console.Run("Add 25"));
    EXPECT_TRUE(Platform().console.Names().empty());
}
