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
    enum class FillWay { Horizontal, Vertical, Radial };
    enum class Side { Left, Bottom, Right, Top };

    static void Describe(TypeBuilder<Image>& type);

    const std::shared_ptr<Picture>& Shown() const { return picture; }
    void SetPicture(std::shared_ptr<Picture> value);
    Kind ShownAs() const { return kind; }
    void SetKind(Kind value);
    bool PreservesAspect() const { return preservesAspect; }  ///< as large as it fits in, centred
    void SetPreservesAspect(bool value);

    float FillAmount() const { return fillAmount; }  ///< 0 to 1
    void SetFillAmount(float value);
    FillWay WayOfFilling() const { return fillWay; }
    Side FillOrigin() const { return fillOrigin; }
    bool IsClockwise() const { return isClockwise; }
    /// The side that filling begins at: for a radial one, where its hand stands first.
    void SetFilling(FillWay way, Side origin, bool clockwise = true);

    void Paint(Brush& brush) override;

private:
    Rect PaintedArea();
    void PaintSliced(Brush& brush, const Rect& area) const;
    void PaintFilled(Brush& brush, const Rect& area) const;
    void PaintRadial(Brush& brush, const Rect& area) const;

    std::shared_ptr<Picture> picture;
    Kind kind = Kind::Plain;
    bool preservesAspect = false;
    FillWay fillWay = FillWay::Horizontal;
    Side fillOrigin = Side::Left;
    bool isClockwise = true;
    float fillAmount = 1;
};
void DescribeType(TypeBuilder<Image::Kind>& type);
void DescribeType(TypeBuilder<Image::FillWay>& type);
void DescribeType(TypeBuilder<Image::Side>& type);

}  // namespace platform
