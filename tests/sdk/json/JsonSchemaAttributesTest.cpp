#include <gtest/gtest.h>

#include "platform/core/TypeOf.h"
#include "sdk/host/StoreVariants.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/JsonSchemaAttributes.h"

namespace Veltrane::Serialization::JsonSchema {
namespace {

struct Node {
    float volume = 0;

    static void Describe(TypeBuilder<Node>& type) {
        type.Field<&Node::volume>(JsonMinimumAttribute(0), JsonMaximumAttribute(1, true),
                                  StoreVariants::ImportedId("volume_id"));
    }
};

TEST(JsonSchemaAttributesTest, FieldsCarryThem) {
    auto& markers = TypeOf<Node>().FindField("volume")->Markers();
    EXPECT_EQ(markers.Find<JsonMinimumAttribute>()->SchemaPropertyName(), "minimum");
    EXPECT_EQ(markers.Find<JsonMaximumAttribute>()->SchemaPropertyName(), "exclusiveMaximum");
    EXPECT_EQ(markers.Find<StoreVariants::ImportedId>()->storePlatform, StoreVariants::StorePlatform::Any);
}

TEST(JsonSchemaAttributesTest, BoundsSuitNumbersOnly) {
    JsonMaximumAttribute maximum(1);
    for (auto type : {&TypeOf<uint8_t>(), &TypeOf<uint64_t>(), &TypeOf<float>(), &TypeOf<Decimal>()}) {
        EXPECT_TRUE(maximum.Validate(*type)) << type->FullName();
    }
    for (auto type : {&TypeOf<bool>(), &TypeOf<char16_t>(), &TypeOf<std::string>(), &TypeOf<Node>(),
                      &TypeOf<DisplayFidelityLevel>()}) {
        EXPECT_FALSE(maximum.Validate(*type)) << type->FullName();
    }
}

TEST(JsonSchemaAttributesTest, NothingIsAMultipleOfNothing) {
    EXPECT_TRUE(JsonMultipleOfAttribute(0.5f).Validate(TypeOf<float>()));
    EXPECT_FALSE(JsonMultipleOfAttribute(0).Validate(TypeOf<float>()));
    EXPECT_FALSE(JsonMultipleOfAttribute(-1).Validate(TypeOf<float>()));
}

}  // namespace
}  // namespace Veltrane::Serialization::JsonSchema
