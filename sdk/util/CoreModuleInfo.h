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

    Veltrane::Version Version() const;          ///< 0.0.0 if `version` has another form
    std::optional<std::string> Stream() const;  ///< the release stream, if any

    static void Describe(TypeBuilder<CoreModuleData>& type);
};

}  // namespace Data

/// The SDK modules that this program was built with. The build writes the list to a resource file. Main
/// thread only.
class CoreModuleInfo {
public:
    static constexpr const char* FileName = "CoreModuleVersions";
    static constexpr const char* FileExtension = ".json";
    static constexpr const char* ResourceLoadPath = "Core/CoreModuleVersions";
    static constexpr const char* RelativeFilePath = "Core/Resources/Core/CoreModuleVersions.json";

    /// The modules by id, in the order of the file, which is read on first use. If an id occurs twice, the
    /// first call throws ArgumentError, and later calls return the modules before the repeated one.
    static const OrderedMap<std::string, Data::CoreModuleData>& Modules();
    static const OrderedMap<std::string, std::string>& Versions();  ///< version texts by module id
    static std::vector<Data::CoreModuleData> ModulesSorted();       ///< sorted by display name
    static bool HasKey(std::string_view moduleId) { return Versions().Contains(moduleId); }
    static void Reset();  ///< restores the state at the program's start; for tests

private:
    static void Load();
    static inline std::optional<OrderedMap<std::string, Data::CoreModuleData>> modules;
    static inline std::optional<OrderedMap<std::string, std::string>> versions;
};

/// The structure of Installer.xml, the list of installed SDK modules in the project's sources. Only for
/// tools: the program itself doesn't read this file.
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
