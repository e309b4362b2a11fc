#pragma once

#include "sdk/core/CoreService.h"
#include "sdk/data/ContainerKey.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// Values that outlive the program, each under a key in one of the configured containers:
///
///     auto volume = Core::Data->GetProperty("musicVolume", 1.0f, Core::Data->DefaultLocalContainerKey());
///     volume->SetValue(0.5f);
///
/// They are saved when the application pauses or quits. Texts are a NullableString. Main thread only.
class IDataService : public virtual IAsyncCoreService {
public:
    static void Describe(TypeBuilder<IDataService>& type);

    virtual ContainerKey DefaultContainerKey() const = 0;
    virtual ContainerKey DefaultLocalContainerKey() const = 0;
    virtual ContainerKey DefaultCloudContainerKey() const = 0;  ///< empty when there is none
    virtual ContainerKey InternalContainerKey() const = 0;      ///< what the service itself keeps

    /// The property, made with the default value when it is new; in the default container unless another is
    /// named. None when the key has a value of another type.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue = T()) {
        return Registry().GetProperty<T>(key, std::move(defaultValue), DefaultContainerKey());
    }
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, const ContainerKey& container) {
        return Registry().GetProperty<T>(key, T(), container);
    }
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue,
                                                  const ContainerKey& container,
                                                  std::string_view tag = Properties::DefaultPropertyTag) {
        return Registry().GetProperty<T>(key, std::move(defaultValue), container, tag);
    }
    std::shared_ptr<ISmartProperty> GetProperty(std::string_view key, const Type& propertyType,
                                                const Value& defaultValue, const ContainerKey& container,
                                                std::string_view tag = Properties::DefaultPropertyTag) {
        return Registry().GetProperty(key, propertyType, defaultValue, container, tag);
    }
    /// One that is never saved.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetTemporaryProperty(std::string_view key, T defaultValue = T()) {
        return Registry().GetTemporaryProperty<T>(key, std::move(defaultValue));
    }

protected:
    virtual Properties& Registry() = 0;
};

}  // namespace Veltrane::Data
