#pragma once

#include <string>

namespace platform {

/// The calls that led to the last exception of this thread, innermost first, a line each: module and address,
/// which addr2line turns into a place in a source.
std::string TraceOfLastThrow();

}  // namespace platform
