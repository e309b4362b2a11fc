#include "sdk/config/ConfigTools.h"

#include "platform/files/Files.h"
#include "platform/resources/Resources.h"
#include "platform/storage/Storage.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonProperty.h"
#include "sdk/log/Log.h"
#include "sdk/util/CryptographyUtility.h"
#include "sdk/util/Gzip.h"

// What lies on the device while a patch is in force:
//
//     lastPatch.json            the patch as it came, merged into the shipped configuration at every start
//     lastCounterPatch.json     what its keys held without it: merging this takes the patch back
//     Core_LastPatchId          digest of the patch text; empty: whatever the files hold is not in force
//     Core_PatchedConfigHash    ConfigHash of the program that stored it; another program starts without it

namespace Veltrane {
namespace {

using Serialization::Json;
using Serialization::JsonObjectType;
using Serialization::JsonProperty;
using Utility::CryptographyUtility;
namespace fs = std::filesystem;

constexpr std::string_view RelativeConfigPath = "Core/config";
constexpr std::string_view RelativeCompressedConfigPath = "Core/compressed_config";
constexpr std::string_view LastPatchFilename = "lastPatch.json";
constexpr std::string_view LastCounterPatchFilename = "lastCounterPatch.json";
constexpr std::string_view LastPatchIdKey = "Core_LastPatchId";
constexpr std::string_view PatchedConfigHashKey = "Core_PatchedConfigHash";

std::shared_ptr<Config> lastLoadedConfig;
bool isConfigFileUnchanged = false;

// Shipped configuration

std::optional<std::string> ReadCompressedText() {
    auto bytes = Resources::Current().LoadBytes(RelativeCompressedConfigPath);
    if (!bytes) {
        Log::Warning("Local config not found");
        return std::nullopt;
    }
    if (bytes->empty()) {
        Log::Warning("Local config is empty");
        return std::nullopt;
    }
    auto text = Utility::DecompressGzip(*bytes);
    Log::Info("Loaded local config from compressed file.");
    return text;
}

std::optional<std::string> ReadShippedText() {
    auto text = Resources::Current().LoadText(RelativeConfigPath);
    if (!text || text->empty()) {
        Log::Warning("Could not load local Config");
        text = ReadCompressedText();
    }
    if (text) isConfigFileUnchanged = CryptographyUtility::MD5(*text) == ConfigTools::ConfigHash;
    return text;
}

std::shared_ptr<Config> ReadShippedConfig() {
    try {
        auto text = ReadShippedText();
        return text ? std::make_shared<Config>(*Json::GetPropertyTreeFromJson(*text))
                    : std::make_shared<Config>();
    } catch (const FormatError&) {
        Log::Error("Corrupted config file. Check config.json.");
        throw;
    }
}

// Stored patch

fs::path PathOf(std::string_view name) { return Files::Current().Roots().persistent / name; }

bool IsForThisProgram() {
    return Storage::Current().GetString(PatchedConfigHashKey) == ConfigTools::ConfigHash;
}

bool IsPatchInForce() {
    return Files::Exists(PathOf(LastPatchFilename)) && IsForThisProgram() &&
           !Storage::Current().GetString(LastPatchIdKey).empty();
}

std::string ReadIfThere(std::string_view name) {
    try {
        return Files::Exists(PathOf(name)) ? Files::ReadText(PathOf(name)) : "";
    } catch (const FileError& error) {
        Log::Error(error.what());
        return "";
    }
}

void ForgetOutdatedPatch() {
    if (!Files::Exists(PathOf(LastPatchFilename)) || IsForThisProgram()) return;
    auto& storage = Storage::Current();
    storage.SetString(PatchedConfigHashKey, "");
    storage.SetString(LastPatchIdKey, "");
    Files::Delete(PathOf("Core/compressed_config.bytes"));
    Files::Delete(PathOf(LastCounterPatchFilename));
}

void ApplyStoredPatch(Config& config) {
    ForgetOutdatedPatch();
    if (!IsPatchInForce()) return;
    try {
        config.Update(*Json::GetPropertyTreeFromJson(ReadIfThere(LastPatchFilename)));
    } catch (const FormatError& error) {
        Log::ErrorFormat("The stored config patch is damaged and ignored: {0}", error.what());
    }
}

/// Both files or neither, whenever the process ends: while they change places, none is in force. Throws
/// FileError.
void StorePatch(std::string_view patch, std::string_view counterPatch, std::string_view id) {
    auto newPatch = PathOf("lastPatch.json.new"), newCounterPatch = PathOf("lastCounterPatch.json.new");
    Files::Write(newPatch, patch);
    Files::Write(newCounterPatch, counterPatch);

    auto& storage = Storage::Current();
    storage.SetString(LastPatchIdKey, "");
    storage.Save();
    fs::rename(newPatch, PathOf(LastPatchFilename));
    fs::rename(newCounterPatch, PathOf(LastCounterPatchFilename));
    storage.SetString(LastPatchIdKey, id);
    storage.SetString(PatchedConfigHashKey, ConfigTools::ConfigHash);
    storage.Save();
}

/// What undoes the patch in force; an empty tree when there is none. None when it can't be had.
std::shared_ptr<PropertyTree> ReadCounterPatch() {
    if (!IsPatchInForce()) return std::make_shared<PropertyTree>();
    auto text = ReadIfThere(LastCounterPatchFilename);
    if (!text.empty()) return Json::GetPropertyTreeFromJson(text);
    Log::Error("Can't load last patch's counter-patch. To prevent data corruption, merge won't happen!");
    return nullptr;
}

template <class Map>
typename Map::mapped_type FindIn(const Map& (PropertyTree::*map)() const, std::string_view key,
                                 const PropertyTree* first, const PropertyTree* second) {
    for (auto tree : {first, second}) {
        if (auto found = tree ? (tree->*map)().Find(key) : nullptr) return *found;
    }
    return nullptr;
}

}  // namespace

std::shared_ptr<Config> ConfigTools::LoadConfig() {
    Log::Create();  // it reads its settings here: begun by a message from below, it would get a tree of its
                    // own
    if (!lastLoadedConfig) {
        auto config = ReadShippedConfig();
        ApplyStoredPatch(*config);
        lastLoadedConfig = config;
    }
    return lastLoadedConfig;
}

void ConfigTools::ResetConfigCache() { lastLoadedConfig = nullptr; }

bool ConfigTools::IsConfigFileUnchanged() { return isConfigFileUnchanged; }

void ConfigTools::ApplyPatch(std::string_view patchText) {
    auto id = CryptographyUtility::MD5(patchText);
    if (IsPatchInForce() && Storage::Current().GetString(LastPatchIdKey) == id) {
        Log::Info("New patch is identical to currently applied one");
        return;
    }
    try {
        auto config = LoadConfig();
        auto patch = Json::GetPropertyTreeFromJson(patchText);
        auto changes = ReadCounterPatch();
        if (!changes) return;
        auto counterPatch = ThreeWayMerge(*patch, changes.get(), config.get());
        StorePatch(patchText, Json::GetJsonFromPropertyTree(*counterPatch), id);
        changes->Update(*patch);
        config->Update(*changes);
    } catch (const std::exception& error) {
        Log::ErrorFormat("The config patch is not applied: {0}", error.what());
    }
}

void ConfigTools::DeleteLastConfigPatch() {
    Files::Delete(PathOf(LastPatchFilename));
    Files::Delete(PathOf(LastCounterPatchFilename));
    Storage::Current().SetString(LastPatchIdKey, "");
}

std::shared_ptr<PropertyTree> ConfigTools::ThreeWayMerge(const PropertyTree& patch, const PropertyTree* first,
                                                         const PropertyTree* second) {
    auto result = std::make_shared<PropertyTree>();
    auto addNull = [&](const std::string& key) {
        result->AddProperty(key, std::make_shared<JsonProperty>("null", JsonObjectType::Null));
    };
    for (auto [key, subtree] : patch.PropertyTrees()) {
        auto firstBelow = FindIn(&PropertyTree::PropertyTrees, key, first, nullptr);
        auto secondBelow = FindIn(&PropertyTree::PropertyTrees, key, second, nullptr);
        if (firstBelow || secondBelow) {
            result->AddPropertyTree(key, ThreeWayMerge(*subtree, firstBelow.get(), secondBelow.get()));
        } else {
            addNull(key);
        }
    }
    for (auto [key, property] : patch.Properties()) {
        if (auto value = FindIn(&PropertyTree::Properties, key, first, second)) {
            result->AddProperty(key, value);
        } else if (auto subtree = FindIn(&PropertyTree::PropertyTrees, key, first, second)) {
            result->AddPropertyTree(key, subtree);  // a null takes the place of a whole section
        } else {
            addNull(key);
        }
    }
    return result;
}

}  // namespace Veltrane
