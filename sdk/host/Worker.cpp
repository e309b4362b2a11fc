#include "sdk/host/Worker.h"

#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

namespace Veltrane::Work {

void WorkerBase::StartProcessing(Routine (*process)(WorkerBase&)) {
    if (processing.IsRunning() || !Core::BehaviourHost) return;
    processing = process(*this);
    Core::BehaviourHost->StartRoutine(processing);
}

void WorkerBase::ExecuteLogged(Task& task) {
    try {
        task.Execute();
    } catch (const std::exception& error) {
        Log::Error(std::string("Error in a task: ") + error.what());
        task.Fail();
    }
}

void WorkerBase::LogRegisteredTwice() { Log::Error("Task already registered!"); }

}  // namespace Veltrane::Work
