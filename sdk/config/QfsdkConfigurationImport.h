#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Reads the settings of the plug-ins that were used before this SDK. They had separate settings for each
/// platform.
class IQfsdkConfigurationImporter {
public:
    virtual ~IQfsdkConfigurationImporter() = default;

    // Null or empty if the key isn't set
    virtual NullableString GetValueAndroid(const std::string& key) const = 0;
    virtual NullableString GetValueSamsung(const std::string& key) const = 0;
    virtual NullableString GetValueIos(const std::string& key) const = 0;

    virtual bool ContainsKeyAndroid(const std::string& key) const = 0;
    virtual bool ContainsKeySamsung(const std::string& key) const = 0;
    virtual bool ContainsKeyIos(const std::string& key) const = 0;
};

/// A section of the configuration that can import settings of the plug-ins that were used before this SDK.
class IQfsdkConfigurationImportingConfigNode {
public:
    virtual ~IQfsdkConfigurationImportingConfigNode() = default;
    /// Returns false if a setting differs between Android and iOS. Throws FormatError if a text can't be
    /// converted to the type of the setting.
    virtual bool ImportConfigurationFromQfsdk(const IQfsdkConfigurationImporter& importer) = 0;
};

/// Copies a setting into a field of the configuration. The field keeps its value if neither Android nor iOS
/// has the setting. If they have different values, logs an error and returns false. `section` is the
/// section's name for the log.
bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, std::string& field);
bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, bool& field);

}  // namespace Veltrane
