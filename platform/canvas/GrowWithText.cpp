#include "platform/canvas/GrowWithText.h"

#include "platform/canvas/TextBox.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

void GrowWithText::Grow() {
    auto text = Find<TextBox>();
    if (!text) return;
    auto& place = text->Place();
    auto size = place.Size();
    place.SetSize({size.x, text->Layout().height + size.y - text->Room().height});
}

void RegisterGrowWithText(TypeRegistry& types) { AddComponent<GrowWithText>(types, "Platform.GrowWithText"); }

}  // namespace platform
