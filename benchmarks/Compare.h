#pragma once

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <vector>

// Benchmarks call this now and then while they run. main() ends a benchmark that hasn't called it for a minute.
inline void GoesOn() { alarm(60); }

// Seconds that a piece of work takes.
template <class F> double Measure(F work) {
    GoesOn();
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Seconds that the processor spends on `work` in this thread, which other programs on the machine hardly change.
template <class F> double MeasureWork(F work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    GoesOn();
    const double start = now();
    work();
    return now() - start;
}

// Runs both sides in turn, so that other load on the machine slows both down alike. Prints their medians in
// microseconds and the ratio: `name ours theirs ratio`.
template <class Ours, class Theirs> void Compare(const char* name, Ours ours, Theirs theirs, int rounds = 101) {
    std::vector<double> a, b;
    for (int i = 0; i < rounds; ++i) {
        a.push_back(MeasureWork(ours));
        b.push_back(MeasureWork(theirs));
    }
    auto median = [](std::vector<double>& times) {
        std::nth_element(times.begin(), times.begin() + times.size() / 2, times.end());
        return times[times.size() / 2] * 1e6;
    };
    const double left = median(a), right = median(b);
    std::printf("%s %.2f %.2f %.2f\n", name, left, right, left / right);
}
