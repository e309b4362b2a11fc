#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements::Mediation {

/// An advertising network's adapter in the mediation library, with its version.
struct MediationAdapterVersionInfo {
    static constexpr const char* ResourcePath = "Core/MedleyAdapterVersions";
    static constexpr const char* FullFilePath = "Core/Resources/Core/MedleyAdapterVersions.json";
    static void Describe(TypeBuilder<MediationAdapterVersionInfo>& type);

    std::string name;
    std::string version;

    static std::vector<MediationAdapterVersionInfo> AdapterList();  ///< empty if the build wrote no list
    /// Writes the list, sorted by name. For build tools.
    static void SetAdapterList(std::vector<MediationAdapterVersionInfo> list);
};

}  // namespace Veltrane::Advertisements::Mediation
