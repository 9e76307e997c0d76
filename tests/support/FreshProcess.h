#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

// For tests that start copies of their process, which takes far longer once the process has played whole maps. Runs the
// current test again in a new process, and returns whether this is that new process. If it returns false, the test must
// end.
inline bool IsFreshProcess() {
    if (std::getenv("FRESH_PROCESS")) return true;
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const std::string again =
        "env -u TESTS_SHARED -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX FRESH_PROCESS=1 /proc/$PPID/exe ";
    EXPECT_EQ(std::system((again + "--gtest_filter=" + test->test_suite_name() + "." + test->name()).c_str()), 0);
    return false;
}
