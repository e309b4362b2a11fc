#pragma once

#include <memory>

#include "platform/pictures/Picture.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Shows a flat picture in the world, at the pose of its object: a sign, a mark on the ground, an icon above
/// a head. A viewer who looks along the object's forward axis sees it the right way round; from the other
/// side it is mirrored.
class PictureView : public SceneryPart<PictureView> {
public:
    static void Describe(TypeBuilder<PictureView>& type);

    std::shared_ptr<Picture> picture;  ///< null: a plain rectangle
    Color color;                       ///< multiplied with the picture
    Vector2 size{1, 1};                ///< metres
    float repeats = 1;                 ///< how often the picture is repeated from left to right
    float filled = 1;                  ///< for bars: the share of the width, from the left, that has `color`
    Color restColor;                   ///< colour of the remaining width
    bool facesCamera = false;          ///< ignores the rotation of its object
    float largest = 0;  ///< greatest width on the screen, as a share of the screen's height; 0: no limit
    /// For the light of lamps: brightens what is behind the picture. Sky::lamps sets the strength.
    bool isLamplight = false;
    /// For a painted shadow: it is drawn fainter above PictureQuality::Low, where moving objects throw real
    /// shadows, too.
    bool replacesShadow = false;
};

}  // namespace platform
