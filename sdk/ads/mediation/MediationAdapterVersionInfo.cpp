/*
 * Keeps a JSON list of mediation adapters with their versions: build tools write it with
 * SetAdapterList(), and the running program reads it back as a resource with AdapterList().
 */
#include "sdk/ads/mediation/MediationAdapterVersionInfo.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/json/Json.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Advertisements::Mediation {

using Info = MediationAdapterVersionInfo;

void Info::Describe(TypeBuilder<Info>& type) { type.Field<&Info::name>().Field<&Info::version>(); }

std::vector<Info> Info::AdapterList() {
    auto text = Resources::Current().LoadText(ResourcePath);
    if (!text || text->empty()) return {};
    return Serialization::Json::DeserializeFromString<std::vector<Info>>(*text);
}

void Info::SetAdapterList(std::vector<Info> list) {
    // Sorting makes the file independent of the order in which the adapters are given.
    std::ranges::sort(list, {}, &Info::name);
    // FullFilePath has to match ResourcePath, from which AdapterList() reads: it is the same path
    // with the resources folder in front and the file extension behind.
    Utility::FileUtility::WriteTextFile(FullFilePath, Serialization::Json::SerializeToString(list, true),
                                        Utility::TargetDirectory::DataPath);
}

void RegisterMediationAdapterVersionInfo(TypeRegistry& types) {
    types.Add<Info>("Veltrane.Advertisements.Mediation.MediationAdapterVersionInfo");
}

}  // namespace Veltrane::Advertisements::Mediation
