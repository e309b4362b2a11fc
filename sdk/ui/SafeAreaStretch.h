#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

class Window;
struct SafeAreaFit;

/// Makes a part of a window, for example its background, reach the edges of the screen outside the safe area.
class SafeAreaStretch : public Component {
public:
    static void Describe(TypeBuilder<SafeAreaStretch>& type);

    bool alwaysAddSmallPadding = true;
    float smallPadding = 2;  ///< canvas units beyond the edge of the screen, to hide a seam there
    bool stretchToTheRight = true;
    bool stretchToTheLeft = true;
    bool stretchToTheTop = true;
    bool stretchToTheBottom = true;

    void Apply(const Window& window);
    void Apply(const SafeAreaFit& fit);  ///< call this for an object that isn't part of a window, see Overlay
};

}  // namespace Veltrane::UI
