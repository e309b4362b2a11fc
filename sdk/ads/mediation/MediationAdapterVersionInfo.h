#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements::Mediation {

/// A network that is built into the mediation kit.
struct MediationAdapterVersionInfo {
    static constexpr const char* ResourcePath = "Core/MedleyAdapterVersions";
    static constexpr const char* FullFilePath = "Core/Resources/Core/MedleyAdapterVersions.json";
    static void Describe(TypeBuilder<MediationAdapterVersionInfo>& type);

    std::string name;
    std::string version;

    static std::vector<MediationAdapterVersionInfo> AdapterList();  ///< empty when the build left no list
    /// By name. For the tools that build.
    static void SetAdapterList(std::vector<MediationAdapterVersionInfo> list);
};

}  // namespace Veltrane::Advertisements::Mediation
