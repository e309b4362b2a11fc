#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A part of the city that a mission can change until the mission ends. Its child objects are shown only
/// while it is changed, for example the light of a lamp.
class ChangingPart : public Component {
public:
    static void Describe(TypeBuilder<ChangingPart>& type);

    std::string name;       ///< by which missions refer to it
    bool vanishes = false;  ///< hides its own mesh while it is changed

    void Show(bool isChanged) const;
};

}  // namespace Game
