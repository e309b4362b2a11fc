#include <gtest/gtest.h>

#include "platform/core/LocalTime.h"
#include "sdk/json/DateTimeText.h"

using namespace Veltrane;
using namespace std::chrono_literals;

namespace {

TEST(DateTimeTextTest, DatesAndTimes) {
    struct Case {
        const char *text, *stored;
    };
    for (auto [text, stored] : {
             Case{"2024-02-29T17:30:05", "2024-02-29T17:30:05"},
             Case{" 2024-02-29 ", "2024-02-29T00:00:00"},
             Case{"2024-02-29 7:05", "2024-02-29T07:05:00"},
             Case{"02/29/2024 05:30:05 PM", "2024-02-29T17:30:05"},
             Case{"2/9/2024 12:00 AM", "2024-02-09T00:00:00"},
             Case{"2024/02/29", "2024-02-29T00:00:00"},
             Case{"Wed, 21 Oct 2015 07:28:00 GMT", "2015-10-21T07:28:00"},
             Case{"2024-01-01T00:30:00.123456789Z", "2024-01-01T00:30:00"},
             Case{"2024-01-01T00:30:00+01:00", "2023-12-31T23:30:00"},
             Case{"0001-01-01T00:00:00", "0001-01-01T00:00:00"},
             Case{"9999-12-31T23:59:59", "9999-12-31T23:59:59"},
         }) {
        auto time = ParseDateTime(text);
        ASSERT_TRUE(time) << text;
        EXPECT_EQ(ToText(*time), stored) << text;
    }
    for (auto text :
         {"", "soon", "2023-02-29", "2024-13-01", "2024-01-01T24:00", "2024-01-01T10:60", "2024-01-01x",
          "13:00 PM", "0001-01-01T00:00:00+01:00", "1/2", "0000-01-01", "2024-01-261"}) {
        EXPECT_FALSE(ParseDateTime(text)) << text;
    }
    EXPECT_EQ(ParseDateTime("2024-01-01T00:00:00.5")->ticks - ParseDateTime("2024-01-01")->ticks, 500ms);
}

TEST(DateTimeTextTest, LocalTimeIsMeant) {
    ManualTime time;
    time.offset = 2h;
    Clock clock(time);
    EXPECT_EQ(ToText(*ParseDateTime("2024-01-01T10:00:00Z")), "2024-01-01T12:00:00");
    EXPECT_EQ(ToText(*ParseDateTime("2024-01-01T10:00:00")), "2024-01-01T10:00:00");
}

TEST(DateTimeTextTest, SummerTimeCountsForItsOwnDays) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    SystemTime time;  // whichever season it is
    Clock clock(time);
    for (auto [utc, local] : {
             std::pair{"2024-01-15T10:00:00", "2024-01-15T11:00:00"},
             std::pair{"2024-03-31T00:59:59", "2024-03-31T01:59:59"},
             std::pair{"2024-03-31T01:00:00", "2024-03-31T03:00:00"},
             std::pair{"2024-07-15T10:00:00", "2024-07-15T12:00:00"},
             std::pair{"2024-10-27T00:30:00", "2024-10-27T02:30:00"},
             std::pair{"2024-10-27T02:00:00", "2024-10-27T03:00:00"},
         }) {
        EXPECT_EQ(ToText(*ParseDateTime(utc + std::string("Z"))), local);
        EXPECT_EQ(ToText(ToUtc(*ParseDateTime(local))), utc);
    }
    unsetenv("TZ");
    tzset();
}

TEST(DateTimeTextTest, TimeSpans) {
    struct Case {
        const char* text;
        Ticks ticks;
        const char* stored;
    };
    for (auto [text, ticks, stored] : {
             Case{"00:01:30", 90s, "00:01:30"},
             Case{"-1.02:03:04.05", -(26h + 3min + 4s + 50ms), "-1.02:03:04.0500000"},
             Case{"1:02:03:04", 26h + 3min + 4s, "1.02:03:04"},
             Case{"2", 48h, "2.00:00:00"},
             Case{"1.02:03", 26h + 3min, "1.02:03:00"},
             Case{"0:0:0.0000001", Ticks(1), "00:00:00.0000001"},
             Case{"23:59", 23h + 59min, "23:59:00"},
             Case{"10675199.02:48:05.4775807", Ticks::max(), "10675199.02:48:05.4775807"},
             Case{"-10675199.02:48:05.4775808", Ticks::min(), "-10675199.02:48:05.4775808"},
         }) {
        auto length = ParseTimeSpan(text);
        ASSERT_TRUE(length) << text;
        EXPECT_EQ(length->ticks, ticks) << text;
        EXPECT_EQ(ToText(*length), stored) << text;
    }
    for (auto text : {"", "-", "x", "24:00", "1:60", "1.5", "1:2:3:4:5", "1:", "99999999", "1:2:3.",
                      "10675199.02:48:05.4775808", "-10675199.23:59:59"}) {
        EXPECT_FALSE(ParseTimeSpan(text)) << text;
    }
}

}  // namespace
