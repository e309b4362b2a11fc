#include "platform/core/ThrowTrace.h"

#include <array>
#include <cstdlib>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <typeinfo>

namespace {

constexpr int MostCalls = 24;
thread_local std::array<void*, MostCalls> calls;
thread_local int callCount = 0;

}  // namespace

/// Replaces the C++ library's function that throws exceptions, to record the call stack. In a catch block it
/// is too late for that.
extern "C" [[noreturn]] void __cxa_throw(void* thrown, void* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, void*, void (*)(void*));
    static auto throwIt = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    callCount = backtrace(calls.data(), MostCalls);
    throwIt(thrown, type, destroy);
    std::abort();
}

namespace platform {

std::string TraceOfLastThrow() {
    auto free = [](char** names) { std::free(static_cast<void*>(names)); };
    std::unique_ptr<char*, decltype(free)> names(backtrace_symbols(calls.data(), callCount), free);
    std::string trace;
    for (int i = 1; names && i < callCount; ++i) {  // 0 is __cxa_throw itself
        if (!trace.empty()) trace += '\n';
        trace += names.get()[i];
    }
    return trace;
}

}  // namespace platform
