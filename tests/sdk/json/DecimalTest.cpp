#include <gtest/gtest.h>

#include "sdk/json/Decimal.h"

using namespace Veltrane;

namespace {

TEST(DecimalTest, KeepsWhatWasWritten) {
    struct Case {
        const char *text, *kept;
    };
    for (auto [text, kept] : {
             Case{"0", "0"},
             Case{"-0", "0"},
             Case{"1.50", "1.50"},
             Case{"-0.001", "-0.001"},
             Case{".5", "0.5"},
             Case{"12e3", "12000"},
             Case{"1.5e-3", "0.0015"},
             Case{"79228162514264337593543950335", "79228162514264337593543950335"},
             Case{"7.9228162514264337593543950335", "7.9228162514264337593543950335"},
             Case{"0.33333333333333333333333333333333", "0.3333333333333333333333333333"},
             Case{"0.00000000000000000000000000005",
                  "0.0000000000000000000000000000"},  // a tie goes to the even one
             Case{"0.00000000000000000000000000015", "0.0000000000000000000000000002"},
             Case{"0.000000000000000000000000000051", "0.0000000000000000000000000001"},
             Case{"1e-9223372036854775808", "0.0000000000000000000000000000"},
             Case{"1e-99", "0.0000000000000000000000000000"},
         }) {
        auto number = Decimal::Parse(text);
        ASSERT_TRUE(number) << text;
        EXPECT_EQ(number->ToString(), kept) << text;
    }
    for (auto text : {"", "-", ".", "1e29", "79228162514264337593543950336", "1,5", "1e", "x"}) {
        EXPECT_FALSE(Decimal::Parse(text)) << text;
    }
}

TEST(DecimalTest, ZerosAtTheEndChangeNoValue) {
    EXPECT_EQ(Decimal::Parse("1.50"), Decimal::Parse("1.5"));
    EXPECT_NE(Decimal::Parse("1.5"), Decimal::Parse("-1.5"));
}

}  // namespace
