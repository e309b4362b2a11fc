#include "platform/resources/Resources.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/animation/AnimatorPlan.h"
#include "platform/audio/Audio.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/Together.h"
#include "platform/fonts/Font.h"
#include "platform/models/Model.h"
#include "platform/pictures/Picture.h"
#include "platform/scene/DataReader.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

bool StaysInside(const std::filesystem::path& path) {
    return path.is_relative() && std::ranges::find(path, "..") == path.end();
}

struct PictureFrame {
    Vector4 border;
    static void Describe(TypeBuilder<PictureFrame>& type) { type.Field<&PictureFrame::border>(); }
};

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
    auto content = Read(path, {".bytes", ".webm", ".mp4", ".json", ".txt", ".xml", ".csv"});
    if (!content) return std::nullopt;
    return ToBytes(*content);
}

std::shared_ptr<Picture> Resources::LoadPicture(std::string_view path) {
    return Load(pictures, path, {".png", ".jpg"}, [&](std::string_view content) {
        auto picture = Picture::Decode(std::as_bytes(std::span(content)));
        auto frame = picture ? LoadSettings<PictureFrame>(std::string(path) + ".frame") : nullptr;
        if (frame) picture->border = frame->border;
        return picture;
    });
}

std::shared_ptr<Font> Resources::LoadFont(std::string_view path) {
    return Load(fonts, path, {".ttf", ".otf"}, [&](std::string_view content) {
        return Font::Read(ToBytes(content), std::filesystem::path(path).filename());
    });
}

std::shared_ptr<Clip> Resources::LoadClip(std::string_view path) {
    return Load(clips, path, {".ogg", ".mp3", ".aif", ".wav", ".xm", ".mod", ".it", ".s3m", ".flac"},
                [](std::string_view content) { return Clip::Decode(std::as_bytes(std::span(content))); });
}

std::shared_ptr<Model> Resources::LoadModel(std::string_view path) {
    std::string one(path);
    return LoadModels({&one, 1}).front();
}

std::vector<std::shared_ptr<Model>> Resources::LoadModels(std::span<const std::string> paths) {
    std::vector<std::shared_ptr<Model>> loaded;
    for (auto& path : paths) loaded.push_back(models[path].lock());
    RunTogether(paths.size(), [&](size_t i) {
        if (!loaded[i]) loaded[i] = ReadModel(paths[i]);
    });
    for (size_t i = 0; i < paths.size(); ++i) models[paths[i]] = loaded[i];
    return loaded;
}

/// Reads a model and its simpler version for large distances. May be called on any thread.
std::shared_ptr<Model> Resources::ReadModel(const std::string& path) const {
    auto read = [this](const std::string& version) -> std::shared_ptr<Model> {
        auto content = Read(version, {".glb"});
        auto model = content ? Model::Decode(std::as_bytes(std::span(*content))) : nullptr;
        if (content && !model) EngineLog::Error(Format("Resource '{0}' is damaged.", version));
        return model;
    };
    auto model = read(path);
    auto simpler = model ? read(path + "_far") : nullptr;
    if (simpler) model->AddFarVersion(*simpler);
    return model;
}

std::shared_ptr<AnimatorPlan> Resources::LoadPlan(std::string_view path) {
    auto& shared = plans[std::string(path)];
    auto plan = shared.lock();
    if (!plan) shared = plan = LoadSettings<AnimatorPlan>(path);
    return plan;
}

SceneObject* Resources::LoadTemplate(std::string_view path) {
    auto& known = templates[std::string(path)];
    if (known) return known;
    auto content = Read(path, {".template"});
    if (!content) return nullptr;
    try {
        known = World::Current().ReadTemplate(std::string(path), *content);
    } catch (const FormatError& error) {
        EngineLog::Error(error.what());
    }
    return known;
}

std::optional<std::string> Resources::SceneText(const std::string& name) const {
    return Read("scenes/" + name, {".scene"});
}

std::shared_ptr<void> Resources::LoadSettings(std::string_view path, const Type& type) {
    auto text = LoadText(path);
    if (!text) return nullptr;
    FilePosition position(Format("Settings '{0}'", path));
    DataReader reader(position, [&](const Type& fieldType, const Json& from, void* at) {
        if (fieldType.Kind() != TypeKind::Pointer || !from.is_string()) return false;
        auto asset = LoadAsset(from.get_ref<const std::string&>(), *fieldType.Element());
        if (!asset) reader.Expect("The path of a resource", from);
        fieldType.Access().setTarget(at, asset);
        return true;
    });
    auto settings = type.Create();
    try {
        reader.ReadFields(type, Json::parse(*text, nullptr, true, true), settings.get());
        return settings;
    } catch (const FormatError& error) {
        EngineLog::Error(error.what());
    } catch (const Json::exception& error) {
        EngineLog::Error(Format("Settings '{0}' is refused. {1}", path, error.what()));
    }
    return nullptr;
}

std::shared_ptr<void> Resources::LoadAsset(std::string_view path, const Type& type) {
    if (&type == &TypeOf<Picture>()) return LoadPicture(path);
    if (&type == &TypeOf<Font>()) return LoadFont(path);
    if (&type == &TypeOf<Clip>()) return LoadClip(path);
    if (&type == &TypeOf<Model>()) return LoadModel(path);
    if (&type == &TypeOf<MotionSet>()) {
        auto model = LoadModel(path);
        return model ? model->motions : nullptr;
    }
    return nullptr;
}

void Resources::Serve(World& world) {
    auto& types = TypeRegistry::Instance();
    types.InAssembly("Platform");
    types.Add<Picture>("Platform.Picture");
    types.Add<Font>("Platform.Font");
    types.Add<Clip>("Platform.Clip");

    world.ReadAssetsWith<Picture>([this](const std::string& path) { return LoadPicture(path); });
    world.ReadAssetsWith<Font>([this](const std::string& path) { return LoadFont(path); });
    world.ReadAssetsWith<Clip>([this](const std::string& path) { return LoadClip(path); });
    world.ReadAssetsWith<Model>([this](const std::string& path) { return LoadModel(path); });
    world.ReadAssetsWith<AnimatorPlan>([this](const std::string& path) { return LoadPlan(path); });
    world.FindTemplatesWith([this](const std::string& path) { return LoadTemplate(path); });
}

void Resources::Provide(const std::string& path, std::optional<std::string> content) {
    if (content) {
        provided[path] = std::move(*content);
    } else {
        provided.erase(path);
    }
    pictures.erase(path), fonts.erase(path), clips.erase(path), models.erase(path), plans.erase(path),
        templates.erase(path);
}

}  // namespace platform
