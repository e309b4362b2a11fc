#pragma once

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/Reachable.h"
#include "platform/files/Files.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Font;
class Picture;
class Clip;
class World;
class AnimatorPlan;
struct Model;

/// What ships with the program, by path without extension: "Core/config",
/// "UI/PredefinedWindows/LoadingWindow". What is missing gives none, and so does what can't be read, with an
/// error in the log. Pictures, fonts, clips and models are read once and shared for as long as somebody holds
/// them; templates stay.
class Resources : public Reachable<Resources> {
public:
    explicit Resources(std::filesystem::path folder) : folder(std::move(folder)) {}

    std::optional<std::string> LoadText(std::string_view path) const;  ///< .json .txt .xml .csv
    std::optional<Bytes> LoadBytes(std::string_view path) const;  ///< .bytes .webm .mp4, or one of the texts
    /// .png .jpg. A picture that stretches as a frame has its border in a text beside it, for "UI/panel":
    /// "UI/panel.frame.json" with { "border": [left, bottom, right, top] }.
    std::shared_ptr<Picture> LoadPicture(std::string_view path);
    std::shared_ptr<Font> LoadFont(std::string_view path);  ///< .ttf .otf
    std::shared_ptr<Clip> LoadClip(std::string_view path);  ///< .ogg .mp3 .aif .wav .xm .mod .it .s3m .flac
    /// .glb. With the simpler version for afar, when there is one: "models/taxi_far" beside "models/taxi".
    std::shared_ptr<Model> LoadModel(std::string_view path);
    /// Many different ones in a fraction of the time, as several are read at once.
    std::vector<std::shared_ptr<Model>> LoadModels(std::span<const std::string> paths);
    std::shared_ptr<AnimatorPlan> LoadPlan(std::string_view path);  ///< .json: how a figure moves
    SceneObject* LoadTemplate(std::string_view path);               ///< .template: an object to copy from
    std::optional<std::string> SceneText(const std::string& name) const;  ///< .scene, in the folder "scenes"

    /// A new object of a described type, its fields read from a text as those of components in scene files.
    std::shared_ptr<void> LoadSettings(std::string_view path, const Type& type);
    template <class T>
    std::shared_ptr<T> LoadSettings(std::string_view path) {
        return std::static_pointer_cast<T>(LoadSettings(path, TypeOf<T>()));
    }

    /// Lets the world's files refer to pictures, fonts, clips, models and templates by their paths.
    void Serve(World& world);

    /// Stands before the folder's files, whatever is asked for under the path: for tests, and for what
    /// arrives at run time. None removes it again.
    void Provide(const std::string& path, std::optional<std::string> content);

private:
    using Extensions = std::initializer_list<std::string_view>;
    template <class T>
    using Shared = std::unordered_map<std::string, std::weak_ptr<T>>;

    std::optional<std::string> Read(std::string_view path, Extensions extensions) const;
    template <class T, class Decoder>
    std::shared_ptr<T> Load(Shared<T>& known, std::string_view path, Extensions extensions, Decoder decode);

    std::shared_ptr<Model> ReadModel(const std::string& path) const;
    std::shared_ptr<void> LoadAsset(std::string_view path, const Type& type);

    std::filesystem::path folder;
    std::unordered_map<std::string, std::string> provided;
    Shared<Picture> pictures;
    Shared<Font> fonts;
    Shared<Clip> clips;
    Shared<Model> models;
    Shared<AnimatorPlan> plans;
    std::unordered_map<std::string, Ref<SceneObject>> templates;
};

}  // namespace platform
