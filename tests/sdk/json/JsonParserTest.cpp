#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonParser.h"
#include "sdk/json/JsonUtility.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::string ReadAndWrite(std::string_view json) {
    return JsonParser::GetJsonFromPropertyTree(*JsonParser::ParseJsonToPropertyTree(json));
}

std::string ErrorOf(std::string_view json) {
    try {
        return "no error, but " + ReadAndWrite(json);
    } catch (const InvalidJsonFormatException& error) {
        return error.what();
    }
}

struct Case {
    std::string_view json, written;
};

TEST(JsonParserTest, ReadsWhatItWritesAndMore) {
    LogCapture log;
    for (auto [json, written] : {
             Case{"", "{}"},
             {"  \t\n", "{}"},
             {"{}", "{}"},
             {R"({"a":1})", R"({"a":1})"},
             {R"( { "a" : 1 , } )", R"({"a":1})"},
             {R"({"a":true,"b":false,"c":null,"d":-0.5,"e":1e+5})",
              R"({"a":true,"b":false,"c":null,"d":-0.5,"e":1e+5})"},
             {"[]", "[]"},
             {"[ ]", "[]"},
             {R"(["x",{"a":1},2])", R"(["x",2,{"a":1}])"},  // single values come first
             {"[[1,2],[3]]", "[[1,2],[3]]"},
             {R"({"a":{"b":[{}]}})", R"({"a":{"b":[{}]}})"},
             // behind the end, and without one
             {R"({"a":1} and {"b":2)", R"({"a":1})"},
             {R"({"a":1,"b":2)", R"({"a":1})"},
             {R"({"a":{"b":1,"c")", R"({"a":{"b":1}})"},
             {R"([1,2)", R"({"0":1})"},
             {R"({"a":"x)", "{}"},
             {R"({"a":"x\)", "{}"},
             // lenient
             {R"(,,{"a":1,,"b":2,})", R"({"a":1,"b":2})"},
             {R"({"a"{"c":1}"b"::2})", R"({"b":2,"a":{"c":1}})"},
             {R"({"a":"x" and more, "b":1 2})", R"({"a":"x","b":1})"},
             {R"({"a":"\n" and more})", R"({"a":"\n"})"},
             {"\xE2\x80\xA8{\"a\"\xC2\xA0:\xE3\x80\x80"
              "5\xC2\xA0}",
              R"({"a":5})"},  // blanks beyond ASCII
             {R"({"a":1])", "[1]"},
             {R"([1,{"a":2}})", R"({"0":1,"1":{"a":2}})"},
             {R"({"a/b":1,"a":{"b":2}})", R"({"a/b":1,"a":{"b":2}})"},
             // escapes
             {R"({"\u00e9\/":"\b\f\n\r\t\"\\\u000b"})", R"({"é/":"\b\f\n\r\t\"\\\u000b"})"},
             {R"({"a":"\ud83d\ude00 \ud83d \u0000"})", "{\"a\":\"\U0001F600 \\ufffd \\u0000\"}"},
             {R"({"a":"text that is longer than a word \\"})",
              R"({"a":"text that is longer than a word \\"})"},
         }) {
        EXPECT_EQ(ReadAndWrite(json), written) << json;
    }
    EXPECT_THAT(log.Entries(), IsEmpty());
}

TEST(JsonParserTest, TextsWithoutQuotesAreTakenAndTold) {
    LogCapture log;
    EXPECT_EQ(ReadAndWrite(R"({"a":abc,"b":01,"c":12:30,"d":NaN,"e":é\u0021 x})"),
              R"({"a":"abc","b":"01","c":"12:30","d":"NaN","e":"é!"})");
    EXPECT_EQ(log.Count(LogLevel::Error), 5u);
    EXPECT_TRUE(log.Has(LogLevel::Error,
                        "The value abc is not a proper unescaped value in JSON. This will throw exceptions "
                        "in future updates"));
}

TEST(JsonParserTest, MalformedTextIsRefusedWithItsPlace) {
    for (auto [json, message] : {
             Case{R"({"a":1"})",
                  "JSON error at '6' '{\"a\":1\"}': Read a '\"' character, but currently parsing unenquoted "
                  "value, this is not allowed!"},
             {R"({"":1})",
              "JSON error at '3' '{\"\":1}': Read a ':' character, but there is no key before it."},
             {R"({a:1})",
              "JSON error at '1' '{a:1}': Read a 'a' character, but because currently not parsing neither "
              "key, nor value, this is not allowed."},
             {R"({"long enough to be cut":"€ 1", x and more of it})",
              "JSON error at '32' 't\":\"€ 1\", x and more of it}': Read a 'x' character, but because "
              "currently not "
              "parsing neither key, nor value, this is not allowed."},
             {R"({"a":"\u12G4"})", "The incoming unicode sequence '0x12G4' can not be parsed to an integer!"},
             {R"({"a":"\x"})", "The incoming character 'x' (120) is not a valid escaped character!"},
         }) {
        EXPECT_EQ(ErrorOf(json), message) << json;
    }
    for (auto json : {"5", "\"text\"", "{\"a\":}", "{\"a\":,\"b\":1}", "[1,]", "[,1]", "[1,,2]",
                      "{\"a\":\"\\u12", "{\\}", "{\"a\":\\n}", "{\"a\":1 \\}", "[1 \"a\"]", "[{} {}]", "{{}}",
                      "{\"a\":1 {}}", "[{}:]", "{\"a\":1,\"a\":2}", "{\"a\":1,\"\\u0061\":{}}"}) {
        EXPECT_THAT(ErrorOf(json), HasSubstr("JSON error")) << json;
    }
}

TEST(JsonParserTest, ARepeatedKeyIsFoundAmongMany) {
    std::string json = "{";
    for (int i = 0; i < 1000; ++i) json += "\"item" + std::to_string(i) + "\":1,";
    EXPECT_EQ(JsonParser::ParseJsonToPropertyTree(json + "}")->Properties().size(), 1000u);
    EXPECT_THAT(ErrorOf(json + "\"item7\":2}"), HasSubstr("item7"));
}

TEST(JsonParserTest, AByteOrderMarkIsSkipped) {
    EXPECT_EQ(ReadAndWrite("\xEF\xBB\xBF{\"a\":1}"), "{\"a\":1}");
}

TEST(JsonParserTest, NestingHasALimit) {
    auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    EXPECT_EQ(ReadAndWrite(nested(256)), nested(256));
    EXPECT_THAT(ErrorOf(nested(257)), HasSubstr("nested too deeply"));
    EXPECT_THAT(ErrorOf("\"a\":" + nested(256)), HasSubstr("nested too deeply"));  // its braces are missing
    EXPECT_THAT(ErrorOf(std::string(1'000'000, '[')), HasSubstr("nested too deeply"));
}

TEST(JsonParserTest, ValuesThatCodeAddedAreTexts) {
    PropertyTree tree;
    tree.AddProperty("\"key\"", "5");
    tree.AddProperty("none", NullableString());
    EXPECT_EQ(JsonParser::GetJsonFromPropertyTree(tree), R"({"\"key\"":"5","none":null})");

    auto read = JsonParser::ParseJsonToPropertyTree(R"({"name":null,"score":1})");
    read->AddOrUpdateProperty("name", "Ann \"Lee\"");
    read->AddOrUpdateProperty("score", "2");
    EXPECT_EQ(JsonParser::GetJsonFromPropertyTree(*read), R"({"name":"Ann \"Lee\"","score":2})");
}

TEST(JsonUtilityTest, KnowsNumbers) {
    for (auto number : {"0", "-0", "10", "0.5", "-1.25", "1e5", "1E+5", "0e-0", "12.5e10"}) {
        EXPECT_TRUE(JsonUtility::IsValidJsonNumber(number)) << number;
    }
    for (auto text :
         {"", "-", "01", "+1", "1.", ".5", "1e", "1e+", "0x1", "NaN", "Infinity", "1 ", "--1", "1.2.3"}) {
        EXPECT_FALSE(JsonUtility::IsValidJsonNumber(text)) << text;
    }
}

TEST(JsonUtilityTest, EscapesWhatCannotBeSeen) {
    for (auto [text, escaped] : {
             Case{"a/b é € \U0001F600", "a/b é € \U0001F600"},
             {std::string_view("\0\x1F\x7F", 3), "\\u0000\\u001f\\u007f"},
             {"\xC2\x80\xC2\x9F\xC2\xA0\xC2\xAD", "\\u0080\\u009f\xC2\xA0\\u00ad"},
             {"\xD8\x80\xD8\x84\xD8\x85\xDC\x8F", "\\u0600\\u0604\xD8\x85\\u070f"},
             {"\xE1\x9E\xB3\xE1\x9E\xB4\xE1\x9E\xB5", "\xE1\x9E\xB3\\u17b4\\u17b5"},
             {"\xE2\x80\x8B\xE2\x80\x8C\xE2\x80\x8F\xE2\x80\x90", "\xE2\x80\x8B\\u200c\\u200f\xE2\x80\x90"},
             {"\xE2\x80\xA7\xE2\x80\xA8\xE2\x80\xAF\xE2\x80\xB0", "\xE2\x80\xA7\\u2028\\u202f\xE2\x80\xB0"},
             {"\xE2\x81\x9F\xE2\x81\xA0\xE2\x81\xAF", "\xE2\x81\x9F\\u2060\\u206f"},
             {"\xEF\xBB\xBF\xEF\xBF\xAF\xEF\xBF\xB0\xEF\xBF\xBF", "\\ufeff\xEF\xBF\xAF\\ufff0\\uffff"},
         }) {
        EXPECT_EQ(Json::Escape(text), escaped);
    }
}

TEST(JsonUtilityTest, PrettyPrints) {
    EXPECT_EQ(JsonUtility::PrettyPrintJson(R"({"a":[1,2],"b":"x,y\\"})"),
              "{\n\t\"a\": [\n\t\t1,\n\t\t2\n\t],\n\t\"b\": \"x,y\\\\\"\n}");
    EXPECT_EQ(JsonUtility::PrettyPrintJson("{}"), "{\n\t\n}");
}

}  // namespace
