#include "engine/net/Web.h"

#include <gtest/gtest.h>

#include "support/TestWorld.h"
#include "support/WebServer.h"

using namespace engine;

namespace {

using Answer = WebServer::Answer;

class WebTest : public testing::Test {
protected:
    TestWorld world;

    WebAnswer Fetch(WebRequest request) {
        auto answer = Web().Send(std::move(request));
        EXPECT_FALSE(answer.IsDone());
        EXPECT_TRUE(world.HasOpenWork());
        EXPECT_TRUE(world.RunUntil([&] { return answer.IsDone(); }));
        return answer.Result();
    }
};

WebRequest Post(std::string address, std::string body) {
    WebRequest request(std::move(address));
    request.body = std::move(body);
    return request;
}

}  // namespace

TEST_F(WebTest, SendsAndReceives) {
    WebServer server([](auto& request) { return Answer(request.method + " " + request.body); });
    EXPECT_EQ(Fetch(server.Address("/list?select=*")).body, "GET ");
    const std::string bytes("a\0b", 3);
    EXPECT_EQ(Fetch(Post(server.Address(), bytes)).body, "POST " + bytes);
    EXPECT_EQ(Fetch(Post(server.Address(), "")).body, "POST ");
    EXPECT_FALSE(world.HasOpenWork());
    EXPECT_EQ(server.Requests()[0].path, "/list?select=*");

    const auto png = Texture(3, 2, Color(1, 0, 0)).ToPng();
    WebServer pictures([&](auto&) { return Answer(std::string(png.begin(), png.end())); });
    EXPECT_EQ(Fetch(pictures.Address()).Picture()->Width(), 3);
    EXPECT_EQ(Fetch(server.Address()).Picture(), nullptr);
}

TEST_F(WebTest, EveryFailureIsOne) {
    WebServer server([](auto& request) {
        if (request.path == "/loop") return Answer::Redirection(302, "/loop");
        if (request.path == "/file") return Answer::Redirection(302, "file:///etc/hostname");
        return Answer("no such thing", 404);
    });
    const auto missing = Fetch(server.Address("/none"));
    EXPECT_FALSE(missing.Succeeded());
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.body, "no such thing");

    for (const std::string& address :
         {std::string(), std::string("file:///etc/hostname"), std::string("http://127.0.0.1:1/"),
          server.Address("/loop"), server.Address("/file")}) {
        const auto answer = Fetch(address);
        EXPECT_FALSE(answer.Succeeded()) << address;
        EXPECT_EQ(answer.body, "") << address;
    }
    WebRequest request(server.Address());
    request.largest = 5;
    EXPECT_EQ(Fetch(request).error, "the answer is too large");
    request.headers = {{"Range", "0\r\nHost: other"}};
    EXPECT_EQ(Fetch(request).error, "a header holds a line break");

    Web().SetReachable(false);
    EXPECT_FALSE(Web().IsReachable());
    EXPECT_EQ(Fetch(server.Address()).status, 0);
}

TEST_F(WebTest, KeysGoOnlyToTheirHost) {
    WebServer other([](auto&) { return Answer("other"); });
    WebServer server([&](auto& request) {
        if (request.path == "/here") return Answer::Redirection(307, "/there");
        if (request.path == "/away") return Answer::Redirection(302, other.Address());
        return Answer("own");
    });
    auto fetch = [&](const std::string& address) {
        WebRequest request = Post(address, "order");
        request.headers = {{"Authorization", "Bearer 1"}, {"Accept", "text/plain"}};
        request.secrets = {{"apikey", "key"}};
        request.secretsFor = server.Address("/rest");
        return Fetch(request).body;
    };
    EXPECT_EQ(fetch(server.Address("/here")), "own");
    const auto own = server.Requests();
    ASSERT_EQ(own.size(), 2u);
    for (auto& request : own) {
        EXPECT_EQ(request.headers.at("apikey"), "key");
        EXPECT_EQ(request.body, "order");
    }

    EXPECT_EQ(fetch(server.Address("/away")), "other");
    EXPECT_EQ(fetch(other.Address()), "other");
    const auto foreign = other.Requests();
    EXPECT_FALSE(foreign[0].headers.contains("apikey"));
    EXPECT_FALSE(foreign[0].headers.contains("authorization"));
    EXPECT_EQ(foreign[0].headers.at("accept"), "text/plain");
    EXPECT_EQ(foreign[0].method, "GET");
    EXPECT_FALSE(foreign[1].headers.contains("apikey"));
}

TEST_F(WebTest, TellsProgressAndGivesUpInTime) {
    WebServer server([](auto&) {
        Answer answer(std::string(1000, 'x'));
        answer.pause = 0.3f;
        return answer;
    });
    std::vector<float> progress;
    WebRequest request(server.Address());
    request.onProgress = [&](float part) { progress.push_back(part); };
    EXPECT_TRUE(Fetch(request).Succeeded());
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_NE(std::find(progress.begin(), progress.end(), 0.5f), progress.end());

    const double before = world.Time().RealNow();
    request.timeout = 0.1f;
    EXPECT_FALSE(Fetch(request).Succeeded());
    EXPECT_LT(world.Time().RealNow(), before + 0.2);
}

TEST_F(WebTest, OneAnswerLeadsToTheNextRequest) {
    WebServer server([](auto& request) { return Answer(request.path); });
    auto chain = [](std::string address) -> Task<std::string> {
        std::string paths;
        for (const char* path : {"/a", "/b", "/c"}) paths += (co_await Web().Send(address + path)).body;
        co_return paths;
    };
    auto paths = chain(server.Address(""));
    ASSERT_TRUE(world.RunUntil([&] { return paths.IsDone(); }));
    EXPECT_EQ(paths.Result(), "/a/b/c");
    chain(server.Address(""));  // the world ends while this request is under way
    EXPECT_EQ(WebEncode("a b&c=ü"), "a%20b%26c%3D%C3%BC");
}
