#include "engine/data/Files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <set>

#include "support/TestWorld.h"

using namespace engine;

TEST(Files, KeepsTheOldFileWhenTheDiskIsFull) {
    TemporaryFolder folder;
    const auto path = folder.path / "Saves" / "Home.save";
    ASSERT_TRUE(Files::Write(path, "the old house"));

    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{100000, before.rlim_max};
    const auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    std::string problem;
    EXPECT_FALSE(Files::Write(path, std::string(200000, 'x'), &problem));
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);

    EXPECT_NE(problem, "");
    EXPECT_EQ(Files::Read(path), "the old house");
    const std::filesystem::directory_iterator all(path.parent_path());
    EXPECT_EQ(std::distance(begin(all), end(all)), 1) << "the unfinished file was left behind";
}

TEST(Files, AnInterruptedWriteLeavesAWholeFile) {
    TemporaryFolder folder;
    const auto path = folder.path / "save";
    ASSERT_TRUE(Files::Write(path, std::string(300000, 'a')));
    for (int round = 0; round < 20; ++round) {
        const pid_t child = fork();
        if (child == 0)
            for (char letter = 'b';; letter = letter == 'z' ? 'b' : char(letter + 1))
                Files::Write(path, std::string(300000, letter));
        usleep(useconds_t(1000 + round * 700));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);

        const auto stored = Files::Read(path);
        ASSERT_TRUE(stored);
        ASSERT_EQ(*stored, std::string(300000, (*stored)[0]));
    }
    EXPECT_EQ(Files::List(folder.path), std::vector{path});
}

TEST(Files, TellsAMissingFileFromAnUnreadableOne) {
    TemporaryFolder folder;
    std::string problem;
    EXPECT_FALSE(Files::Read(folder.path / "none", &problem));
    EXPECT_EQ(problem, "");
    EXPECT_FALSE(Files::Read(folder.path, &problem));
    EXPECT_NE(problem, "");
    EXPECT_FALSE(Files::Write(folder.path, "", &problem));
    EXPECT_NE(problem, "");
}

TEST(Files, ListsMovesAndSetsAside) {
    TemporaryFolder folder;
    for (const char* name : {"b.json", "a.json", "c.txt", "sub/d.json"})
        ASSERT_TRUE(Files::Write(folder.path / name, name));
    EXPECT_EQ(Files::List(folder.path, ".json"), (std::vector{folder.path / "a.json", folder.path / "b.json"}));
    EXPECT_EQ(Files::Folders(folder.path), std::vector{folder.path / "sub"});
    EXPECT_TRUE(Files::List(folder.path / "none").empty());

    EXPECT_FALSE(Files::Move(folder.path / "a.json", folder.path / "b.json"));
    EXPECT_EQ(Files::Read(folder.path / "b.json"), "b.json");
    EXPECT_TRUE(Files::Move(folder.path / "a.json", folder.path / "new" / "a.json"));
    EXPECT_EQ(Files::Read(folder.path / "new" / "a.json"), "a.json");

    // Two damaged files of one name are both kept, under hidden names.
    EXPECT_TRUE(Files::SetAside(folder.path / "b.json"));
    ASSERT_TRUE(Files::Write(folder.path / "b.json", "second"));
    EXPECT_TRUE(Files::SetAside(folder.path / "b.json"));
    EXPECT_EQ(Files::List(folder.path), std::vector{folder.path / "c.txt"});
    EXPECT_EQ(Files::Read(folder.path / ".b.json.1.damaged"), "b.json");
    EXPECT_EQ(Files::Read(folder.path / ".b.json.2.damaged"), "second");
}

TEST(Files, TheRootIsAWholePath) {
    TestWorld world;
    Files::SetRoot("kelvary-no-such-folder");
    EXPECT_EQ(Files::Root(), std::filesystem::current_path() / "kelvary-no-such-folder");
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {"My house (2)", "My house (2)"},
        {"../../etc/passwd", "etcpasswd"},
        {"..\\windows", "windows"},
        {"a\nb\x7F", "ab"},
        {std::string("a\0b", 3), "ab"},
        {".hidden", "hidden"},
        {" . ", {}},
        {"/", {}},
        {"", {}},
        {"Жук ", "Жук"},
        {"x" + std::string(200, 'y'), "x" + std::string(179, 'y')},
    };
    for (auto& [name, expected] : cases) EXPECT_EQ(Files::PlainName(name), expected) << name;

    std::string cut;
    for (int i = 0; i < 100; ++i) cut += "€";  // three bytes each
    EXPECT_EQ(Files::PlainName("ab" + cut)->size(), 2 + 59 * 3u);
}

TEST(Files, RemovesWhatAKilledGameLeftUnfinished) {
    TemporaryFolder folder;
    const auto saves = folder.path / "Saves";
    const pid_t child = fork();
    if (child == 0) {
        Files::Write(Files::Unfinished(saves / "Pack") / "half", "");
        Files::Write(Files::Unfinished(saves / "Home.save"), "half");
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    ASSERT_TRUE(Files::Write(saves / "Home.save", "whole"));
    const auto damaged = saves / ".Home.save.1.damaged", mine = Files::Unfinished(saves / "Home.save"),
               other = saves / (".Home.save." + std::to_string(getppid()) + "-0.new");
    for (auto& path : {damaged, mine, other}) ASSERT_TRUE(Files::Write(path, "kept"));
    TestWorld world(folder.path);
    std::set<std::filesystem::path> left;
    for (auto& entry : std::filesystem::directory_iterator(saves)) left.insert(entry.path());
    EXPECT_EQ(left, (std::set{saves / "Home.save", damaged, mine, other}));
}

TEST(Files, RefusesToReadATerabyte) {
    TestWorld world;
    const auto path = Files::Root() / "huge";
    ASSERT_TRUE(Files::Write(path, ""));
    ASSERT_EQ(truncate(path.c_str(), off_t(1) << 40), 0);
    std::string problem;
    EXPECT_FALSE(Files::Read(path, &problem));
    EXPECT_NE(problem, "");
    EXPECT_FALSE(Files::Read(path));
    EXPECT_TRUE(world.Logged(LogKind::Error, "too large"));
}
