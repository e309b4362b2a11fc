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

/// How many pixels a canvas's unit measures.
struct CanvasScaling {
    enum class Mode {
        Fixed,  ///< always `factor`
        Match,  ///< the screen's width or height measures what the reference's does, or something in between
        Contain,  ///< the whole reference has room: the canvas is as large or larger
        Cover,    ///< the canvas is as large as the reference or smaller
    };
    Mode mode = Mode::Fixed;
    float factor = 1;
    Vector2 reference{1920, 1080};
    float match = 0;  ///< 0: the width, 1: the height

    static void Describe(TypeBuilder<CanvasScaling>& type);
    float PixelsPerUnit(Vector2 screen) const;
    friend bool operator==(const CanvasScaling&, const CanvasScaling&) = default;
};
void DescribeType(TypeBuilder<CanvasScaling::Mode>& type);

/// Shows the graphics below its object on the screen, later ones in the hierarchy on top. It keeps the
/// finished picture and renews it only after a change. Its rectangle is the screen, so that positions in the
/// world are pixels. While it is disabled, nothing below it is shown.
///
/// A canvas below another one is a part of that one, unless it sorts itself: then it has a picture of its
/// own.
class Canvas : public CanvasPart {
public:
    Canvas() : CanvasPart(Role::Canvas) {}
    static void Describe(TypeBuilder<Canvas>& type);

    /// The one that shows the object's graphics, active or not; none outside of canvases.
    static Canvas* Around(const SceneObject& object);

    int Order() const { return order; }
    void SetOrder(int value);
    const CanvasScaling& Scaling() const { return scaling; }
    void SetScaling(const CanvasScaling& value);
    float PixelsPerUnit() const;  ///< of the outermost canvas

    Graphic* GraphicAt(Vector2 pixel);  ///< the topmost on this canvas that feels touches

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasPart;
    friend class Canvases;

    /// What holds for the graphics on and below an object with a group or a clipping area, or below one whose
    /// tint reaches them.
    struct Surroundings {
        Ref<ElementGroup> group = {};
        Ref<ClipArea> clipArea = {};
        Ref<Graphic> tinting = {};
        uint32_t outer = 0;
        float alpha = 1;
        bool blocksTouches = true;
        Color tint = {};
        CanvasClip clip = {};
    };
    struct Item {
        Ref<Graphic> graphic;
        uint32_t surroundings;
    };

    bool HasOwnPicture() const { return sortsItself || isOutermost; }
    void Rank();
    void Fit();

    void CollectParts();
    void Collect(SceneObject& object, uint32_t around);
    void ArrangeStacks();
    uint32_t Surround(ElementGroup* group, ClipArea* clipArea, uint32_t outer);
    Graphic* ShownGraphicAt(Vector2 pixel);  ///< as it was at the last update
    void RenewSurroundings();
    void Renew();

    int order = 0;
    bool sortsItself = false;
    CanvasScaling scaling;

    std::shared_ptr<CanvasChanges> changes = std::make_shared<CanvasChanges>();
    std::vector<Item> items;                 ///< back to front
    std::vector<Ref<Stack>> stacks;          ///< outer ones first
    std::vector<Surroundings> surroundings;  ///< outer ones first
    std::vector<CanvasPart*> found;          ///< scratch memory of Collect()
    DrawList picture;

    // Found out whenever parts have come or gone
    std::vector<int> rank;  ///< its order, then its place in the hierarchy
    bool isOutermost = true, isHidden = false, feelsTouches = false;

    uint32_t fittedPose = 0;
};

}  // namespace platform
