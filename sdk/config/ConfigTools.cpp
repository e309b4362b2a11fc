#include "sdk/config/ConfigTools.h"

#include <set>
#include <stdexcept>

#include "platform/files/Files.h"
#include "platform/resources/Resources.h"
#include "platform/storage/Storage.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonDocument.h"
#include "sdk/json/JsonProperty.h"
#include "sdk/log/Log.h"
#include "sdk/util/CryptographyUtility.h"
#include "sdk/util/Gzip.h"

// Files and storage keys of the last permanent patch. Patches are identified by the MD5 digest of their text:
//
//     lastPatch.json            text of the patch; applied to the shipped configuration at every start
//     lastCounterPatch.json     shipped values of the patch's keys; without it, no other patch is applied
//     Core_LastPatchId          digest of the patch in the files; if empty, the files are ignored
//     Core_PatchedConfigHash    ConfigHash of the program that stored the patch; other programs ignore it
//     Core_PatchOnTrial         digest of the patch on trial, see IsPatchOnTrial(); empty if none is, and
//                               during a TrialPause. "closed " and the digest if the player has closed the
//                               program during the last start with the patch
//     Core_ProvenPatch          digest of the last patch that has passed its trial
//     Core_RefusedPatch         digest of the patch that is ignored if it is sent again; empty if none is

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
constexpr std::string_view PatchOnTrialKey = "Core_PatchOnTrial";
constexpr std::string_view ProvenPatchKey = "Core_ProvenPatch";
constexpr std::string_view RefusedPatchKey = "Core_RefusedPatch";
constexpr const char* ClosedMark = "closed ";

std::shared_ptr<Config> lastLoadedConfig;
std::shared_ptr<PropertyTree> patchInForce;  ///< the patch that lastLoadedConfig contains, or null
/// Sections of lastLoadedConfig that patches have changed. When a patch is gone, some of its keys may stay
/// there with the value null.
std::set<std::string, std::less<>> patchedSections;
bool isPatchTemporary = false;  ///< true if the last applied patch isn't stored
std::string patchOnTrial;       ///< digest of the patch on trial, even during a TrialPause
bool wasClosed = false;         ///< the player closed the program during the last start with this patch
Holds trialPauses;
bool isConfigFileUnchanged = false;

// Reading the configuration that ships with the program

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

/// Throws FormatError if the text is malformed or incomplete.
std::shared_ptr<PropertyTree> ReadWhole(std::string_view json) {
    Serialization::JsonDocument document(json);
    if (!document.IsWhole()) throw FormatError("It ends too early.");
    return document.Root().Tree();
}

std::shared_ptr<Config> ReadShippedConfig() {
    try {
        auto text = ReadShippedText();
        return text ? std::make_shared<Config>(*ReadWhole(*text)) : std::make_shared<Config>();
    } catch (const FormatError&) {
        Log::Error("Corrupted config file. Check config.json.");
        throw;
    }
}

// The patch that is stored for the next starts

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
    storage.SetString(RefusedPatchKey, "");
    storage.SetString(PatchOnTrialKey, "");
    Files::Delete(PathOf("Core/compressed_config.bytes"));
    Files::Delete(PathOf(LastCounterPatchFilename));
}

/// Removes the stored patch. If the patch has never worked, it is also ignored when it is sent again. A patch
/// that has worked before is accepted again, because the player may only have closed the program while the
/// SDK was starting.
void RefuseStoredPatch() {
    Log::Error("The SDK did not come up with the stored config patch. The patch is refused.");
    auto& storage = Storage::Current();
    auto id = storage.GetString(LastPatchIdKey);
    auto hasWorked = storage.GetString(ProvenPatchKey) == id;
    storage.SetString(RefusedPatchKey, hasWorked ? "" : id);
    for (auto key : {LastPatchIdKey, PatchOnTrialKey, ProvenPatchKey}) storage.SetString(key, "");
    storage.Save();
}

/// Stores which patch is on trial, for the case that the program crashes.
void StoreTrial() {
    auto& storage = Storage::Current();
    storage.SetString(PatchOnTrialKey, trialPauses.Any() ? "" : patchOnTrial);
    storage.Save();
}

/// Begins the trial of the stored patch. If the patch is still on trial, the program crashed or was killed
/// during the last one: refuses the patch and returns false.
bool BeginTrial() {
    auto& storage = Storage::Current();
    auto id = storage.GetString(LastPatchIdKey), last = storage.GetString(PatchOnTrialKey);
    if (last == id) {
        RefuseStoredPatch();
        return false;
    }
    patchOnTrial = id;
    wasClosed = last == ClosedMark + id;
    StoreTrial();
    return true;
}

bool IsPath(std::string_view key) { return key.find(PropertyTree::ConfigTreeSeparatorChar) != key.npos; }

/// Returns the last name of a path and the subtree that it belongs to. Creates missing subtrees.
std::pair<PropertyTree*, std::string> Descend(PropertyTree& from, std::string_view path) {
    auto tree = &from;
    auto end = path.find(PropertyTree::ConfigTreeSeparatorChar);
    for (; end != path.npos; end = path.find(PropertyTree::ConfigTreeSeparatorChar)) {
        std::string name(path.substr(0, end));
        if (!tree->PropertyTrees().Contains(name)) {
            tree->RemoveProperty(name);
            tree->AddPropertyTree(name, std::make_shared<PropertyTree>());
        }
        tree = tree->PropertyTrees().Find(name)->get();
        path.remove_prefix(end + 1);
    }
    return {tree, std::string(path)};
}

/// Replaces top-level keys such as "audio/music" by nested subtrees, because names of sections contain no
/// "/". At lower levels, a key may contain "/", for example as a key of a dictionary, and stays as it is.
void ResolvePaths(PropertyTree& patch) {
    std::vector<std::pair<std::string, PropertyTree::PropertyRef>> values;
    std::vector<std::pair<std::string, PropertyTree::TreeRef>> subtrees;
    for (auto [key, property] : patch.Properties()) {
        if (IsPath(key)) values.emplace_back(key, property);
    }
    for (auto [key, subtree] : patch.PropertyTrees()) {
        if (IsPath(key)) subtrees.emplace_back(key, subtree);
    }
    for (auto& [path, subtree] : subtrees) {
        patch.RemovePropertyTree(path);
        auto [tree, name] = Descend(patch, path);
        tree->RemoveProperty(name);
        if (auto known = tree->PropertyTrees().Find(name)) {
            (*known)->Update(*subtree);
        } else {
            tree->AddPropertyTree(name, subtree);
        }
    }
    for (auto& [path, property] : values) {
        patch.RemoveProperty(path);
        auto [tree, name] = Descend(patch, path);
        tree->RemoveProperty(name);
        tree->RemovePropertyTree(name);
        tree->AddProperty(name, property);
    }
}

/// Throws FormatError if the text is malformed or incomplete.
std::shared_ptr<PropertyTree> ReadPatch(std::string_view text) {
    auto patch = ReadWhole(text);
    ResolvePaths(*patch);
    return patch;
}

void Update(Config& config, const PropertyTree& changes) {
    for (auto [key, subtree] : changes.PropertyTrees()) patchedSections.insert(key);
    for (auto [key, property] : changes.Properties()) patchedSections.insert(key);
    config.Update(changes);
}

void ApplyStoredPatch(Config& config) {
    ForgetOutdatedPatch();
    if (!IsPatchInForce()) return;
    auto text = ReadIfThere(LastPatchFilename);
    auto& storage = Storage::Current();
    if (CryptographyUtility::MD5(text) != storage.GetString(LastPatchIdKey)) {
        Log::Error("The stored config patch is damaged and ignored until it is sent again.");
        storage.SetString(LastPatchIdKey, "");
        return;
    }
    if (!BeginTrial()) return;
    try {
        auto patch = ReadPatch(text);
        patchInForce = ReadPatch(text);
        Update(config, *patch);
    } catch (const std::exception& error) {
        Log::ErrorFormat("The stored config patch can't be read and is ignored: {0}", error.what());
    }
}

/// Adds each key of `patch` to `changes`, with the value that the key has in `target`. If it has none there,
/// its value in `changes` is JsonProperty::Withdrawn(), which resets fields of objects to their default.
void CollectChanges(const PropertyTree& patch, const PropertyTree* target, PropertyTree& changes) {
    auto add = [&](const std::string& key, const PropertyTree* patchBelow) {
        auto value = target ? target->Properties().Find(key) : nullptr;
        auto subtree = target ? target->PropertyTrees().Find(key) : nullptr;
        if (subtree) {
            if (!changes.PropertyTrees().Contains(key)) {
                auto below = std::make_shared<PropertyTree>();
                below->HasSequentialLayout = (*subtree)->HasSequentialLayout;
                changes.AddPropertyTree(key, below);
            }
            // If the patch replaces the whole subtree by a single value, collect all keys of the subtree.
            auto& named = patchBelow ? *patchBelow : **subtree;
            return CollectChanges(named, subtree->get(), **changes.PropertyTrees().Find(key));
        }
        if (changes.Properties().Contains(key) || changes.ContainsKey(key)) return;
        changes.AddProperty(key, value ? *value : JsonProperty::Withdrawn());
    };
    for (auto [key, subtree] : patch.PropertyTrees()) add(key, subtree.get());
    for (auto [key, property] : patch.Properties()) add(key, nullptr);
}

/// Removes the subtrees that `changes` replaces by single values. PropertyTree::Update() removes a subtree
/// only if the new value is null.
void RemoveReplacedSubtrees(PropertyTree& config, const PropertyTree& changes) {
    for (auto [key, property] : changes.Properties()) {
        if (property->Value() != "null") config.RemovePropertyTree(key);
    }
    for (auto [key, subtree] : changes.PropertyTrees()) {
        if (auto below = config.PropertyTrees().Find(key)) RemoveReplacedSubtrees(**below, *subtree);
    }
}

/// Replaces the patch of the running configuration by another one, or by none if `patch` is null. `target` is
/// the shipped configuration with the new patch. Changes only keys that the old or the new patch contains.
void ReplacePatch(std::shared_ptr<PropertyTree> patch, const PropertyTree& target, Config& config) {
    PropertyTree changes;
    if (patch) CollectChanges(*patch, &target, changes);
    if (patchInForce) CollectChanges(*patchInForce, &target, changes);
    patchInForce = std::move(patch);
    RemoveReplacedSubtrees(config, changes);
    Update(config, changes);
}

/// Replaces both files of the patch. LastPatchIdKey is empty meanwhile, so that half-replaced files are
/// ignored if the process ends. Throws an exception if the patch can't be stored.
void StorePatch(std::string_view patch, std::string_view counterPatch, std::string_view id) {
    auto newPatch = PathOf("lastPatch.json.new"), newCounterPatch = PathOf("lastCounterPatch.json.new");
    Files::Write(newPatch, patch);
    Files::Write(newCounterPatch, counterPatch);

    auto& storage = Storage::Current();
    auto lastId = storage.GetString(LastPatchIdKey);
    storage.SetString(LastPatchIdKey, "");
    if (!storage.Save()) {
        storage.SetString(LastPatchIdKey, lastId);
        throw std::runtime_error("The storage can't be written.");
    }
    fs::rename(newPatch, PathOf(LastPatchFilename));
    fs::rename(newCounterPatch, PathOf(LastCounterPatchFilename));
    storage.SetString(LastPatchIdKey, id);
    storage.SetString(PatchedConfigHashKey, ConfigTools::ConfigHash);
    storage.Save();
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
    // Create the log first, because it calls LoadConfig() to read its settings. If a message of the code
    // below created the log, that call would read the configuration a second time.
    Log::Create();
    if (!lastLoadedConfig) {
        auto config = ReadShippedConfig();
        ApplyStoredPatch(*config);
        lastLoadedConfig = config;
    }
    return lastLoadedConfig;
}

void ConfigTools::ResetConfigCache() {
    lastLoadedConfig = nullptr;
    patchInForce = nullptr;
    patchedSections.clear();
    isPatchTemporary = false;
    patchOnTrial.clear();
    trialPauses = {};
}

std::shared_ptr<Config> ConfigTools::LoadUnpatched(std::string_view section) {
    auto config = LoadConfig();
    return patchedSections.contains(section) ? ReadShippedConfig() : config;
}

bool ConfigTools::IsPatchOnTrial() { return !patchOnTrial.empty(); }

void ConfigTools::KeepPatch() {
    if (!IsPatchOnTrial()) return;
    Storage::Current().SetString(ProvenPatchKey, patchOnTrial);
    patchOnTrial.clear();
    StoreTrial();
}

void ConfigTools::AbandonTrial(bool isStarting) {
    if (!IsPatchOnTrial()) return;
    auto isSuspicious = isStarting && !IsTrialPaused();
    if (isSuspicious && wasClosed) return;  // the patch stays on trial, so that the next start refuses it
    auto& storage = Storage::Current();
    storage.SetString(PatchOnTrialKey, isSuspicious ? ClosedMark + patchOnTrial : "");
    storage.Save();
    patchOnTrial.clear();
}

bool ConfigTools::IsTrialPaused() { return trialPauses.Any(); }

TrialPause::TrialPause() {
    Take(trialPauses);
    if (ConfigTools::IsPatchOnTrial()) StoreTrial();
}

TrialPause::~TrialPause() {
    Release();
    if (ConfigTools::IsPatchOnTrial() && Storage::Exists()) StoreTrial();
}

bool ConfigTools::SuspendPatch() {
    if (!patchInForce) return false;
    ReplacePatch(nullptr, *ReadShippedConfig(), *LoadConfig());
    patchOnTrial.clear();
    Storage::Current().SetString(PatchOnTrialKey, "");
    return true;
}

void ConfigTools::RefusePatch() {
    if (patchInForce) return;  // a new patch was applied after SuspendPatch(): keep it
    if (!isPatchTemporary) RefuseStoredPatch();
}

bool ConfigTools::IsConfigFileUnchanged() { return isConfigFileUnchanged; }

/// A listener that is notified of a patch may apply another patch. The second patch waits until the first one
/// is complete. Otherwise parts of both patches would be in force.
void ConfigTools::ApplyPatch(std::string_view patchText, bool permanent) {
    static std::vector<std::pair<std::string, bool>> waiting;
    waiting.emplace_back(patchText, permanent);
    if (waiting.size() > 1) return;
    for (size_t i = 0; i < waiting.size(); ++i) {
        auto [text, isPermanent] = waiting[i];
        ApplyAlone(text, isPermanent);
    }
    waiting.clear();
}

void ConfigTools::ApplyAlone(const std::string& patchText, bool permanent) {
    auto id = CryptographyUtility::MD5(patchText);
    if (IsPatchInForce() && Storage::Current().GetString(LastPatchIdKey) == id && !isPatchTemporary) {
        Log::Info("New patch is identical to currently applied one");
        return;
    }
    if (Storage::Current().GetString(RefusedPatchKey) == id) {
        Log::Warning("The SDK did not come up with this config patch before. It is refused.");
        return;
    }
    if (IsPatchInForce() && ReadIfThere(LastCounterPatchFilename).empty()) {
        Log::Error("Can't load last patch's counter-patch. To prevent data corruption, merge won't happen!");
        return;
    }
    std::shared_ptr<PropertyTree> patch;
    try {
        patch = ReadPatch(patchText);
    } catch (const std::exception& error) {
        return Log::ErrorFormat("Unable to apply patch. Invalid json format. Details in exception:\n{0}",
                                error.what());
    }
    try {
        auto config = LoadConfig();
        auto shipped = ReadShippedConfig();
        if (permanent) {
            auto counterPatch = ThreeWayMerge(*patch, shipped.get(), nullptr);
            StorePatch(patchText, Json::GetJsonFromPropertyTree(*counterPatch), id);
        }
        isPatchTemporary = !permanent;

        shipped->Update(*ReadPatch(patchText));
        ReplacePatch(patch, *shipped, *config);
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
            result->AddPropertyTree(key, subtree);  // restores a subtree that the patch replaces
        } else {
            addNull(key);
        }
    }
    return result;
}

}  // namespace Veltrane
