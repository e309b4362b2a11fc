/*
 * Makes PictureView known to the type registry, with the fields listed here. The component has no
 * behaviour of its own: SceneryPart lists it in Scenery while it is enabled.
 */
#include "platform/render/PictureView.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void PictureView::Describe(TypeBuilder<PictureView>& type) {
    type.Field<&PictureView::picture>()
        .Field<&PictureView::color>()
        .Field<&PictureView::size>()
        .Field<&PictureView::filled>()
        .Field<&PictureView::restColor>()
        .Field<&PictureView::facesCamera>()
        .Field<&PictureView::largest>()
        .Field<&PictureView::isLamplight>()
        .Field<&PictureView::replacesShadow>();
}

void RegisterPictureView(TypeRegistry& types) { AddComponent<PictureView>(types, "Platform.PictureView"); }

}  // namespace platform
