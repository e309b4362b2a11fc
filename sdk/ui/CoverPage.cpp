#include "sdk/ui/CoverPage.h"

#include "platform/canvas/Canvas.h"
#include "platform/canvas/EventSystem.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Rectangle.h"
#include "platform/canvas/StandardInput.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "sdk/ui/Overlay.h"

namespace Veltrane::UI {

Ref<CoverPage> CoverPage::Open(std::string_view templatePath) {
    Overlay overlay("Cover page", templatePath, Overlay::PageOrder);
    if (!overlay.root) return nullptr;
    // A dark background that reaches the edges of the screen. It hides the game also outside the safe area,
    // and catches touches, so that they don't reach the game.
    auto& canvas = overlay.root->FindBelow<Canvas>(true)->Owner();
    auto backdrop = World::Current().Create("Backdrop", &canvas)->Add<Image>();
    backdrop->SetColor({0.05f, 0.05f, 0.07f});
    Rectangle::Of(backdrop->Owner()).FillParent();
    backdrop->Owner().SetPlaceAmongSiblings(0);

    overlay.root->Add<EventSystem>()->takesOver = true;
    overlay.root->Add<StandardInput>();
    Ref<CoverPage> page = overlay.root->Add<CoverPage>();
    page->content = overlay.content;
    overlay.root->SetActive(true);
    page->time.Take();
    page->silence.Take();
    page->backKey.Take();
    return page;
}

void CoverPage::OnFrame() {
    // With several pages open, only the topmost one gets the key.
    auto isOnTop = Find<EventSystem>() == EventSystem::Current();
    if (isOnTop && platform::Input::Current().WentDown(Key::Back)) BackPressed.Raise();
}

/// Deactivates the page at once, because it is only destroyed at the end of the frame. Until then, its
/// buttons could call handlers whose objects no longer exist.
void CoverPage::Close() {
    LetGo();
    Owner().SetActive(false);
    Owner().Destroy();
}

void CoverPage::LetGo() {
    time.Release();
    silence.Release();
    backKey.Release();
}

}  // namespace Veltrane::UI
