#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

// Runs the tests of a program. Several processes can share them, so that all have work until the end. Each process gets
// the name of a common file and a number of its own, from 1 on: "TESTS_SHARED=FILE:NUMBER:HOW_MANY".

namespace {

using Taken = std::atomic<bool>;  // whether a process has taken the test

std::vector<std::string> AllTests() {
    std::vector<std::string> names;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int suite = 0; suite < all.total_test_suite_count(); ++suite) {
        const auto& tests = *all.GetTestSuite(suite);
        for (int test = 0; test < tests.total_test_count(); ++test)
            names.push_back(std::string(tests.name()) + '.' + tests.GetTestInfo(test)->name());
    }
    return names;
}

// Prints only failures. The library's own printer would report each test as a run of its own.
class Failures : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& part) override {
        if (part.failed()) std::printf("%s:%d: %s\n", part.file_name(), part.line_number(), part.message());
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (test.result()->Failed())
            std::printf("Failed after %.1f s: %s.%s\n\n", double(test.result()->elapsed_time()) / 1000,
                        test.test_suite_name(), test.name());
        std::fflush(stdout);
    }
};

// Names the test that crashes, before the process ends.
[[maybe_unused]] void TellCrash(int signal) {
    if (const auto* test = testing::UnitTest::GetInstance()->current_test_info())
        std::printf("Crashed: %s.%s\n", test->test_suite_name(), test->name());
    std::fflush(stdout);
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

bool Passes(const std::string& test) {
    GTEST_FLAG_SET(filter, test);
    return RUN_ALL_TESTS() == 0;
}

int RunShare(const char* file, size_t own, size_t processes) {
    const std::vector<std::string> tests = AllTests();
    const int opened = open(file, O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (opened < 0 || ftruncate(opened, off_t(tests.size())) != 0) return perror(file), 2;
    auto* taken = static_cast<Taken*>(mmap(nullptr, tests.size(), PROT_READ | PROT_WRITE, MAP_SHARED, opened, 0));
    if (taken == MAP_FAILED) return perror(file), 2;

    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    listeners.Append(new Failures);

    bool failed = false;
    // Each process begins at another place: neighbouring tests need the same maps and models, which a process loads
    // only once.
    for (size_t i = 0; i < tests.size(); ++i) {
        const size_t test = (i + tests.size() * (own - 1) / processes) % tests.size();
        if (!taken[test].exchange(true) && !Passes(tests[test])) failed = true;
    }
    return failed;
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
#ifndef __SANITIZE_ADDRESS__  // the sanitizer's report also says where
    for (const int crash : {SIGSEGV, SIGABRT}) std::signal(crash, &TellCrash);
#endif
    const char* shared = std::getenv("TESTS_SHARED");
    if (!shared) return RUN_ALL_TESTS();
    char file[4096];
    unsigned own = 0, processes = 0;
    if (std::sscanf(shared, "%4095[^:]:%u:%u", file, &own, &processes) != 3 || own < 1 || own > processes)
        return std::fprintf(stderr, "TESTS_SHARED is FILE:NUMBER:HOW_MANY\n"), 2;
    return RunShare(file, own, processes);
}
