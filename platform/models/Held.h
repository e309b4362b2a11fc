#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace platform {

/// Attaches its object to a part of the model above it, for example a pistol to a hand. In its model file,
/// the object must be where the other model holds it in its rest pose: the pistol is at the place of the
/// officer's resting right hand.
///
///     { "name": "Officer",
///       "components": [{ "Platform.ModelView": { "model": "models/officer" } }],
///       "children": [{ "name": "Pistol",
///                      "components": [{ "Platform.ModelView": { "model": "models/pistol" } },
///                                     { "Platform.Held": { "by": "hand_r" } }] }] }
class Held : public Component {
public:
    static void Describe(TypeBuilder<Held>& type);

    std::string by;  ///< name of the part

    /// Makes the object a child of the part. Logs an error if there is no such part.
    void OnCreate() override;
};

}  // namespace platform
