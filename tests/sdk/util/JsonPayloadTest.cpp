#include <gtest/gtest.h>

#include "sdk/util/JsonPayload.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;

namespace {

std::string TextOf(const Bytes& bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

TEST(JsonPayloadTest, PostsTheTextOfAnObject) {
    auto payload = JsonPayload::CreatePostFromObject(std::vector<std::string>{"é"});
    EXPECT_EQ(payload.Payload(), R"(["é"])");
    EXPECT_EQ(TextOf(*payload.BinaryData()), R"(["é"])");
    EXPECT_EQ(payload.ContentType() + payload.DefaultMethod(), "application/jsonPOST");
    payload.SetPayload("[]");
    EXPECT_EQ(TextOf(*payload.BinaryData()), R"(["é"])");
}

TEST(JsonPayloadTest, BodiesNameTheirEncoding) {
    JsonHttpContent narrow(std::string("é")), wide(std::string("é"), TextEncoding::Utf16);
    EXPECT_EQ(narrow.contentType, "application/json; charset=utf-8");
    EXPECT_EQ(TextOf(narrow.body), "\"é\"");
    EXPECT_EQ(wide.contentType, "application/json; charset=utf-16");
    EXPECT_EQ(TextOf(wide.body), std::string("\"\0\xE9\0\"\0", 6));
}

}  // namespace
