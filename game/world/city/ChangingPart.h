#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A part of the city that looks different for as long as a mission says so: its anchor is stolen, its lamp
/// lit. What lies below it is seen only then.
class ChangingPart : public Component {
public:
    static void Describe(TypeBuilder<ChangingPart>& type);

    std::string name;       ///< by which missions know it
    bool vanishes = false;  ///< its own shape isn't seen then

    void Show(bool isChanged) const;
};

}  // namespace Game
