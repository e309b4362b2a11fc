/*
 * Reads the module list from a JSON resource on first use and caches it, along with a map of
 * version texts derived from it. The other queries go through Modules(), so whichever comes first
 * triggers the load. Reset() drops both caches, and the next query reads the resource again.
 */
#include "sdk/util/CoreModuleInfo.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::ModuleInfo {
namespace {

/// Alphabetical order that ignores case. Names that differ only in case are sorted with lower case first.
bool ComesBefore(const std::string& a, const std::string& b) {
    auto lowerA = ToLower(a), lowerB = ToLower(b);
    // The reversed comparison puts "audio" before "Audio", because lower-case letters have the
    // higher character codes.
    return lowerA != lowerB ? lowerA < lowerB : a > b;
}

}  // namespace

void Data::CoreModuleData::Describe(TypeBuilder<CoreModuleData>& type) {
    type.Field<&CoreModuleData::id>().Field<&CoreModuleData::version>().Field<&CoreModuleData::displayName>();
}

Veltrane::Version Data::CoreModuleData::Version() const {
    // Without a slash, find() returns npos and the whole text is parsed, so "1.4.2" and
    // "1.4.2/stable" give the same version.
    auto number = std::string_view(version).substr(0, version.find('/'));
    return Veltrane::Version::Parse(number).value_or(Veltrane::Version{{0, 0, 0, Veltrane::Version::Absent}});
}

std::optional<std::string> Data::CoreModuleData::Stream() const {
    auto slash = version.find('/');
    if (slash == std::string::npos) return std::nullopt;
    auto stream = version.substr(slash + 1);
    // A second slash ends the stream: "1.4.2/stable/x" gives "stable". For "1.4.2/" the result is
    // an empty string, not nullopt.
    return stream.substr(0, stream.find('/'));
}

const OrderedMap<std::string, Data::CoreModuleData>& CoreModuleInfo::Modules() {
    if (!modules) {
        // Load() adds to this map, so it must exist first. If the resource is missing or empty,
        // the empty map stays cached until Reset(), and the load isn't tried again.
        modules.emplace();
        Load();
    }
    return *modules;
}

void CoreModuleInfo::Load() {
    auto text = Resources::Current().LoadText(ResourceLoadPath);
    if (!text) {
        Log::ErrorFormat("[{0}] Could not load resource {1}", "CoreModuleInfo", ResourceLoadPath);
        return;
    }
    if (text->empty()) return;
    for (auto& data : Serialization::Json::DeserializeFromString<std::vector<Data::CoreModuleData>>(*text)) {
        modules->Add(data.id, data);
    }
}

const OrderedMap<std::string, std::string>& CoreModuleInfo::Versions() {
    if (!versions) {
        // Filled locally, so that an exception from Modules() leaves `versions` unset.
        OrderedMap<std::string, std::string> read;
        for (auto [id, data] : Modules()) read.Add(id, data.version);
        versions = std::move(read);
    }
    return *versions;
}

std::vector<Data::CoreModuleData> CoreModuleInfo::ModulesSorted() {
    std::vector<Data::CoreModuleData> sorted;
    for (auto [id, data] : Modules()) sorted.push_back(data);
    std::ranges::stable_sort(sorted, ComesBefore, &Data::CoreModuleData::displayName);
    return sorted;
}

void CoreModuleInfo::Reset() {
    modules.reset();
    versions.reset();
}

void RegisterCoreModuleInfo(TypeRegistry& types) {
    types.Add<Data::CoreModuleData>("Veltrane.ModuleInfo.Data.CoreModuleData");
}

}  // namespace Veltrane::ModuleInfo
