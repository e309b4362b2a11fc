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

/// Loads the files that ship with the program, by their paths without extension: "Core/config",
/// "UI/PredefinedWindows/LoadingWindow". The functions return null or nullopt if a file is missing, and also
/// if it can't be read, which is an error in the log. Pictures, fonts, clips, models and plans are shared
/// while they are in use and then freed; templates stay loaded.
///
/// The comment at each function lists the file extensions that it tries, in this order.
class Resources : public Reachable<Resources> {
public:
    explicit Resources(std::filesystem::path folder) : folder(std::move(folder)) {}

    std::optional<std::string> LoadText(std::string_view path) const;  ///< .json .txt .xml .csv
    /// .bytes .webm .mp4, and the extensions of LoadText().
    std::optional<Bytes> LoadBytes(std::string_view path) const;
    /// .png .jpg. Picture::border comes from a second file, if there is one: for "UI/panel" it is
    /// "UI/panel.frame.json" with { "border": [left, bottom, right, top] }.
    std::shared_ptr<Picture> LoadPicture(std::string_view path);
    std::shared_ptr<Font> LoadFont(std::string_view path);  ///< .ttf .otf
    std::shared_ptr<Clip> LoadClip(std::string_view path);  ///< .ogg .mp3 .aif .wav .xm .mod .it .s3m .flac
    /// .glb. The simpler meshes for large distances come from a second file, if there is one: for
    /// "models/taxi" it is "models/taxi_far".
    std::shared_ptr<Model> LoadModel(std::string_view path);
    /// Loads several models in parallel and returns them in the order of their paths.
    std::vector<std::shared_ptr<Model>> LoadModels(std::span<const std::string> paths);
    std::shared_ptr<AnimatorPlan> LoadPlan(std::string_view path);  ///< .json: the states of an Animator
    SceneObject* LoadTemplate(std::string_view path);  ///< .template: an object to pass to World::Copy()
    std::optional<std::string> SceneText(const std::string& name) const;  ///< .scene, in the folder "scenes"

    /// Creates an object of a described type and sets its fields from a JSON file, which has the same form as
    /// the fields of a component in a scene file.
    std::shared_ptr<void> LoadSettings(std::string_view path, const Type& type);
    template <class T>
    std::shared_ptr<T> LoadSettings(std::string_view path) {
        return std::static_pointer_cast<T>(LoadSettings(path, TypeOf<T>()));
    }

    /// Lets the scene files and templates of a world refer to pictures, fonts, clips, models, plans and
    /// templates by their paths.
    void Serve(World& world);

    /// For tests: replaces the file at a path, whatever its extension, with this content. nullopt restores
    /// the file.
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
