#pragma once

namespace Veltrane {

/// How the simulated vendors behave. The program's option --partner sets it.
enum class VendorBehaviour {
    Usual,
    Slow,       ///< each answer takes 30 seconds
    Failing,    ///< requests fail with an error, and the phone's plug-ins are missing
    Silent,     ///< requests are never answered
    Forgetful,  ///< advertisements are shown, but their end is never reported
};

}  // namespace Veltrane
