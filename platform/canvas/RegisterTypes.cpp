#include "platform/canvas/RegisterTypes.h"

#include "platform/canvas/Button.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/ClipArea.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Raycaster.h"
#include "platform/canvas/StandardInput.h"
#include "platform/canvas/TextBox.h"

namespace platform {

void RegisterCanvasTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<CanvasScaling::Mode>("Platform.CanvasScaling.Mode");
    types.Add<CanvasScaling>("Platform.CanvasScaling");
    types.Add<Image::Kind>("Platform.Image.Kind");
    types.Add<Image::FillWay>("Platform.Image.FillWay");
    types.Add<Image::Side>("Platform.Image.Side");
    types.Add<TextAlign>("Platform.TextAlign");
    types.Add<TextLevel>("Platform.TextLevel");
    types.Add<FontStyle>("Platform.FontStyle");

    AddComponent<Rectangle>(types, "Platform.Rectangle");
    AddComponent<Canvas>(types, "Platform.Canvas");
    AddComponent<Raycaster>(types, "Platform.Raycaster");
    AddComponent<ElementGroup>(types, "Platform.ElementGroup");
    AddComponent<ClipArea>(types, "Platform.ClipArea");
    AddComponent<Graphic>(types, "Platform.Graphic");
    AddComponent<Image, Graphic>(types, "Platform.Image");
    AddComponent<TextBox, Graphic>(types, "Platform.TextBox");
    AddComponent<Button>(types, "Platform.Button");
    AddComponent<EventSystem>(types, "Platform.EventSystem");
    AddComponent<InputModule>(types, "Platform.InputModule");
    AddComponent<StandardInput, InputModule>(types, "Platform.StandardInput");
}

}  // namespace platform
