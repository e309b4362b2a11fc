/*
 * Lets a routine poll a scene operation. Each check of the Until condition runs KeepWaiting(),
 * which first publishes the progress and then asks whether the operation is done.
 */
#include "sdk/util/OperationWait.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

bool IsRoughlyEqual(float a, float b) {
    constexpr float Share = 1e-6f;
    // Keeps the threshold above zero, so that two zeros count as equal under the strict
    // comparison.
    constexpr float Least = 8 * std::numeric_limits<float>::denorm_min();
    return std::abs(b - a) < std::max(Share * std::max(std::abs(a), std::abs(b)), Least);
}

SceneHandle FindScene(const std::string& name) {
    for (auto& scene : World::Current().Scenes()) {
        if (scene->Name() == name) return scene;
    }
    return nullptr;
}

}  // namespace

OperationWait::OperationWait(Operation operation) : asyncOperation(std::move(operation)) {
    if (!asyncOperation) Log::Error("OperationWait needs a scene operation to be passed to its constructor.");
}

bool OperationWait::KeepWaiting() {
    if (!asyncOperation) {
        Log::Error("OperationWait has no scene operation to wait for.");
        return false;
    }
    // Comes before the check for the end, so that the last progress is still raised when the
    // operation is already done.
    UpdateProgress();
    return !asyncOperation->IsDone();
}

void OperationWait::UpdateProgress() {
    auto progress = Progress();
    // lastCheckedProgress starts at 0, so listeners hear nothing until the progress has moved away
    // from 0.
    if (IsRoughlyEqual(progress, lastCheckedProgress)) return;
    lastCheckedProgress = progress;
    ProgressChangedTo.Raise(progress);
}

WaitForSceneUnload::WaitForSceneUnload(const std::string& sceneName)
    : OperationWait(World::Current().Unload(FindScene(sceneName))) {}

}  // namespace Veltrane
