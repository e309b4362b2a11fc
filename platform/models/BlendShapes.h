#pragma once

#include <memory>
#include <vector>

#include "platform/models/Model.h"
#include "platform/scene/Component.h"

namespace platform {

/// Morphs the mesh of a model's part towards the blend shapes (morph targets) of its model file, for example
/// to let a heap of earth grow. Add it to the part's object, below the ModelView.
class BlendShapes : public Component {
public:
    static void Describe(TypeBuilder<BlendShapes>&) {}

    /// Sets how much a shape shows: 0 is the mesh at rest, 100 the full shape. Several shapes add up. The
    /// index of a shape that the mesh doesn't have changes nothing.
    void SetWeight(size_t shape, float weight);
    float Weight(size_t shape) const { return shape < weights.size() ? weights[shape] : 0; }

    void OnStart() override { Blend(); }  ///< applies weights that were set before the mesh existed

private:
    void Blend();

    bool FindPart();

    std::shared_ptr<const Model> model;  ///< keeps `part` alive
    const Model::Part* part = nullptr;
    std::vector<float> weights;
};

}  // namespace platform
