#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

class Window;
struct SafeAreaFit;

/// Lets a part of a window, a background say, reach back out of the safe area to the edges of the screen.
class SafeAreaStretch : public Component {
public:
    static void Describe(TypeBuilder<SafeAreaStretch>& type);

    bool alwaysAddSmallPadding = true;
    float smallPadding = 2;  ///< canvas units; hides a seam at the edge
    bool stretchToTheRight = true;
    bool stretchToTheLeft = true;
    bool stretchToTheTop = true;
    bool stretchToTheBottom = true;

    void Apply(const Window& window);
    void Apply(const SafeAreaFit& fit);  ///< for what lies in the safe area of no window's canvas
};

}  // namespace Veltrane::UI
