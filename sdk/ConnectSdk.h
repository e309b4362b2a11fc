#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace platform {
class App;
}

namespace Veltrane {

/// Registers the types of the whole SDK, so that it can be used. Call it once after making the application,
/// and register the program's own types afterwards. The SDK starts when something first uses it, at the
/// latest when the first scene has been loaded.
///
/// `configHash` is the MD5 of the shipped configuration, from veltrane_sdk_data in CMake. Services that need
/// the vendors' plug-ins are only registered if a `Vendors` object was made before the application.
void ConnectSdk(platform::App& app, std::string configHash);

}  // namespace Veltrane
