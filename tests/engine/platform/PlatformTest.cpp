#include "engine/platform/Platform.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>
#include <future>
#include <optional>
#include <thread>

#include "engine/base/EnumNames.h"
#include "engine/data/Base64.h"
#include "engine/data/FileLock.h"
#include "engine/data/Files.h"
#include "engine/platform/ChildProcess.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

// A temporary folder that is deleted after the test.
struct Folder {
    std::string path =
        (std::filesystem::temp_directory_path() / ("kelvary-platform-test-" + std::to_string(getpid()))).string();
    Folder() { std::filesystem::remove_all(path); }
    ~Folder() { std::filesystem::remove_all(path); }
};

// Replaces the programs of the desktop by those that a test installs.
class Desktop {
public:
    Desktop() {
        Files::Write(folder.path + "/programs/none", "");
        setenv("PATH", (folder.path + "/programs").c_str(), 1);
        Platform().usesSystem = true;
        Platform().onTrouble = [this](const std::string& text) { told += text + ";"; };
    }
    ~Desktop() { setenv("PATH", before.c_str(), 1); }

    // Adds a program that notes its name and arguments, and then runs `script`.
    void Install(const std::string& name, const std::string& script) {
        const std::string program = folder.path + "/programs/" + name;
        Files::Write(program, "#!/bin/sh\necho \"${0##*/}|$*\" >>" + folder.path + "/given\n" + script + "\n");
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    }
    void Remove(const std::string& name) { std::filesystem::remove(folder.path + "/programs/" + name); }
    std::string Given() {
        const std::string given = Files::Read(folder.path + "/given").value_or("");
        std::filesystem::remove(folder.path + "/given");
        return given;
    }

    Folder folder;
    std::string told;

private:
    std::string before = getenv("PATH");
};

// Steps the world until `isDone` or for some seconds, since programs take real time.
bool RunFor(TestWorld& world, const std::function<bool()>& isDone) {
    for (int i = 0; i < 2000 && !isDone(); ++i) {
        world.Step(0.001);
        usleep(5000);
    }
    return isDone();
}

// Logs the events of the ads in their order.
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
        Time().SetScale(0);  // the game is paused while an ad covers it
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
        EXPECT_EQ(remote.Get("NY_EVENT_DAY"), "3650") << "from the game's own";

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

// Two games that start for the first time in the same moment both find no id.
TEST(Platform, TheFirstGameToStartGivesTheInstallationItsId) {
    const Folder folder;
    const std::string file = folder.path + "/device-id";
    std::promise<void> begun;
    std::thread other([&] {
        const FileLock lock(file);
        begun.set_value();
        std::this_thread::sleep_for(std::chrono::milliseconds(100));  // a slow disk
        Files::Write(file, "theirs");
    });
    begun.get_future().wait();
    TestWorld world;
    Platform().LoadSettings(folder.path);
    other.join();
    EXPECT_EQ(Platform().device.id, "theirs");
}

TEST(Pickers, HandOutCopies) {
    Folder folder;
    const std::string own = folder.path + "/mine/cat.png", saved = folder.path + "/saved/cat.png";
    Files::Write(own, "picture");
    TestWorld world;
    Pickers& pickers = Platform().pickers;
    pickers.folder = folder.path + "/copies";
    std::string told;
    Platform().onTrouble = [&](const std::string& text) { told += text + ";"; };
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
    EXPECT_EQ(std::exchange(told, ""), "");
    pickers.answer = folder.path + "/stick/map.json";
    EXPECT_EQ(pickers.PickFile("json").Result(), "");
    EXPECT_EQ(told, "map.json can't be read (No such file or directory);") << "the stick was pulled out";
    pickers.answer = "/dev/zero";
    EXPECT_EQ(pickers.PickFile("json").Result(), "") << "no file, and without an end";
}

TEST(Pickers, AskWithTheDialogThatTheDesktopHas) {
    TestWorld world;
    Desktop desktop;
    const std::string own = desktop.folder.path + "/cat.png";
    Files::Write(own, "picture");
    Pickers& pickers = Platform().pickers;
    pickers.folder = desktop.folder.path + "/copies";
    const auto ask = [&](Task<std::string> question) {
        EXPECT_TRUE(RunFor(world, [&] { return question.IsDone(); }));
        return Files::Read(question.Result()).value_or("nothing");
    };
    const std::string patterns =
        "*.png *.jpg *.jpeg *.webp *.heic *.avif *.gif *.bmp *.PNG *.JPG *.JPEG *.WEBP *.HEIC *.AVIF *.GIF *.BMP";
    for (const auto& [name, given] :
         {std::pair<std::string, std::string>("yad", "--file-selection --title=Cats --file-filter=" + patterns),
          {"kdialog", "--title Cats --getopenfilename . " + patterns},
          {"zenity", "--file-selection --title=Cats --file-filter=" + patterns}}) {
        desktop.Install(name, "echo " + own);
        EXPECT_EQ(ask(pickers.PickPicture("Cats")), "picture") << name;
        EXPECT_EQ(desktop.Given(), name + "|" + given + "\n");
        desktop.Install(name, "exit 1");
        EXPECT_EQ(ask(pickers.PickPicture("Cats")), "nothing") << name;
        desktop.Given();
    }
    desktop.Install("zenity", "echo " + desktop.folder.path + "/saved.png");
    auto saved = pickers.Export(own);
    EXPECT_TRUE(RunFor(world, [&] { return saved.IsDone(); }) && saved.Result());
    EXPECT_EQ(Files::Read(desktop.folder.path + "/saved.png"), "picture");
    EXPECT_EQ(desktop.told, "") << "who closes a dialog knows it";

    for (const char* name : {"zenity", "kdialog", "yad"}) desktop.Remove(name);
    EXPECT_EQ(ask(pickers.PickPicture("Cats")), "nothing");
    EXPECT_EQ(desktop.told, "No file dialog: install zenity, kdialog or yad;");
}

// The game itself reads PNG and JPEG. Phones and web pages have others, sometimes under a wrong name.
TEST(Pickers, HandOutPicturesOfOtherFormatsAsPng) {
    TestWorld world;
    Desktop desktop;
    const std::string own = desktop.folder.path + "/face.jpg";
    const auto webp = FromBase64("UklGRh4AAABXRUJQVlA4TBEAAAAvAUAAAAdQinKXov+BiOh/AAA=");
    Files::Write(own, {reinterpret_cast<const char*>(webp->data()), webp->size()});
    desktop.Install("zenity", "echo " + own);
    const auto pick = [&] {
        const Task<std::string> picked = Platform().pickers.PickPicture("");
        EXPECT_TRUE(RunFor(world, [&] { return picked.IsDone(); }));
        return Files::Read(picked.Result()).value_or("nothing").substr(0, 4);
    };
    EXPECT_EQ(pick(), "RIFF") << "no program can read it";
    desktop.Install("gdk-pixbuf-thumbnailer", "exec /usr/bin/gdk-pixbuf-thumbnailer \"$@\"");
    EXPECT_EQ(pick(), "\x89PNG");
}

// A click into a game that fills the screen hides the file dialog behind it, where the player can't find it any more.
TEST(Pickers, ALostDialogEndsWithTheNextQuestionAndWithTheGame) {
    std::optional<TestWorld> world(std::in_place);
    Desktop desktop;
    const std::string own = desktop.folder.path + "/cat.png";
    Files::Write(own, "picture");
    Pickers& pickers = Platform().pickers;
    pickers.folder = desktop.folder.path + "/copies";
    const auto waitFor = [&](const std::string& program) {  // returns the process number of the program
        const std::string file = desktop.folder.path + "/" + program + ".id";
        EXPECT_TRUE(RunFor(*world, [&] { return Files::Read(file).value_or("").ends_with('\n'); }));
        return std::stoi(Files::Read(file).value_or("0"));
    };
    const auto runs = [](int process) { return kill(process, 0) == 0; };
    for (const char* name : {"zenity", "xdg-open"})
        desktop.Install(name, "echo $$ >" + desktop.folder.path + "/${0##*/}.id; exec /bin/sleep 60");
    Platform().OpenLink("https://example.org");
    const int browser = waitFor("xdg-open");
    const Task<bool> copy = pickers.Export(own);
    const int lost = waitFor("zenity");
    EXPECT_TRUE(runs(lost));
    Files::Write(own, "another");

    desktop.Install("zenity", "echo " + own);
    const Task<std::string> next = pickers.PickPicture("");
    EXPECT_FALSE(runs(lost));
    EXPECT_TRUE(RunFor(*world, [&] { return next.IsDone() && copy.IsDone(); }));
    EXPECT_FALSE(copy.Result()) << "the lost one counts as cancelled";
    EXPECT_EQ(Files::Read(next.Result()), "another");

    std::filesystem::remove(desktop.folder.path + "/zenity.id");
    desktop.Install("zenity", "echo $$ >" + desktop.folder.path + "/zenity.id; exec /bin/sleep 60");
    pickers.PickPicture("");
    const int open = waitFor("zenity");
    EXPECT_TRUE(runs(open));
    world.reset();
    EXPECT_FALSE(runs(open));
    EXPECT_TRUE(runs(browser)) << "the page that he reads stays";
    kill(browser, SIGKILL);
}

// The file may be deleted as soon as the player is asked where to save it.
TEST(Pickers, SaveWhatTheFileHeldWhenTheyWereAsked) {
    TestWorld world;
    Desktop desktop;
    const std::string own = desktop.folder.path + "/cat.png", saved = desktop.folder.path + "/saved.png";
    Files::Write(own, "picture");
    desktop.Install("zenity", "echo " + saved);
    const Task<bool> copy = Platform().pickers.Export(own);
    Files::Delete(own);
    EXPECT_TRUE(RunFor(world, [&] { return copy.IsDone(); }) && copy.Result());
    EXPECT_EQ(Files::Read(saved), "picture");
}

TEST(Platform, WithoutABrowserThePlayerReadsTheAddress) {
    TestWorld world;
    Desktop desktop;
    const std::string page = "https://example.org/a?b=c";
    const std::string told = "No browser could be opened. The page is " + page + ";";
    EXPECT_TRUE(Platform().OpenLink(page));
    EXPECT_EQ(std::exchange(desktop.told, ""), told) << "xdg-open is missing";
    desktop.Install("xdg-open", "exit 3");
    EXPECT_TRUE(Platform().OpenLink(page));
    EXPECT_TRUE(RunFor(world, [&] { return !desktop.told.empty(); }));
    EXPECT_EQ(std::exchange(desktop.told, ""), told) << "it finds no browser";
    EXPECT_EQ(desktop.Given(), "xdg-open|" + page + "\n");
    desktop.Install("xdg-open", "echo noise; : >" + desktop.folder.path + "/opened");
    EXPECT_TRUE(Platform().OpenLink(page));
    EXPECT_TRUE(RunFor(world, [&] { return std::filesystem::exists(desktop.folder.path + "/opened"); }));
    for (int i = 0; i < 20; ++i, usleep(5000)) world.Step(0.001);
    EXPECT_EQ(desktop.told, "");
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
