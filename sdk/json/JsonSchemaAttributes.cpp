/*
 * Lets the minimum and maximum markers accept numeric field types only.
 */
#include "sdk/json/JsonSchemaAttributes.h"

#include "platform/core/TypeOf.h"
#include "sdk/json/Decimal.h"

namespace Veltrane::Serialization::JsonSchema {
namespace {

// The range test depends on the order of the TypeKind enumerators. Decimal is matched by the
// address of its Type.
bool IsNumber(const Type& type) {
    return (type.Kind() >= TypeKind::SByte && type.Kind() <= TypeKind::Double) || &type == &TypeOf<Decimal>();
}

}  // namespace

bool JsonMinimumAttribute::Validate(const Type& fieldType) const { return IsNumber(fieldType); }

bool JsonMaximumAttribute::Validate(const Type& fieldType) const { return IsNumber(fieldType); }

}  // namespace Veltrane::Serialization::JsonSchema
