#include "sdk/ui/PredefinedWindows.h"

#include "sdk/log/Log.h"

namespace Veltrane::UI {

void ActivityWindow::ProcessBackRequest() {
    Log::Info("ActivityWindow is blocking back requests during an activity.");
}

void ActivityWindow::Show(const ShowArgs& args) {
    args->SkipQueue = true;
    ModalWindow::Show(args);
}

}  // namespace Veltrane::UI
