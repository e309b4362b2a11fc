#pragma once

#include <memory>

#include "platform/pictures/Picture.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Shows a flat picture at its object's pose: a sign, a mark on the ground, an icon above a head. It reads
/// right for who looks along the forward axis, and can be seen from behind.
class PictureView : public SceneryPart<PictureView> {
public:
    static void Describe(TypeBuilder<PictureView>& type);

    std::shared_ptr<Picture> picture;  ///< none: plain colour
    Color color;
    Vector2 size{1, 1};           ///< metres
    float repeats = 1;            ///< how often the picture stands side by side
    float filled = 1;             ///< share of its width that has its colour, from the left
    Color restColor;              ///< of the remaining width
    bool facesCamera = false;     ///< however its object is turned
    float largest = 0;            ///< share of the screen's height that it may be wide; 0: any
    bool isLamplight = false;     ///< brightens what lies behind it, as far as the sky's lamps are on
    bool replacesShadow = false;  ///< fainter while the picture's quality has shadows
};

}  // namespace platform
