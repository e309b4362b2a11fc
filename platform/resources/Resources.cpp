#include "platform/resources/Resources.h"

#include "platform/audio/Audio.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/fonts/Font.h"
#include "platform/pictures/Picture.h"
#include "platform/scene/World.h"

#include <algorithm>

namespace platform {
namespace {

bool StaysInside(const std::filesystem::path& path) {
    return path.is_relative() && std::ranges::find(path, "..") == path.end();
}

Bytes ToBytes(std::string_view content) {
    auto bytes = std::as_bytes(std::span(content));
    return {bytes.begin(), bytes.end()};
}

}  // namespace

std::optional<std::string> Resources::Read(std::string_view path, Extensions extensions) const {
    if (auto found = provided.find(std::string(path)); found != provided.end()) return found->second;
    if (!StaysInside(path)) {
        EngineLog::Error(Format("Resource '{0}' is refused: its path leads out of the folder.", path));
        return std::nullopt;
    }
    for (auto extension : extensions) {
        try {
            return Files::ReadText(folder / std::string(path).append(extension));
        } catch (const FileError& error) {
            if (error.Problem() == FileProblem::Missing) continue;
            EngineLog::Error(Format("Resource '{0}' can't be read: {1}", path, error.what()));
            return std::nullopt;
        }
    }
    return std::nullopt;
}

template <class T, class Decoder>
std::shared_ptr<T> Resources::Load(Shared<T>& known, std::string_view path, Extensions extensions,
                                   Decoder decode) {
    auto& shared = known[std::string(path)];
    if (auto living = shared.lock()) return living;
    auto content = Read(path, extensions);
    if (!content) return nullptr;
    std::shared_ptr<T> made = decode(*content);
    if (!made) EngineLog::Error(Format("Resource '{0}' is damaged.", path));
    shared = made;
    return made;
}

std::optional<std::string> Resources::LoadText(std::string_view path) const {
    return Read(path, {".json", ".txt", ".xml", ".csv"});
}

std::optional<Bytes> Resources::LoadBytes(std::string_view path) const {
    auto content = Read(path, {".bytes", ".json", ".txt", ".xml", ".csv"});
    if (!content) return std::nullopt;
    return ToBytes(*content);
}

std::shared_ptr<Picture> Resources::LoadPicture(std::string_view path) {
    return Load(pictures, path, {".png", ".jpg"},
                [](std::string_view content) { return Picture::Decode(std::as_bytes(std::span(content))); });
}

std::shared_ptr<Font> Resources::LoadFont(std::string_view path) {
    return Load(fonts, path, {".ttf", ".otf"}, [&](std::string_view content) {
        return Font::Read(ToBytes(content), std::filesystem::path(path).filename());
    });
}

std::shared_ptr<Clip> Resources::LoadClip(std::string_view path) {
    return Load(clips, path, {".ogg", ".wav", ".flac"},
                [](std::string_view content) { return Clip::Decode(std::as_bytes(std::span(content))); });
}

std::optional<std::string> Resources::SceneText(const std::string& name) const {
    return Read("scenes/" + name, {".scene"});
}

void Resources::Provide(const std::string& path, std::optional<std::string> content) {
    if (content) {
        provided[path] = std::move(*content);
    } else {
        provided.erase(path);
    }
    pictures.erase(path), fonts.erase(path), clips.erase(path), templates.erase(path);
}

}  // namespace platform
