#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/models/Model.h"
#include "platform/scene/Component.h"

namespace platform {

class MeshView;

/// Shows a model in the scene: creates an object for each of its parts, with the part's name, below its own
/// object. Children that already have the name of a part are used instead of new ones, so a scene file can
/// add components to a part:
///
///     { "name": "Taxi",
///       "components": [{ "Platform.ModelView": { "model": "models/taxi",
///                                                "colors": { "paint": [1, 0.8, 0] } } }],
///       "children": [{ "name": "wheel_fl", "components": [{ "Platform.Wheel": {} }] }] }
class ModelView : public Component {
public:
    static void Describe(TypeBuilder<ModelView>& type);

    std::shared_ptr<Model> model;
    OrderedMap<std::string, Color> colors;  ///< name of a material → colour that replaces its own
    float hiddenWithin = 0;  ///< metres; the model is hidden near the camera, see MeshView::hiddenWithin

    /// Replaces the model; null shows nothing. The objects of the old parts stay, without their meshes, and
    /// are used again for new parts with the same names.
    void Show(std::shared_ptr<Model> value);
    void SetColor(std::string_view material, const Color& color);

    /// The object of a part, at any depth. Null for an unknown name, before OnCreate(), and if the object has
    /// been destroyed.
    SceneObject* Part(std::string_view name) const;

    void OnCreate() override;

private:
    void AddMesh(SceneObject& object, const Model::Part& part);
    void ApplyColor(const std::string& material, const Color& color);

    std::vector<Ref<SceneObject>> objects;  ///< one for each of the model's parts, in the same order
    std::vector<Ref<MeshView>> views;
};

}  // namespace platform
