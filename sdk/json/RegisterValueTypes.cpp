#include "sdk/json/RegisterValueTypes.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/GenericData.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/JsonSchemaGenerator.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane {
namespace Utility {
TypeSource RegisterTextUtility;
}

void RegisterValueTypes(TypeRegistry& types) {
    using namespace Serialization;
    types.InAssembly("mscorlib");
    types.Add<Value>("System.Object");
    types.Add<DateTime>("System.DateTime");
    types.Add<TimeSpan>("System.TimeSpan");
    types.Add<Decimal>("System.Decimal");
    types.AddInterface<IDeserializationCallback>("System.Runtime.Serialization.IDeserializationCallback");

    types.InAssembly("Core");
    types.AddInterface<ICustomJsonSerialization>("Veltrane.Serialization.Json.ICustomJsonSerialization");
    types.AddInterface<IGenericDataProvider>("Veltrane.Serialization.Json.IGenericDataProvider");
    types.Add<PropertyTree>("Veltrane.PropertyTree");
    types.AddInterface<ISmartProperty>("Veltrane.ISmartProperty");
    types.AddGeneric<SmartProperty<bool>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<bool>()});
    types.AddGeneric<SmartProperty<int32_t>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<int32_t>()});
    types.AddGeneric<SmartProperty<float>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<float>()});
    types.AddGeneric<TextProperty, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<std::string>()});
    Utility::RegisterTextUtility(types);
    RegisterSchemaTypes(types);
}

}  // namespace Veltrane
