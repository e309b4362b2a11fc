#include "platform/render/PictureView.h"

namespace platform {

void PictureView::Describe(TypeBuilder<PictureView>& type) {
    type.Field("picture", &PictureView::picture)
        .Field("color", &PictureView::color)
        .Field("size", &PictureView::size)
        .Field("facesCamera", &PictureView::facesCamera)
        .Field("replacesShadow", &PictureView::replacesShadow);
}

}  // namespace platform
