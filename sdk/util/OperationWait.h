#pragma once

#include <memory>
#include <string>

#include "platform/core/Routine.h"
#include "platform/core/Signal.h"
#include "platform/scene/World.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Lets a routine wait for a scene operation while others can watch its progress:
///
///     WaitForSceneLoad city("City", LoadMode::Additive);
///     city.ProgressChangedTo.Add([&](float progress) { bar.Show(progress); });
///     co_yield city;
class OperationWait {
public:
    using Operation = std::shared_ptr<SceneOperation>;

    OperationWait(const OperationWait&) = delete;
    OperationWait& operator=(const OperationWait&) = delete;
    virtual ~OperationWait() = default;

    float Progress() const { return asyncOperation ? asyncOperation->Progress() : 0; }  ///< 0 to 1
    Signal<float> ProgressChangedTo;  ///< raised only while a routine waits for this object

    operator Until() {
        return Until([this] { return !KeepWaiting(); });
    }

protected:
    explicit OperationWait(Operation operation);  ///< if null, logs an error, and the wait ends at once
    virtual void UpdateProgress();

private:
    bool KeepWaiting();

    Operation asyncOperation;
    float lastCheckedProgress = 0;
};

class WaitForSceneLoad : public OperationWait {
public:
    explicit WaitForSceneLoad(const std::string& sceneName, LoadMode loadMode = LoadMode::Single)
        : OperationWait(World::Current().Load(sceneName, loadMode)) {}
};

class WaitForSceneUnload : public OperationWait {
public:
    explicit WaitForSceneUnload(const std::string& sceneName);
    explicit WaitForSceneUnload(const SceneHandle& scene) : OperationWait(World::Current().Unload(scene)) {}
};

}  // namespace Veltrane
