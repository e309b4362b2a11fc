#pragma once

#include <cstdint>
#include <optional>

#include "platform/core/Task.h"
#include "sdk/data/DataOperationResult.h"

namespace Veltrane::Data {

/// Keeps a write that took long to prepare from replacing a newer one. Each newer write holds all that the
/// older ones had, so an overtaken one ends as the newer does.
class WriteOrder {
public:
    uint64_t Begin() { return ++last; }
    bool IsOvertaken(uint64_t write) const { return write < newest; }
    Task<DataOperationResult> Newest() const { return result ? *result : Dropped(); }

    /// To be told when the write goes to the provider.
    Task<DataOperationResult> Write(uint64_t write, Task<DataOperationResult> task) {
        newest = write;
        result = task;
        return task;
    }
    /// Nothing begun so far may be written any more.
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
    std::optional<Task<DataOperationResult>> result;  ///< of the newest; none after a clear
};

}  // namespace Veltrane::Data
