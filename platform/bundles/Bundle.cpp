/*
 * Opens ZIP archives as bundles, keeps track of the loaded ones and reads assets from them. Load
 * runs Open in the background, where the constructor indexes the entries; Admit then checks the
 * name against `loaded` and registers the bundle. `loaded` holds weak pointers, so it keeps no
 * bundle alive. Read needs only the index and the archive, which it guards with a lock.
 */
#include "platform/bundles/Bundle.h"

#include <algorithm>
#include <zip.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Errors.h"
#include "platform/core/Text.h"

namespace platform {
namespace {

constexpr size_t MostAssetBytes = 512'000'000;
/// An asset is read in steps of this many bytes, and memory is allocated step by step: the size in the file's
/// header may be wrong if the file is damaged.
constexpr size_t ReadStep = 1'000'000;

/// All bundles that were loaded, including expired ones. Main thread only.
std::vector<std::weak_ptr<Bundle>> loaded;

}  // namespace

Task<std::shared_ptr<Bundle>> Bundle::Load(std::filesystem::path file, Progress progress) {
    TaskSource<std::shared_ptr<Bundle>> outcome;
    auto opened = InBackground(
        [file = std::move(file), progress = std::move(progress)] { return Open(file, progress); });
    // Admit isn't part of the background work because `loaded` has no lock. An exception from Open
    // or Admit is passed on to the task that the caller holds.
    opened.WhenDone([opened, outcome] {
        try {
            outcome.Succeed(Admit(opened.Result()));
        } catch (...) {
            outcome.Fail(std::current_exception());
        }
    });
    return outcome.Task();
}

// The name is stored inside the archive, so a duplicate is noticed only after opening. Bundles
// without a name are never duplicates of each other.
std::shared_ptr<Bundle> Bundle::Admit(std::shared_ptr<Bundle> bundle) {
    if (!bundle->name.empty() && FindLoaded(bundle->name)) {
        EngineLog::Error(Format("The bundle '{0}' is loaded already.", bundle->name));
        return nullptr;
    }
    std::erase_if(loaded, [](auto& other) { return other.expired(); });
    loaded.push_back(bundle);
    return bundle;
}

std::shared_ptr<Bundle> Bundle::FindLoaded(std::string_view name) {
    for (auto& known : loaded) {
        auto bundle = known.lock();
        if (bundle && bundle->name == name) return bundle;
    }
    return nullptr;
}

std::shared_ptr<Bundle> Bundle::Open(const std::filesystem::path& file, const Progress& progress) {
    int error = 0;
    if (auto archive = zip_open(file.c_str(), ZIP_RDONLY, &error)) {
        return std::shared_ptr<Bundle>(new Bundle(archive, progress));
    }
    zip_error_t problem;
    zip_error_init_with_code(&problem, error);
    // Copies the text, because it belongs to `problem` and is gone after zip_error_fini.
    std::string reason = zip_error_strerror(&problem);
    zip_error_fini(&problem);
    throw FormatError(Format("No bundle can be read from '{0}': {1}", file.string(), reason));
}

Bundle::Bundle(zip* archive, const Progress& progress) : archive(archive) {
    int length = 0;
    if (auto comment = zip_get_archive_comment(archive, &length, ZIP_FL_ENC_RAW)) {
        name = Trim(std::string_view(comment, static_cast<size_t>(length)));
    }
    auto count = zip_get_num_entries(archive, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        if (progress) *progress = static_cast<float>(i) / static_cast<float>(count);
        auto position = static_cast<zip_uint64_t>(i);
        auto entry = zip_get_name(archive, position, ZIP_FL_ENC_RAW);
        if (!entry || std::string_view(entry).ends_with('/')) continue;  // a folder
        auto assetName = ToLower(entry);
        // If two paths differ only in case, the first one wins and the second isn't listed, so
        // names and positions always match.
        if (positions.emplace(assetName, position).second) assetNames.push_back(std::move(assetName));
    }
}

Bundle::~Bundle() { zip_discard(archive); }

std::optional<Bytes> Bundle::Read(std::string_view assetName) const {
    auto known = positions.find(ToLower(assetName));
    if (known == positions.end()) return std::nullopt;

    // A libzip archive must not be used by two threads at once. `file` is declared after the lock,
    // so it is closed before the lock is released. `positions` doesn't change after construction
    // and needs no lock.
    std::lock_guard hold(archiveLock);
    std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, known->second, 0),
                                                            &zip_fclose);
    zip_stat_t facts;
    zip_stat_init(&facts);
    zip_stat_index(archive, known->second, 0, &facts);
    // The extra byte keeps the step above 0 even if the header gives a size of 0. An asset of 300
    // bytes is read in steps of 301: the first read gets 300, the second gets 0, which marks the
    // end.
    auto step = std::min<size_t>(facts.size, ReadStep) + 1;
    Bytes content;
    zip_int64_t got = file ? 1 : -1;
    while (got > 0 && content.size() <= MostAssetBytes) {
        auto filled = content.size();
        content.resize(filled + step);
        got = zip_fread(file.get(), content.data() + filled, step);
        content.resize(filled + static_cast<size_t>(std::max<zip_int64_t>(got, 0)));
    }
    // A negative `got` means that opening or reading failed; a positive one means that the loop
    // stopped because the content exceeds MostAssetBytes. Both count as damaged, and the partial
    // content is dropped.
    if (got == 0) return content;  // the whole asset was read, and its checksum is right
    EngineLog::Error(Format("'{0}' in the bundle '{1}' is damaged.", assetName, name));
    return std::nullopt;
}

}  // namespace platform
