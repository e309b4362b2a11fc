#pragma once

#include <string>

namespace platform {

/// The call stack of the last exception that was thrown on this thread, innermost call first. Each line has a
/// module and an address; addr2line finds the place in the source code for them.
std::string TraceOfLastThrow();

}  // namespace platform
