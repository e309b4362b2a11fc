#pragma once

#include <cstdint>
#include <optional>

#include "platform/core/Task.h"
#include "sdk/data/DataOperationResult.h"

namespace Veltrane::Data {

/// Prevents a write that took long to serialize from replacing a newer one. Such an overtaken write is left
/// out, and reports the result of the newest write. No data is lost by this, because each write contains
/// everything that earlier writes contained.
class WriteOrder {
public:
    uint64_t Begin() { return ++last; }  ///< returns the number of the new write
    bool IsOvertaken(uint64_t write) const { return write < newest; }
    Task<DataOperationResult> Newest() const { return result ? *result : Dropped(); }

    /// Call this when a write is passed to the data provider. `task` is the provider's task.
    Task<DataOperationResult> Write(uint64_t write, Task<DataOperationResult> task) {
        newest = write;
        result = task;
        return task;
    }
    /// Call this when the data is deleted. IsOvertaken() is then true for all writes that have begun, so that
    /// they don't store the deleted data again.
    void Clear() {
        newest = ++last;
        result.reset();
    }

private:
    static Task<DataOperationResult> Dropped() {
        co_return DataOperationResult::Failure(DataErrorCodes::CannotSaveData,
                                               "The data was deleted before it was saved.");
    }

    uint64_t last = 0, newest = 0;
    std::optional<Task<DataOperationResult>> result;  ///< result of the newest write; null after Clear()
};

}  // namespace Veltrane::Data
