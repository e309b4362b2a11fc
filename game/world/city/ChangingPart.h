#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A part of the city that a mission can change until it is over: an anchor is stolen, a lamp is lit. Its
/// child objects are shown only while it is changed.
class ChangingPart : public Component {
public:
    static void Describe(TypeBuilder<ChangingPart>& type);

    std::string name;       ///< by which missions refer to it
    bool vanishes = false;  ///< hides its own mesh while it is changed

    void Show(bool isChanged) const;
};

}  // namespace Game
