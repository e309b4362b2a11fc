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

/// Puts a model into the scene: its parts become objects of their names below this one. Those that are there
/// already are taken, so a scene file can give a part more components:
///
///     { "name": "Taxi",
///       "components": [{ "Platform.ModelView": { "model": "models/taxi", "colors": { "paint": [1, 0.8, 0] }
///       } }], "children": [{ "name": "wheel_fl", "components": [{ "Platform.Wheel": {} }] }] }
class ModelView : public Component {
public:
    static void Describe(TypeBuilder<ModelView>& type);

    std::shared_ptr<Model> model;
    OrderedMap<std::string, Color> colors;  ///< by the material's name, in place of the model's

    void Show(std::shared_ptr<Model> value);  ///< another one; parts of the same names stay
    void SetColor(std::string_view material, const Color& color);

    SceneObject* Part(std::string_view name) const;  ///< wherever it is below this; none when it is gone

    void OnCreate() override;

private:
    void AddMesh(SceneObject& object, const Model::Part& part);
    void Wear(const std::string& material, const Color& color);

    std::vector<Ref<SceneObject>> objects;  ///< of the model's parts
    std::vector<Ref<MeshView>> views;
};

}  // namespace platform
