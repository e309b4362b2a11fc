#pragma once

#include <vector>

#include "platform/canvas/CanvasPart.h"
#include "platform/canvas/DrawList.h"
#include "platform/core/Signal.h"

namespace platform {

class ClipArea;
class ElementGroup;
class Graphic;
class Stack;

/// Determines how many pixels one unit of a canvas has, depending on the size of the screen.
struct CanvasScaling {
    enum class Mode {
        Fixed,    ///< a unit always has `factor` pixels
        Match,    ///< the canvas has the width or the height of `reference`, or a mixture, see `match`
        Contain,  ///< the canvas is at least as wide and as high as `reference`
        Cover,    ///< the canvas is at most as wide and as high as `reference`
    };
    Mode mode = Mode::Fixed;
    float factor = 1;
    Vector2 reference{1920, 1080};  ///< wanted size of the canvas, in units
    float match = 0;                ///< for Mode::Match; 0: the same width as `reference`, 1: the same height

    static void Describe(TypeBuilder<CanvasScaling>& type);
    float PixelsPerUnit(Vector2 screen) const;
    friend bool operator==(const CanvasScaling&, const CanvasScaling&) = default;
};
void DescribeType(TypeBuilder<CanvasScaling::Mode>& type);

/// Shows the graphics below its object on the screen, later ones in the hierarchy on top. It keeps the
/// finished triangles and computes them again only after a change. Its rectangle covers the screen, and world
/// positions of the objects below it are pixels. While the canvas is disabled, nothing below it is shown.
///
/// A canvas below another canvas is drawn as a part of the outer canvas. If `sortsItself` is set, it has its
/// own triangles and its own Order() instead.
class Canvas : public CanvasPart {
public:
    Canvas() : CanvasPart(Role::Canvas) {}
    static void Describe(TypeBuilder<Canvas>& type);

    /// The canvas that draws the graphics of this object. It may be disabled. Null if there is no canvas on
    /// the object or above it.
    static Canvas* Around(const SceneObject& object);

    int Order() const { return order; }  ///< canvases with a higher order are drawn on top
    void SetOrder(int value);
    const CanvasScaling& Scaling() const { return scaling; }
    void SetScaling(const CanvasScaling& value);
    float PixelsPerUnit() const;  ///< determined by the scaling of the outermost canvas

    /// The topmost graphic of this canvas that feels touches and covers this pixel of the screen, or null.
    Graphic* GraphicAt(Vector2 pixel);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasPart;
    friend class Canvases;

    /// Settings that graphics inherit from an ElementGroup or a ClipArea on their object or above it, or from
    /// a graphic above them that tints everything inside.
    struct Surroundings {
        Ref<ElementGroup> group = {};
        Ref<ClipArea> clipArea = {};
        Ref<Graphic> tinting = {};
        /// Index in Canvas::surroundings of the entry for the objects above. Its settings are combined with
        /// those of this entry.
        uint32_t outer = 0;
        float alpha = 1;
        bool blocksTouches = true;
        Color tint = {};
        CanvasClip clip = {};
    };
    struct Item {
        Ref<Graphic> graphic;
        uint32_t surroundings;  ///< index in Canvas::surroundings
    };

    bool HasOwnPicture() const { return sortsItself || isOutermost; }
    void Rank();
    void Fit();

    void CollectParts();
    void Collect(SceneObject& object, uint32_t around);
    void ArrangeStacks();
    uint32_t Surround(ElementGroup* group, ClipArea* clipArea, uint32_t outer);
    Graphic* ShownGraphicAt(Vector2 pixel);  ///< like GraphicAt(), but doesn't update the canvas first
    void RenewSurroundings();
    void Renew();

    int order = 0;
    bool sortsItself = false;
    CanvasScaling scaling;

    std::shared_ptr<CanvasChanges> changes = std::make_shared<CanvasChanges>();
    std::vector<Item> items;                 ///< back to front
    std::vector<Ref<Stack>> stacks;          ///< outer stacks first
    std::vector<Surroundings> surroundings;  ///< outer entries first
    std::vector<CanvasPart*> found;          ///< scratch memory of Collect()
    DrawList drawList;                       ///< the finished triangles

    // Set by Rank(), which is called after parts have been added, removed or reordered
    std::vector<int> rank;  ///< sort key: `order`, then the scene and the place in the hierarchy
    bool isOutermost = true, isHidden = false, feelsTouches = false;

    /// The object's PoseVersion() after the last Fit(). If it has changed since, other code has moved the
    /// object, and Fit() is called again.
    uint32_t fittedPose = 0;
};

}  // namespace platform
