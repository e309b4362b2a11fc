#include <gtest/gtest.h>

#include "sdk/json/TextUtility.h"
#include "sdk/util/SimpleGuid.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace Veltrane::Utility;

namespace {

class TextUtilityTest : public testing::Test {
protected:
    TestApp app;
};

TEST_F(TextUtilityTest, ChangesLetterCase) {
    struct Case {
        std::string text;
        TextCaseFormat format;
        std::string culture, result;
    };
    using enum TextCaseFormat;
    for (auto& [text, format, culture, result] : {
             Case{" aB ", Raw, "en-US", " aB "},
             Case{"straße émü", UpperCase, "de-DE", "STRAßE ÉMÜ"},
             Case{"ÀÉ ЖЯ", LowerCase, "", "àé жя"},
             Case{"izgara", UpperCase, "tr-TR", "İZGARA"},
             Case{"IZGARA İ", LowerCase, "tr-TR", "ızgara i"},
             Case{"hELLO wORLD. second ONE.", SentenceCase, "en-US", "Hello world. Second one."},
             Case{"  ", SentenceCase, "en-US", ""},
             Case{"a.b", SentenceCase, "en-US", "A.B"},
             Case{"one.  . two", SentenceCase, "en-US", "One.. Two"},
             Case{"ébène. ÊTRE", SentenceCase, "fr-FR", "Ébène. Être"},
             Case{"the BIG o'neill-park, don’t", TitleCase, "en-US", "The Big O'neill-Park, Don’t"},
             Case{"cafe\u0301s b2b", TitleCase, "en-US", "Cafe\u0301s B2b"},
         }) {
        EXPECT_EQ(TextUtility::ToCase(text, format, culture), result);
    }
    EXPECT_THROW(TextUtility::ToCase("a", TextCaseFormat(9)), ArgumentOutOfRangeError);
    Device::Current().facts.language = "tr";
    EXPECT_EQ(TextUtility::ToUpperCase("i"), "İ");
}

TEST_F(TextUtilityTest, KnowsLettersWrittenFromRightToLeft) {
    EXPECT_TRUE(TextUtility::IsAnyCharacterRightToLeft("abc \u05D0 def"));
    EXPECT_TRUE(TextUtility::IsAnyCharacterRightToLeft("\U00010B7F"));
    for (auto text : {"", "Latin \u200E only", "\u0660", "\U00010B80", "\u05BD"}) {
        EXPECT_FALSE(TextUtility::IsAnyCharacterRightToLeft(text)) << text;
    }
    EXPECT_TRUE(TextUtility::IsCharacterRAndAlCat("\u0645a", 0));
    EXPECT_FALSE(TextUtility::IsCharacterRAndAlCat("\u0645a", 2));
    EXPECT_FALSE(TextUtility::IsCharacterRAndAlCat("\u0645a", 3));
}

TEST_F(TextUtilityTest, CutsOnlyBetweenCharacters) {
    EXPECT_EQ(TextUtility::Truncate("äb🚗c", 2), "äb");
    EXPECT_EQ(TextUtility::Truncate("äb🚗c", 3), "äb");
    EXPECT_EQ(TextUtility::Truncate("äb🚗c", 4), "äb🚗");
    EXPECT_EQ(TextUtility::Truncate("äb🚗c", 9), "äb🚗c");
    EXPECT_EQ(TextUtility::RemoveWhitespaces(" a\u00A0b\n\u3000c"), "abc");
}

TEST(SimpleGuidTest, CountsUp) {
    struct Case {
        std::string previous, next;
    };
    for (auto& [previous, next] :
         {Case{"", "0"}, Case{"0", "1"}, Case{"9", "A"}, Case{"Z", "a"}, Case{"0z", "10"}, Case{"azz", "b00"},
          Case{"zz", "000"}, Case{"a-z", "a00"}}) {
        EXPECT_EQ(SimpleGuid::NextGuid(previous), next) << previous;
    }
    EXPECT_THROW(SimpleGuid::NextGuid("zz", 2), std::length_error);
    EXPECT_EQ(SimpleGuid::NextGuidOfLength("5", 3), "000");
    EXPECT_EQ(SimpleGuid::NextGuidOfLength("005", 3), "006");
}

TEST(SimpleGuidTest, DrawsFromItsAlphabet) {
    Random random;
    random.Script({0, 0.999, 0.5});
    EXPECT_EQ(SimpleGuid::NewGuid(3), "0zV");
}

}  // namespace
