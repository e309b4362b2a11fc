#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace platform {

/// Attaches its object to a part of the model above it, for example a pistol to a hand. Both model files must
/// use the same coordinates: in its own file, the pistol lies where the officer's right hand is in his rest
/// pose.
///
///     { "name": "Officer",
///       "components": [{ "Platform.ModelView": { "model": "models/officer" } }],
///       "children": [{ "name": "Pistol",
///                      "components": [{ "Platform.ModelView": { "model": "models/pistol" } },
///                                     { "Platform.Held": { "by": "hand_r" } }] }] }
class Held : public Component {
public:
    static void Describe(TypeBuilder<Held>& type);

    std::string by;  ///< name of the part that holds the object

    /// Makes the object a child of the part. Logs an error if there is no such part.
    void OnCreate() override;
};

}  // namespace platform
