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

/// Files that reach the program together after it was installed: one ZIP archive, whose comment is the
/// bundle's name (`zip -z`). It is loaded for as long as somebody holds it. What was read from it stays.
class Bundle {
public:
    using Progress = std::shared_ptr<std::atomic<float>>;  ///< 0 to 1; may be none

    /// Fails with a FormatError when the file is missing or damaged. None when a bundle of its name is loaded
    /// already.
    static Task<std::shared_ptr<Bundle>> Load(std::filesystem::path file, Progress progress = nullptr);
    static std::shared_ptr<Bundle> FindLoaded(std::string_view name);

    ~Bundle();
    Bundle(const Bundle&) = delete;
    Bundle& operator=(const Bundle&) = delete;

    const std::string& Name() const { return name; }
    /// In lower case, in the order of the archive: "assets/sounds/horn.ogg".
    const std::vector<std::string>& AssetNames() const { return assetNames; }
    /// Letter case does not count. None when it isn't there or is damaged. Any thread.
    std::optional<Bytes> Read(std::string_view assetName) const;

private:
    Bundle(zip* archive, const Progress& progress);
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& file, const Progress& progress);
    static std::shared_ptr<Bundle> Admit(std::shared_ptr<Bundle> bundle);

    zip* archive;
    mutable std::mutex archiveLock;
    std::string name;
    std::vector<std::string> assetNames;
    std::unordered_map<std::string, uint64_t> positions;  ///< in the archive, by asset name
};

}  // namespace platform
