#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/Task.h"
#include "platform/files/Files.h"

struct zip;

namespace platform {

/// An asset bundle: a ZIP archive of files that the program gets after its installation. The archive's
/// comment (`zip -z`) is the bundle's name. A bundle stays loaded as long as there is a std::shared_ptr to
/// it. Data that was read from it stays valid after that.
class Bundle {
public:
    using Progress = std::shared_ptr<std::atomic<float>>;  ///< 0 to 1, set while loading; may be null

    /// Loads a bundle in the background. The task fails with a FormatError if the file is missing or damaged.
    /// Its result is null if a bundle with the same name is already loaded.
    static Task<std::shared_ptr<Bundle>> Load(std::filesystem::path file, Progress progress = nullptr);
    static std::shared_ptr<Bundle> FindLoaded(std::string_view name);  ///< null if there is none

    ~Bundle();
    Bundle(const Bundle&) = delete;
    Bundle& operator=(const Bundle&) = delete;

    const std::string& Name() const { return name; }
    /// Paths in the archive, in lower case and in the archive's order, for example "assets/sounds/horn.ogg".
    const std::vector<std::string>& AssetNames() const { return assetNames; }
    /// Reads an asset. Upper and lower case make no difference. Returns nothing if the asset is missing or
    /// damaged. Any thread may call this.
    std::optional<Bytes> Read(std::string_view assetName) const;

private:
    Bundle(zip* archive, const Progress& progress);
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& file, const Progress& progress);
    static std::shared_ptr<Bundle> Admit(std::shared_ptr<Bundle> bundle);

    zip* archive;
    mutable std::mutex archiveLock;
    std::string name;
    std::vector<std::string> assetNames;
    std::unordered_map<std::string, uint64_t> positions;  ///< asset name → index in the archive
};

}  // namespace platform
