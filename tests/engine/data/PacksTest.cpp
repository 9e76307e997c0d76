#include "engine/data/Packs.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/Archive.h"
#include "support/TestWorld.h"
#include "support/WebServer.h"

using namespace engine;

namespace {

const std::vector<std::pair<std::string, std::string>> content = {
    {"Scenes/Desert.scene", ""}, {"Scenes/Caves.scene", ""}, {"Texts/Name.txt", "Police car"}};

PackAnswer Download(TestWorld& world, const std::string& address, int version = 0) {
    auto answer = Packs().Download(address, version);
    EXPECT_FALSE(answer.IsDone());
    EXPECT_TRUE(world.RunUntil([&] { return answer.IsDone(); }));
    return answer.Result();
}

}  // namespace

TEST(Packs, AreFoldersAndArchives) {
    TestWorld world;
    TemporaryFolder disk;
    for (auto& [name, text] : content) ASSERT_TRUE(Files::Write(disk.path / "Maps" / name, text));
    ASSERT_TRUE(Files::Write(disk.path / "cars.pack", MakeArchive(content)));

    for (auto& [file, name] : {std::pair("Maps", "Maps"), std::pair("cars.pack", "cars")}) {
        std::string problem;
        PackRef pack = Packs().Open(disk.path / file, &problem);
        ASSERT_TRUE(pack) << problem;
        EXPECT_EQ(pack->Name(), name);
        EXPECT_EQ(pack->ScenePaths(), (std::vector<std::string>{"Scenes/Caves", "Scenes/Desert"}));
        EXPECT_EQ(*pack->Load<std::string>("Texts/Name"), "Police car");
        EXPECT_EQ(Packs().Open(disk.path / file), pack);
        EXPECT_EQ(Packs().Find(name), pack);
        pack.reset();
        EXPECT_FALSE(Packs().Find(name));
    }
    std::string problem;
    EXPECT_FALSE(Packs().Open(disk.path / "none", &problem));
    EXPECT_EQ(problem, "there is no such file");
}

TEST(Packs, AreDownloadedOnceForEachVersion) {
    TemporaryFolder stored;
    WebServer server([](auto&) { return WebServer::Answer(MakeArchive(content)); });
    const std::string address = server.Address("/1.0/policecar.pack?key=1");
    {
        TestWorld world(stored.path);
        EXPECT_FALSE(Packs().IsCached(address));
        // Two downloads of one pack at the same time share the pack.
        auto first = Packs().Download(address), second = Packs().Download(address);
        ASSERT_TRUE(world.RunUntil([&] { return first.IsDone() && second.IsDone(); }));
        EXPECT_EQ(first.Result().error + second.Result().error, "");
        EXPECT_EQ(first.Result().pack, second.Result().pack);
        EXPECT_EQ(first.Result().pack->Name(), "policecar");
    }
    TestWorld world(stored.path);
    const size_t requests = server.Requests().size();
    EXPECT_TRUE(Packs().IsCached(address));
    EXPECT_EQ(*Download(world, address).pack->Load<std::string>("Texts/Name"), "Police car");
    EXPECT_EQ(server.Requests().size(), requests);
    EXPECT_TRUE(Download(world, address, 2).pack);
    EXPECT_EQ(server.Requests().size(), requests + 1);
    EXPECT_FALSE(Packs().IsCached(address));
    EXPECT_TRUE(Packs().IsCached(address, 2));
}

TEST(Packs, RefusesWhatIsDamagedOrWouldLeaveItsFolder) {
    TestWorld world;
    const std::string archive = MakeArchive(content);
    std::vector<std::string> bad = {"", "hello", archive.substr(0, archive.size() / 2)};
    for (const char* name : {"../escaped", "/tmp/escaped", "a/../../escaped", "a//b", ".hidden", "a\\b"})
        bad.push_back(MakeArchive({{"good", "1"}, {name, "2"}}));
    size_t next = 0;
    WebServer server(
        [&](auto&) { return next < bad.size() ? WebServer::Answer(bad[next]) : WebServer::Answer("", 500); });
    for (; next <= bad.size(); ++next) {
        const PackAnswer answer = Download(world, server.Address("/pack"));
        EXPECT_FALSE(answer.pack) << next;
        EXPECT_NE(answer.error, "") << next;
        EXPECT_FALSE(Packs().IsCached(server.Address("/pack")));
    }
    for (auto& file : std::filesystem::recursive_directory_iterator(Files::Root()))
        EXPECT_TRUE(file.is_directory()) << file.path();
}
