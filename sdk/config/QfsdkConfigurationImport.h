#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// The settings that the plug-ins before this SDK kept, each system's for itself.
class IQfsdkConfigurationImporter {
public:
    virtual ~IQfsdkConfigurationImporter() = default;

    // As texts; none or empty for what isn't set.
    virtual NullableString GetValueAndroid(const std::string& key) const = 0;
    virtual NullableString GetValueSamsung(const std::string& key) const = 0;
    virtual NullableString GetValueIos(const std::string& key) const = 0;

    virtual bool ContainsKeyAndroid(const std::string& key) const = 0;
    virtual bool ContainsKeySamsung(const std::string& key) const = 0;
    virtual bool ContainsKeyIos(const std::string& key) const = 0;
};

/// A section of the configuration that can take over such settings.
class IQfsdkConfigurationImportingConfigNode {
public:
    virtual ~IQfsdkConfigurationImportingConfigNode() = default;
    /// False when the systems contradict each other. Throws FormatError for a text that is no such value.
    virtual bool ImportConfigurationFromQfsdk(const IQfsdkConfigurationImporter& importer) = 0;
};

/// Takes over what Android's and iOS's settings say of a key, or one of them. Keeps the field when neither
/// says anything. When they differ, that is logged with the section's name, and the result is false.
bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, std::string& field);
bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, bool& field);

}  // namespace Veltrane
