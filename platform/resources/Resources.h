#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/core/Reachable.h"
#include "platform/files/Files.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Font;
class Picture;
class Clip;

/// What ships with the program, by path without extension: "Core/config", "UI/PredefinedWindows/LoadingWindow".
/// Missing is different from empty. Pictures, fonts, clips and templates are read once and shared.
class Resources : public Reachable<Resources> {
public:
    explicit Resources(std::filesystem::path folder);
    ~Resources();

    std::optional<std::string> LoadText(std::string_view path) const;  ///< .json .txt .xml .csv .scene
    std::optional<Bytes> LoadBytes(std::string_view path) const;       ///< .bytes, or one of the texts
    /// An object to copy from. None when missing; a bad file is an error in the log.
    SceneObject* LoadTemplate(std::string_view path);                  ///< .template
    std::shared_ptr<Picture> LoadPicture(std::string_view path);       ///< .png .jpg
    std::shared_ptr<Font> LoadFont(std::string_view path);             ///< .ttf .otf
    std::shared_ptr<Clip> LoadClip(std::string_view path);             ///< .ogg .wav
    /// An object of a described type, its fields read from a text resource. None when missing.
    std::shared_ptr<void> LoadSettings(std::string_view path, const Type& type);

    /// Stands before the folder's files: for tests, and for what arrives at run time. None removes it again.
    void Provide(std::string path, std::optional<std::string> content);
    std::optional<std::string> SceneText(const std::string& name) const;  ///< "scenes/" and the name

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace platform
