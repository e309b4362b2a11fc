/*
 * Turns the insets of a safe area into offsets that push a rectangle out past its parent's edges.
 * The window overload finds the fit, and the other one applies it.
 */
#include "sdk/ui/SafeAreaStretch.h"

#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ui/Hierarchy.h"
#include "sdk/ui/SafeArea.h"

namespace Veltrane::UI {

void SafeAreaStretch::Describe(TypeBuilder<SafeAreaStretch>& type) {
    type.Field<&SafeAreaStretch::alwaysAddSmallPadding>()
        .Field<&SafeAreaStretch::smallPadding>()
        .Field<&SafeAreaStretch::stretchToTheRight>()
        .Field<&SafeAreaStretch::stretchToTheLeft>()
        .Field<&SafeAreaStretch::stretchToTheTop>()
        .Field<&SafeAreaStretch::stretchToTheBottom>();
}

void SafeAreaStretch::Apply(const Window& window) {
    // Keeps its zero insets if the window has no hierarchy or the hierarchy isn't shrunk. Then
    // only the small padding remains.
    SafeAreaFit fit;
    auto hierarchy = window.ParentHierarchy();
    if (hierarchy && hierarchy->IsShrankToSafeArea()) {
        fit = CalculateSafeArea(window.alternativeCanvas, hierarchy->Config());
    }
    Apply(fit);
}

void SafeAreaStretch::Apply(const SafeAreaFit& fit) {
    auto padding = alwaysAddSmallPadding ? smallPadding : 0;
    // A side that doesn't stretch gets no padding either, and stays on the parent's edge.
    auto reach = [&](bool stretches, float inset) { return stretches ? inset + padding : 0; };
    auto& rectangle = Rectangle::Of(Owner());
    rectangle.SetMirroring(false, true);
    rectangle.SetAnchors({0, 0}, {1, 1});
    // Outward is negative at the left and bottom, positive at the right and top. A left inset of
    // 44 with padding 2 gives -46.
    rectangle.SetOffsets(
        {-reach(stretchToTheLeft, fit.horizontal.x), -reach(stretchToTheBottom, fit.vertical.y)},
        {reach(stretchToTheRight, fit.horizontal.y), reach(stretchToTheTop, fit.vertical.x)});
}

void RegisterSafeAreaStretch(TypeRegistry& types) {
    AddComponent<SafeAreaStretch>(types, "Veltrane.UI.SafeAreaStretch");
}

}  // namespace Veltrane::UI
