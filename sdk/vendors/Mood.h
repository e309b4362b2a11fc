#pragma once

namespace Veltrane {

/// How the simulated vendors behave.
enum class Mood {
    Usual,
    Slow,       ///< take half a minute for each answer
    Failing,    ///< do nothing of what they are asked for, and say so
    Silent,     ///< never answer
    Forgetful,  ///< show advertisements and never say that they were closed
};

}  // namespace Veltrane
