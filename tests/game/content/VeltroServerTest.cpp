#include "content/VeltroServer.h"

#include <gtest/gtest.h>

#include "content/CloudManager.h"
#include "content/ContentPresets.h"
#include "engine/data/Files.h"
#include "engine/platform/Platform.h"
#include "modes/roleplay/plots/LandRegistry.h"
#include "support/MakersServer.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using Veltro::Server::API::NameCheckStatus;

// A player who asks the maker's servers.
class VeltroServerTest : public testing::Test {
protected:
    VeltroServerTest() {
        server.Introduce();
        Platform().device.id = "c0ffee";
    }

    // Runs an operation that takes its callback last, and returns the answer.
    std::optional<std::string> Ask(const std::function<void(VeltroServer::Callback)>& operation) {
        bool answered = false;
        std::optional<std::string> given;
        operation([&](std::optional<std::string> answer) {
            answered = true;
            given = std::move(answer);
        });
        EXPECT_FALSE(answered) << "it calls back in a later frame";
        EXPECT_TRUE(world.RunUntil([&] { return answered; }));
        return given;
    }
    std::vector<NameCheckStatus> Check(const std::string& name) {
        std::optional<std::vector<NameCheckStatus>> given;
        VeltroServer::IsContentNameAvailable(name, [&](auto statuses) { given = std::move(statuses); });
        EXPECT_TRUE(world.RunUntil([&] { return given.has_value(); })) << name;
        return given.value_or(std::vector<NameCheckStatus>());
    }
    SpriteRef Fetch(const std::string& link) {
        std::optional<SpriteRef> given;
        VeltroServer::GetImage(link, [&](SpriteRef sprite) { given = sprite; });
        EXPECT_TRUE(world.RunUntil([&] { return given.has_value(); })) << link;
        return given.value_or(nullptr);
    }
    void ExpectNoSecretsInTheLog() {
        for (const LogKind kind : {LogKind::Info, LogKind::Warning, LogKind::Error})
            for (const char* secret : {"c0ffee", MakersServer::token, MakersServer::plotToken})
                EXPECT_FALSE(world.Logged(kind, secret)) << secret;
    }

    MakersServer server;
    TestWorld world;
};

std::string Png(int size) {
    const auto bytes = Texture(size, size, Color(1, 0, 0)).ToPng();
    return {bytes.begin(), bytes.end()};
}

TEST_F(VeltroServerTest, KnowsWhatThePlayerOwns) {
    EXPECT_EQ(Ask([](auto done) { VeltroServer::GetCoinsAmount(done); }), "120");
    Ask([](auto done) { VeltroServer::UpdateCoinsAmount(done, 7); });
    EXPECT_EQ(Ask([](auto done) { VeltroServer::GetCoinsAmount(done); }), "7");
    EXPECT_EQ(Ask([](auto done) { VeltroServer::GetPlayersPropertiesAll(done); }), "[]");
    Ask([](auto done) { VeltroServer::AddPlayersProperty(done, 3, 12); });
    EXPECT_EQ(Ask([](auto done) { VeltroServer::GetPlayersPropertiesAll(done); }), R"({"12":"3"})");
    Ask([](auto done) { VeltroServer::SetPlotData(4, "a \"house\"", done); });
    EXPECT_EQ(Ask([](auto done) { VeltroServer::GetPlotData(done); }), R"({"plot":4,"data":"a \"house\""})");
    const std::string body = server.Requests()[4].body;
    EXPECT_EQ(body, R"({"userid" : "c0ffee", "property_id": 3, "property_plot_id": 12})");
    ExpectNoSecretsInTheLog();
}

TEST_F(VeltroServerTest, KeepsHousesAndPlotsOnThisMachineWithoutTheMaker) {
    const TemporaryFolder data;
    const Files::Path file = data.path / "LandRegistry.json";
    const std::string brother = R"({"deviceId":"ben","plot":5,"data":"his"})";  // plays with -veltroDeviceId ben
    for (const char* day : {"today", "tomorrow"}) {
        TestWorld run(data.path);
        Platform().device.id = std::string(32, 'c');
        const auto ask = [&](const std::function<void(VeltroServer::Callback)>& operation) {
            std::string given = "not yet";
            operation([&](std::optional<std::string> answer) { given = answer.value_or("nothing"); });
            EXPECT_EQ(given, "not yet") << "it calls back in a later frame";
            run.RunFrames(2);
            return given;
        };
        const auto plot = [&] { return ask([](auto done) { VeltroServer::GetPlotData(done); }); };
        const auto houses = [&] { return ask([](auto done) { VeltroServer::GetPlayersPropertiesAll(done); }); };
        if (day == std::string("today")) {
            EXPECT_EQ(houses(), "[]");
            EXPECT_EQ(plot(), "{}");
            for (const auto& [house, place] : {std::pair(3, 12), {5, 4}, {7, 12}})
                EXPECT_EQ(ask([&](auto done) { VeltroServer::AddPlayersProperty(done, house, place); }), "");
            EXPECT_TRUE(LandRegistry::AnswerLocally("setPlotData", brother));
            EXPECT_EQ(plot(), "{}") << "it isn't his";
            VeltroServer::SetPlotData(4, "a \"house\"", {});  // the game ends at once, without waiting for the answer
            continue;
        }
        EXPECT_EQ(houses(), R"({"12":"7","4":"5"})");
        EXPECT_EQ(plot(), R"({"plot":4,"data":"a \"house\""})");
        // Such as after the folder was copied over that of another computer.
        Platform().device.id = std::string(32, 'a');
        EXPECT_EQ(houses(), R"({"12":"7","4":"5"})");
        EXPECT_EQ(plot(), R"({"plot":4,"data":"a \"house\""})");
        EXPECT_EQ(LandRegistry::AnswerLocally("getPlotData", brother), R"({"plot":5,"data":"his"})");
        ASSERT_TRUE(Files::Write(file, "damaged"));
        EXPECT_EQ(plot(), "{}") << "he can go on";
        EXPECT_FALSE(Files::Exists(file)) << "and what can be saved from it is still there";
        ASSERT_TRUE(Files::MakeFolder(file / "in the way"));
        EXPECT_EQ(ask([](auto done) { VeltroServer::SetPlotData(1, "", done); }), "nothing") << "it is not stored";
    }
}

TEST_F(VeltroServerTest, SaysNothingWhenNobodyAnswers) {
    server.AnswerInstead("/rest/v1/rpc/GetAllContentCount", WebServer::Answer("not for c0ffee", 500));
    server.AnswerInstead("/multiplayer/rp/getPlotData", WebServer::Answer("not for c0ffee", 404));
    EXPECT_FALSE(Ask([](auto done) { VeltroServer::GetContentAmount(done); }));
    EXPECT_FALSE(Ask([](auto done) { VeltroServer::GetPlotData(done); }));
    Platform().settings.clear();
    EXPECT_FALSE(Ask([](auto done) { VeltroServer::GetContentAmount(done); })) << "without an address";
    EXPECT_EQ(Check("Castle"), std::vector{NameCheckStatus::None});
    ExpectNoSecretsInTheLog();
}

TEST_F(VeltroServerTest, ChecksNames) {
    server.Share("Castle \"1\" & more", "{}");
    const std::string longest(CloudManager::maxNameLenght, 'x');
    const struct {
        std::string name;
        std::vector<NameCheckStatus> said;
        bool asks = true;
    } cases[] = {
        {"Castle \"1\" & more", {NameCheckStatus::IsNotAvaliable}},
        {"Castle", {NameCheckStatus::Avaliable}},
        {"[", {NameCheckStatus::Avaliable}},
        {"", {NameCheckStatus::IsNotAvaliable}},
        {longest, {NameCheckStatus::Avaliable}},
        {longest + "x", {NameCheckStatus::TooLong}, false},
        {"Zamek “5” – €", {NameCheckStatus::Avaliable}},
        {"Замок", {NameCheckStatus::ContainsNotOnlyLatin}, false},
        {"Château", {NameCheckStatus::ContainsNotOnlyLatin}, false},
        {longest + "Ж", {NameCheckStatus::TooLong, NameCheckStatus::ContainsNotOnlyLatin}, false},
    };
    for (const auto& [name, said, asks] : cases) {
        const size_t before = server.Requests().size();
        EXPECT_EQ(Check(name), said) << name;
        EXPECT_EQ(server.Requests().size() - before, asks ? 1u : 0u) << name;
    }
}

TEST_F(VeltroServerTest, KeepsPicturesAndSendsTokensOnlyToTheMaker) {
    std::string address;
    VeltroServer::UploadImage(Png(8), "castle", [&](auto given) { address = given; });
    ASSERT_TRUE(world.RunUntil([&] { return !address.empty(); }));
    EXPECT_EQ(address, server.Address("/storage/v1/object/kelvary_icons/castle.png"));
    ASSERT_TRUE(Fetch(address));
    const size_t asked = server.Requests().size();
    ASSERT_TRUE(Fetch(address));
    EXPECT_EQ(server.Requests().size(), asked) << "it is kept";

    // A file that was damaged is fetched again.
    const Files::Path kept = Files::Root() / "CloudIcons" / "castle.png";
    ASSERT_TRUE(Files::Write(kept, "damaged"));
    EXPECT_TRUE(Fetch(address));
    EXPECT_EQ(server.Requests().size(), asked + 1);

    // Players may name any host in what they share, also one in the home network. No such host is asked.
    WebServer other([](auto&) { return WebServer::Answer(Png(16)); });
    const std::string away = "/storage/v1/object/kelvary_icons/away.png";
    server.AnswerInstead(away, WebServer::Answer::Redirection(302, other.Address("/b/castle.png")));
    for (const std::string& link : {other.Address("/b/castle.png"), server.Address(away)}) EXPECT_FALSE(Fetch(link));
    EXPECT_TRUE(other.Requests().empty());

    const std::string links[] = {"file:///etc/passwd", "", "..", server.Address("/.."), address + "/../../../../x"};
    for (const std::string& link : links) Fetch(link);
    for (const Files::Path& file : Files::List(Files::Root() / "CloudIcons"))
        EXPECT_TRUE(file.filename() == "castle.png" || file.string().ends_with(".web.png")) << file;
    server.AnswerInstead("/storage/v1/object/kelvary_icons/huge.png", WebServer::Answer(std::string(9 << 20, 'x')));
    server.AnswerInstead("/storage/v1/object/kelvary_icons/large.png", WebServer::Answer(Png(4000)));
    for (const char* name : {"huge", "large", "missing"})
        EXPECT_FALSE(Fetch(server.Address(std::string("/storage/v1/object/kelvary_icons/") + name + ".png"))) << name;
    ExpectNoSecretsInTheLog();
}

TEST_F(VeltroServerTest, GivesUpAnUploadAfterThreeAttempts) {
    const char* answers[] = {"a page about .png files", "{\"Key\": \"\"}", "[]"};
    for (const char* answer : answers) {
        server.AnswerInstead("/storage/v1/object/kelvary_icons/castle.png", WebServer::Answer(answer));
        const size_t before = server.Requests().size();
        std::optional<std::string> address;
        VeltroServer::UploadImage(Png(8), "castle", [&](auto given) { address = given; });
        ASSERT_TRUE(world.RunUntil([&] { return address.has_value(); })) << answer;
        EXPECT_EQ(address, "");
        EXPECT_EQ(server.Requests().size() - before, 3u);
    }
}

TEST_F(VeltroServerTest, TakesAnotherIdentityFromTheCommandLineOrEnvironment) {
    const struct {
        const char *option, *variable, *id;
    } cases[] = {{"", "  \t", "c0ffee"}, {"", "other", "other"}, {"mine", "other", "mine"}};
    for (const auto& [option, variable, id] : cases) {
        TestWorld fresh;
        Platform().device.id = "c0ffee";
        Platform().settings["deviceId"] = option;
        setenv("VELTRO_DEVICE_ID", variable, 1);
        EXPECT_EQ(VeltroServer::deviceId(), id);
        unsetenv("VELTRO_DEVICE_ID");
        EXPECT_EQ(VeltroServer::deviceId(), id) << "it is looked for once";
        EXPECT_EQ(VeltroServer::ShownId(), VeltroServer::CreateMD5("c0ffee"));
    }
}

TEST(VeltroServerTexts, HaveTheirForms) {
    EXPECT_EQ(VeltroServer::CreateMD5("abc"), "90-01-50-98-3C-D2-4F-B0-D6-96-3F-7D-28-E1-7F-72");
    EXPECT_EQ(VeltroServer::CreateMD5(std::string(70, 'a')), "0F-5C-6C-4E-74-0B-FC-C0-8C-3C-26-CC-B2-67-3D-46");
    EXPECT_EQ(VeltroServer::CreateMD5("é"), VeltroServer::CreateMD5("?"));
    EXPECT_EQ(VeltroServer::ColorToHex(Color(1, 0.92156863f, 0.015686275f)), "#FFEB04FF");
    const std::pair<const char*, bool> links[] = {{"", false},
                                                  {"https://a.example/x.png", true},
                                                  {"HTTP://a.example?x", true},
                                                  {"a.example", true},
                                                  {"localhost", false},
                                                  {"ftp://a.example", false},
                                                  {"a..example", false},
                                                  {"a.example:80", false},
                                                  {"iVBORw0KGg", false},
                                                  {"a.b/x\ny", false}};
    for (const auto& [link, valid] : links) EXPECT_EQ(VeltroServer::IsValidURL(link), valid) << link;
    const DateTime before = DateTime::FromParts(1969, 12, 31, 23, 59, 59);
    EXPECT_EQ(VeltroServer::ToUnixTimeSeconds(before.AddSeconds(0.5)), -1);
    EXPECT_EQ(VeltroServer::FromUnixTimeSeconds(-1), before);
}

}  // namespace
}  // namespace game
