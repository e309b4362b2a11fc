#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace platform {

/// Goes with a part of the model above it, as if both had been modelled together: weapons and telephones lie
/// in their files where the resting right hand is.
///
///     { "name": "Officer", "components": [{ "Platform.ModelView": { "model": "models/officer" } }],
///       "children": [{ "name": "Pistol", "components": [{ "Platform.ModelView": { "model": "models/pistol" }
///       },
///                                                       { "Platform.Held": { "by": "hand_r" } }] }] }
class Held : public Component {
public:
    static void Describe(TypeBuilder<Held>& type);

    std::string by;

    void OnCreate() override;  ///< places the object below the part
};

}  // namespace platform
