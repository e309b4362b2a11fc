#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/util/Version.h"

namespace Veltrane::ModuleInfo {

namespace Data {

/// One installed module.
struct CoreModuleData {
    std::string id;
    std::string version;  ///< may be followed by "/" and a release stream: "1.4.2/stable"
    std::string displayName;

    Veltrane::Version Version() const;  ///< 0.0.0 when the text is no version
    std::optional<std::string> Stream() const;

    static void Describe(TypeBuilder<CoreModuleData>& type);
};

}  // namespace Data

/// The SDK's modules that this program was built with, in the order of the list that the build leaves among
/// the resources. Main thread only.
class CoreModuleInfo {
public:
    static constexpr const char* FileName = "CoreModuleVersions";
    static constexpr const char* FileExtension = ".json";
    static constexpr const char* ResourceLoadPath = "Core/CoreModuleVersions";
    static constexpr const char* RelativeFilePath = "Core/Resources/Core/CoreModuleVersions.json";

    /// Read on first use. An id that stands there twice ends the reading with an error: what came before
    /// counts.
    static const OrderedMap<std::string, Data::CoreModuleData>& Modules();
    static const OrderedMap<std::string, std::string>& Versions();  ///< the texts, by id
    static std::vector<Data::CoreModuleData> ModulesSorted();       ///< by their names for people
    static bool HasKey(std::string_view moduleId) { return Versions().Contains(moduleId); }
    static void Reset();  ///< for tests

private:
    static void Load();
    static inline std::optional<OrderedMap<std::string, Data::CoreModuleData>> modules;
    static inline std::optional<OrderedMap<std::string, std::string>> versions;
};

/// What stands in the installer's own file, which the tools keep with the project's sources.
struct InstallerXml {
    static constexpr const char* InstallerXmlPath = "Assets/Core/Settings/Installer.xml";

    struct Module {
        std::string Id;
        std::string version;
        std::string subscriptionStream;
    };
    struct Modules {
        std::vector<Module> modules;
    };
    struct InstalledModules {
        Modules moduleRoot;
    };
};

}  // namespace Veltrane::ModuleInfo
