#pragma once

#include "platform/canvas/Graphic.h"

namespace platform {

/// Shows a picture, or a rectangle of plain colour if it has none.
class Image : public Graphic {
public:
    enum class Kind {
        Plain,
        Sliced,  ///< the picture's border keeps its size, and the part inside it is stretched
        Filled,  ///< only a part of the picture is visible, see FillAmount()
    };
    enum class Fit {
        Stretch,
        Inside,  ///< keeps the proportions and is as large as fits, centred
        Cover,   ///< fills the whole area, keeps the proportions and cuts off the rest
    };
    enum class FillWay { Horizontal, Vertical, Radial };
    enum class Side { Left, Bottom, Right, Top };

    static void Describe(TypeBuilder<Image>& type);

    const std::shared_ptr<Picture>& Shown() const { return picture; }
    void SetPicture(std::shared_ptr<Picture> value);
    Kind ShownAs() const { return kind; }
    /// Shows another picture for some time, for example while a button is pressed. Pass null to show the
    /// image's own picture again.
    void SetStandIn(std::shared_ptr<Picture> value);

    float FillAmount() const { return fillAmount; }  ///< visible share of a `Filled` image, 0 to 1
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
    /// The side where filling begins. On a mirrored screen, horizontal filling begins at the opposite side.
    /// Radial filling turns around the centre like the hand of a clock and begins in this direction.
    Side fillOrigin = Side::Left;
    bool isClockwise = true;  ///< direction of radial filling
    bool showsWay = false;    ///< if set, a mirrored screen shows the picture mirrored, for example an arrow
    float fillAmount = 1;
};
void DescribeType(TypeBuilder<Image::Kind>& type);
void DescribeType(TypeBuilder<Image::Fit>& type);
void DescribeType(TypeBuilder<Image::FillWay>& type);
void DescribeType(TypeBuilder<Image::Side>& type);

}  // namespace platform
