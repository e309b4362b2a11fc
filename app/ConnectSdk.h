#pragma once

namespace platform {
class App;
}

/// Tells the SDK its types and the configuration that the program was built with. It starts when somebody
/// first uses it, at the latest when the first scene is there. The services for vendors come along only when
/// there are any, see Vendors.
void ConnectSdk(platform::App& app);
