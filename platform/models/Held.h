#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace platform {

/// Attaches its object to a part of the model above it, for example a pistol to a hand. The object must be
/// modelled at the place where it is held while the other model is at rest: a pistol lies in its file where
/// the resting right hand is.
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
