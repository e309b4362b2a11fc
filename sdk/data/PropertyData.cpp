#include "sdk/data/PropertyData.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Data {

void PropertyData::Describe(TypeBuilder<PropertyData>& type) {
    type.Field("property", &PropertyData::Property)
        .Field("version", &PropertyData::Version)
        // Without this, older data that has another module (assembly) behind the class name can't be read.
        .FormerlyKnownAs("Veltrane.Data.PropertyData");
}

Connection PropertyData::WhenUpdated(Action<PropertyData&> handler) {
    return Property->UntypedValueChanged().Add([weak = weak_from_this(), handler](ISmartProperty&) {
        if (auto self = weak.lock()) handler(*self);
    });
}

void RegisterPropertyData(TypeRegistry& types) { types.Add<PropertyData>("Veltrane.Data.PropertyData"); }

}  // namespace Veltrane::Data
