#pragma once

#include <memory>
#include <vector>

#include "platform/models/Model.h"
#include "platform/scene/Component.h"

namespace platform {

/// On a part of a ModelView: blends its mesh into other forms that came with it. A heap grows by it.
class BlendShapes : public Component {
public:
    static void Describe(TypeBuilder<BlendShapes>&) {}

    /// From 0, the mesh at rest, to 100, the shape; several add up. One that there isn't changes nothing.
    void SetWeight(size_t shape, float weight);
    float Weight(size_t shape) const { return shape < weights.size() ? weights[shape] : 0; }

    void OnStart() override { Blend(); }  ///< whatever was set before there was a mesh

private:
    void Blend();

    bool FindPart();

    std::shared_ptr<const Model> model;  ///< that it belongs to
    const Model::Part* part = nullptr;
    std::vector<float> weights;
};

}  // namespace platform
