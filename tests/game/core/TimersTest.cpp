/*
 * Checks how dates and seconds become texts, and how three kinds of countdown run out. The tests
 * create a TestWorld before they touch the clock, then move its date by hand or let real seconds
 * pass. TimerGlobal picks up an earlier start by its name, TimerLocal counts from StartNew, and
 * EventTimer counts to a start date plus a number of days. Lambdas count the ends, so one missing
 * or one too many shows.
 */
#include <gtest/gtest.h>

#include "core/DateConverter.h"
#include "core/EventTimer.h"
#include "core/TimerGlobal.h"
#include "core/TimerLocal.h"
#include "engine/data/Preferences.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(DateConverter, CountsDownInTexts) {
    TestWorld world;
    EXPECT_EQ(DateConverter::StringDateToDateTime("01.02.26"), DateTime::FromParts(2026, 2, 1));
    world.Time().SetDate(DateTime::FromParts(2026, 5, 1, 9));
    // A text in another form, or a day that does not exist, yields the date of the world's clock.
    for (auto wrong : {"1.2.26", "01/02/26", "31.02.26"})
        EXPECT_EQ(DateConverter::StringDateToDateTime(wrong), world.Time().LocalDate()) << wrong;
    // Hours and days appear only once they are reached: 90061 is 86400 + 3600 + 60 + 1, one of
    // each unit.
    const std::pair<float, const char*> cases[] = {{59, "00:59"},          {3600, "01:00:00"},     {3630, "01:00:30"},
                                                   {90061, "01:01:01:01"}, {86400, "01:00:00:00"}, {0, "00:00"},
                                                   {-5, "00:00"}};
    for (auto& [seconds, text] : cases) EXPECT_EQ(DateConverter::GetTimeLeft(seconds), text);
    EXPECT_EQ(DateConverter::GetTimeLeftToDate(world.Time().UtcDate(), false), "00:00:00:00");
    EXPECT_EQ(DateConverter::GetTimeLeftToDate(world.Time().UtcDate().AddSeconds(65), false), "01:05");
    EXPECT_EQ(TimeFormatter::FormatTime(125.9f), "02:05");
    EXPECT_EQ(TimeFormatter::FormatTime(6000), "100:00");
}

TEST(TimerGlobal, GoesOnWhileTheGameIsClosed) {
    TestWorld world;
    int finished = 0;
    auto finish = [&] { ++finished; };
    TimerGlobal timer("box", 25 * 60 + 3, finish);
    world.Time().SetDate(world.Time().UtcDate().AddSeconds(-4));
    EXPECT_EQ(timer.RemainingTimeFormatted(), "25:03:04");
    world.Time().SetDate(world.Time().UtcDate().AddDays(1));
    // The length is in minutes, 90180 seconds here. The clock now stands 86396 seconds after the
    // start, which leaves 3784, or 01:03:04.
    EXPECT_EQ(TimerGlobal("box", 25 * 60 + 3, finish).RemainingTimeFormatted(), "01:03:04") << "it continues";
    world.Time().SetDate(world.Time().UtcDate().AddDays(1));
    TimerGlobal late("box", 25 * 60 + 3, finish);
    EXPECT_EQ(finished, 1) << "it ran out meanwhile";
    EXPECT_FALSE(late.IsRunning());
    EXPECT_FALSE(Preferences().Has("CountdownTimer_box"));
    late.Tick();
    EXPECT_EQ(finished, 2) << "a tick at zero always calls back";

    TimerGlobal first("again", 1, {});
    world.Time().SetDate(world.Time().UtcDate().AddDays(1));
    std::optional<TimerGlobal> next;
    // The old run is over, so the callback comes from within the constructor. The timer built
    // there under the same name must get its full minute and not the start of a day ago.
    TimerGlobal("again", 1, [&] { next.emplace("again", 1, finish); });
    EXPECT_EQ(next->RemainingTime(), 60) << "one that its end starts anew goes on";
}

// Small corrections of the clock change nothing. A timer that was started while the clock was years ahead ends at once.
TEST(TimerGlobal, AClockThatWentWrongStopsNothing) {
    // Each row holds the seconds passed, the length and the seconds left. A clock 5 seconds behind
    // the start only adds to the wait, but 101 behind a wait of 100 ends it.
    const std::tuple<double, double, double> cases[] = {{0, 100, 100},  {60, 100, 40},  {100, 100, 0},
                                                        {-5, 100, 105}, {-101, 100, 0}, {-1e8, 100, 0}};
    for (const auto& [passed, wait, left] : cases) EXPECT_EQ(TimerGlobal::SecondsLeft(passed, wait), left) << passed;
    TestWorld world;
    const DateTime now = world.Time().UtcDate();
    world.Time().SetDate(now.AddDays(1500));
    TimerGlobal("box", 60, {});
    world.Time().SetDate(now);
    int finished = 0;
    EXPECT_FALSE(TimerGlobal("box", 60, [&] { ++finished; }).IsRunning());
    EXPECT_EQ(finished, 1);
}

TEST(TimerLocal, RaisesItsEndOnce) {
    TestWorld world;
    Logic::TimerLocal timer;
    int finished = 0;
    timer.OnTimerFinished.Add([&] { ++finished; });
    EXPECT_TRUE(timer.Finished());
    timer.StartNew(3);
    world.RunRealSeconds(0.5);
    timer.Tick();
    EXPECT_EQ(timer.GetTimeSec(), 2) << "halves go to the even number";
    world.RunRealSeconds(2.7);
    timer.Tick();
    timer.Tick();
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(timer.CurrentTime, 0);
}

TEST(EventTimer, EndsOnItsDate) {
    TestWorld world;
    world.Time().SetDate(DateTime::FromParts(2026, 3, 10, 23, 55));
    Logic::EventTimer timer;
    int finished = 0;
    timer.OnTimerFinished.Add([&] { ++finished; });
    // Seven days from 6 March end at midnight on 13 March, 2 days and 5 minutes from now.
    timer.Initialize("spring", "06.03.26", 7);
    EXPECT_EQ(timer.GetRemainingTime_DHM(), "2d 0h 5m ");
    world.Time().SetDate(DateTime::FromParts(2026, 3, 12, 20, 39, 51));
    EXPECT_EQ(timer.GetRemainingTime_DHM(), " 3h 20m 9s");
    timer.Tick();
    EXPECT_FALSE(timer.Finished());
    world.Time().SetDate(DateTime::FromParts(2026, 3, 13));
    timer.Tick();
    timer.Tick();
    EXPECT_EQ(finished, 1);
    // This end, 8 January, is long past, so Initialize raises it without a tick.
    timer.Initialize("winter", "01.01.26", 7);
    EXPECT_EQ(finished, 2);
}

}  // namespace
}  // namespace game
