#include "platform/render/SkinnedView.h"

#include "platform/scene/SceneObject.h"

namespace platform {

void SkinnedView::Describe(TypeBuilder<SkinnedView>& type) { type.Field("bones", &SkinnedView::bones); }

}  // namespace platform
