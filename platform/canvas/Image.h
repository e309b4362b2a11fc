#pragma once

#include "platform/canvas/Graphic.h"

namespace platform {

/// A picture, or a plain area without one.
class Image : public Graphic {
public:
    enum class Kind {
        Plain,
        Sliced,  ///< the picture's border keeps its size, what lies between is stretched
        Filled,  ///< only a share of it, see FillAmount
    };
    enum class Fit {
        Stretch,
        Inside,  ///< as large as it finds room with its own proportions, centred
        Cover,   ///< no room is left, what is too much is cut off
    };
    enum class FillWay { Horizontal, Vertical, Radial };
    enum class Side { Left, Bottom, Right, Top };

    static void Describe(TypeBuilder<Image>& type);

    const std::shared_ptr<Picture>& Shown() const { return picture; }
    void SetPicture(std::shared_ptr<Picture> value);
    Kind ShownAs() const { return kind; }
    /// Shown instead for the time being, a pressed key's say; none ends that.
    void SetStandIn(std::shared_ptr<Picture> value);

    float FillAmount() const { return fillAmount; }  ///< 0 to 1
    void SetFillAmount(float value);

    void Paint(Brush& brush) override;

private:
    const std::shared_ptr<Picture>& Painted() const { return standIn ? standIn : picture; }
    Rect PaintedArea();
    Rect PaintedShare();
    void PaintSliced(Brush& brush, const Rect& area) const;
    void PaintFilled(Brush& brush, const Rect& area);
    void PaintRadial(Brush& brush, const Rect& area) const;

    std::shared_ptr<Picture> picture, standIn;
    Kind kind = Kind::Plain;
    Fit fit = Fit::Stretch;
    FillWay fillWay = FillWay::Horizontal;
    /// The side that filling begins at, as seen on a screen that is not mirrored. For a radial one, where its
    /// hand stands first.
    Side fillOrigin = Side::Left;
    bool isClockwise = true;
    bool showsWay = false;  ///< an arrow: it points to the other side where all is mirrored
    float fillAmount = 1;
};
void DescribeType(TypeBuilder<Image::Kind>& type);
void DescribeType(TypeBuilder<Image::Fit>& type);
void DescribeType(TypeBuilder<Image::FillWay>& type);
void DescribeType(TypeBuilder<Image::Side>& type);

}  // namespace platform
