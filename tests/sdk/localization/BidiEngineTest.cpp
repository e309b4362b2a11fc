#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/files/Files.h"
#include "sdk/json/Json.h"
#include "sdk/localization/BidiEngine.h"
#include "sdk/localization/CharacterTables.h"

namespace Veltrane::Localization::Bidi {
namespace {

struct BidiCase {
    const char* what;
    std::u16string logical, visual;
};

/// Uses the tables that ship with the game.
class BidiEngineTest : public testing::Test {
protected:
    BidiEngineTest() { Use(Files::ReadText("assets/Localization/bidi.json")); }
    ~BidiEngineTest() override { BidiEngine::SetData({}); }

    static void Use(const std::string& json) {
        BidiEngine::SetData(Serialization::Json::DeserializeFromString<BidiData>(json));
    }
    static std::u16string Visual(const std::u16string& logical) {
        return ToUtf16(BidiEngine::LogicalToVisual(ToUtf8(logical)));
    }
    static void Check(std::initializer_list<BidiCase> cases) {
        for (auto& each : cases) EXPECT_EQ(Visual(each.logical), each.visual) << each.what;
    }
};

TEST_F(BidiEngineTest, OrdersLines) {
    Check({{"nothing", u"", u""},
           {"Latin", u"Hello, World (1)", u"Hello, World (1)"},
           {"a number stays upright", u"\u05D0\u05D1 12", u"12 \u05D1\u05D0"},
           {"brackets are mirrored", u"\u05D0(\u05D1)", u"(\u05D1)\u05D0"},
           {"each line for itself", u"abc\n\u05D0\u05D1", u"abc\n\u05D1\u05D0"},
           {"empty lines stay", u"\r\n\n\u05D0\u05D1\n", u"\r\n\n\u05D1\u05D0\n"},
           {"codes are never drawn", u"\u200F\u200E\u202Aab\u202C", u"ab"},
           {"only a mark", u"\u200F", u""},
           {"override", u"\u202Eabc\u202C", u"cba"},
           {"no character is torn apart", u"\u202E\U0001F600a\u202C", u"a\U0001F600"},
           {"a joiner doesn't tear its word", u"a \u05D0\u200C\u05D1", u"a \u05D1\u200C\u05D0"}});
}

TEST_F(BidiEngineTest, NestsEmbeddingsUpToLevel61) {
    std::u16string codes(31, u'\u202B');
    EXPECT_EQ(Visual(codes + u"ab 12"), u"ab 12");
    // At an even level, the neutral in front would stay in front.
    EXPECT_EQ(Visual(codes + u"\u202B!\u05D0"), u"\u05D0!");
    EXPECT_EQ(Visual(u"\u202C\u05D0\u05D1"), u"\u05D1\u05D0") << "nothing to end";
}

TEST_F(BidiEngineTest, JoinsArabicLetters) {
    Check({{"three forms", u"\u0628\u0628\u0628", u"\uFE90\uFE92\uFE91"},
           {"marks are looked through", u"\u0628\u064E\u0628", u"\uFE90\u064E\uFE91"},
           {"lam and alef", u"\u0644\u0627", u"\uFEFB"},
           {"joined to the letter before", u"\u0628\u0644\u0627", u"\uFEFC\uFE91"},
           {"the second lam takes the alef", u"\u0627\u0644\u0644\u0627", u"\uFEFC\uFEDF\uFE8D"},
           {"a second alef stays", u"\u0644\u0627\u0627", u"\uFE8D\uFEFB"},
           {"a mark between them stays", u"\u0644\u064E\u0627", u"\u064E\uFEFB"},
           {"all kinds of alef", u"\u0644\u0622 \u0644\u0623 \u0644\u0625", u"\uFEF9 \uFEF7 \uFEF5"},
           {"a non-joiner parts them", u"\u0628\u200C\u0628", u"\uFE8F\u200C\uFE8F"}});
}

TEST_F(BidiEngineTest, PutsLettersTogether) {
    Check({{"letter and accent", u"e\u0301", u"\u00E9"},
           {"only with the letter right before", u"a\u0302\u0323", u"\u00E2\u0323"},
           {"compatible forms are taken apart", u"\uFF21\uFB01", u"Afi"},
           {"joined forms are read as letters", u"\uFEFB\u0628", u"\uFE8F\uFEFB"}});
    BidiEngine::SetData({});
    EXPECT_EQ(Visual(u"e\u0301"), u"e\u0301");
}

TEST_F(BidiEngineTest, SkipsDataThatItCannotRead) {
    LogCapture log;
    Use(R"({"decomMapping": {"x": "a", "65536": "b", "99": "d", "100": "c"}, "composeMapping": {"ab": "c"}})");
    EXPECT_EQ(log.Texts(LogLevel::Warning),
              (std::vector<std::string>{"Could not parse x to char", "Could not parse 65536 to char"}));
    EXPECT_EQ(Visual(u"ab").size(), 1u);  // c, d and c again, without end
}

TEST_F(BidiEngineTest, TellsWhereCharactersComeFrom) {
    std::vector<uint32_t> origins;
    BidiEngine::LogicalToVisual("a\n\u05D0\u05D1 1", origins);
    EXPECT_EQ(origins, (std::vector<uint32_t>{0, 1, 7, 6, 4, 2}));
}

TEST_F(BidiEngineTest, TellsLinesWithTheirDirectionAndWhatTheirCharactersStandFor) {
    auto lines = BidiEngine::SplitStringToParagraphs("e\u0301!\r\n\u0644\u0627\u0628");
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0].BidiText, "\u00E9!\r");
    EXPECT_EQ(lines[0].ParagraphSeparator, U'\r');
    EXPECT_EQ(lines[0].EmbeddingLevel, 0);
    EXPECT_EQ(lines[0].BidiIndexes, (std::vector<uint32_t>{0, 3}));
    EXPECT_EQ(lines[0].BidiIndexLengths, (std::vector<uint32_t>{3, 1}));
    EXPECT_EQ(lines[1].BidiText, "\n");
    EXPECT_EQ(lines[2].BidiText, "\uFE8F\uFEFB");
    EXPECT_EQ(lines[2].ParagraphSeparator, Paragraph::NotAChar);
    EXPECT_EQ(lines[2].EmbeddingLevel, 1);
    EXPECT_EQ(lines[2].BidiIndexes, (std::vector<uint32_t>{4, 0}));
    EXPECT_EQ(lines[2].BidiIndexLengths, (std::vector<uint32_t>{2, 4}));
}

TEST(CharacterTablesTest, KnowCategoriesAndDecompositionTypes) {
    using Resolver = UnicodeCharacterDataResolver;
    using Category = UnicodeGeneralCategory;
    using Type = UnicodeDecompositionType;
    struct {
        char32_t character;
        Category category;
        Type type;
    } cases[] = {{U'A', Category::Lu, Type::None},          {U'\u00E9', Category::Ll, Type::None},
                 {U'\u00A0', Category::Zs, Type::NoBreak},  {U'\u00BD', Category::No, Type::Fraction},
                 {U'\uFEFB', Category::Lo, Type::Isolated}, {U'\u4E01', Category::Lo, Type::None},
                 {U'\u0378', Category::Cn, Type::None},     {U'\U0001F600', Category::Cs, Type::None}};
    for (auto& each : cases) {
        EXPECT_EQ(Resolver::GetUnicodeGeneralCategory(each.character), each.category)
            << uint32_t(each.character);
        EXPECT_EQ(Resolver::GetUnicodeDecompositionType(each.character), each.type)
            << uint32_t(each.character);
    }
}

}  // namespace
}  // namespace Veltrane::Localization::Bidi
