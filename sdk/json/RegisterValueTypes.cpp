/*
 * Enters the basic types into the registry under the names by which stored data refers to them,
 * one assembly after the other. InAssembly() applies to the registrations that follow it, so the
 * place of a line decides its assembly.
 */
#include "sdk/json/RegisterValueTypes.h"

#include "platform/core/Clock.h"
#include "platform/core/Math.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/GenericData.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/JsonSchemaGenerator.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane {
namespace Utility {
// Declares the function defined in TextUtility.cpp through its function type, so name and
// signature must match there.
TypeSource RegisterTextUtility;
}

namespace {

// Registers one SmartProperty per type in the list, in the order of the list, each with
// ISmartProperty as its base.
template <class... Values>
void AddPropertiesOf(TypeRegistry& types) {
    (types.AddGeneric<SmartProperty<Values>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<Values>()}),
     ...);
}

}  // namespace

void RegisterValueTypes(TypeRegistry& types) {
    using namespace Serialization;
    types.InAssembly("mscorlib");
    types.Add<Value>("System.Object");
    types.Add<DateTime>("System.DateTime");
    types.Add<TimeSpan>("System.TimeSpan");
    types.Add<Decimal>("System.Decimal");
    types.AddInterface<IDeserializationCallback>("System.Runtime.Serialization.IDeserializationCallback");

    types.InAssembly("Platform");
    types.Add<Vector2>("Platform.Vector2");
    types.Add<Vector3>("Platform.Vector3");
    types.Add<Vector4>("Platform.Vector4");
    types.Add<Quaternion>("Platform.Quaternion");
    types.Add<Color>("Platform.Color");
    types.Add<Rect>("Platform.Rect");

    types.InAssembly("Core");
    types.AddInterface<ICustomJsonSerialization>("Veltrane.Serialization.Json.ICustomJsonSerialization");
    types.AddInterface<IGenericDataProvider>("Veltrane.Serialization.Json.IGenericDataProvider");
    types.Add<PropertyTree>("Veltrane.PropertyTree");
    types.AddInterface<ISmartProperty>("Veltrane.ISmartProperty");
    AddPropertiesOf<bool, char16_t, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t,
                    float, double, Decimal, DateTime, TimeSpan, Vector2, Vector3, Color>(types);
    // Not part of the list above, because the property holds a NullableString while its registered
    // type argument is std::string.
    types.AddGeneric<TextProperty, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<std::string>()});
    // Sets no assembly of its own, so its type belongs to "Core" as well.
    Utility::RegisterTextUtility(types);
    RegisterSchemaTypes(types);
}

}  // namespace Veltrane
