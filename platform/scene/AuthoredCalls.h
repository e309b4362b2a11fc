#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// A list of calls that is set up in a scene file, for example what a button does when it is clicked:
///
///     "clicked": [ { "target": "/Menu/Door", "component": "Game.Door", "call": "Open", "argument": 2.5 } ]
///
/// or { "class": "Game.Commands", "call": "Save" } for a static method of a registered class. Several
/// arguments stand in a list: "arguments": [ 2.5, "slowly" ].
///
/// "call" names a method that the component registers in its Describe(), or is "SetActive" for the target
/// object. If the file gives no arguments, the method may take the value that is passed to Run().
class AuthoredCalls {
public:
    static constexpr std::string_view SetActive = "SetActive";

    struct Call {
        static void Describe(TypeBuilder<Call>& type);
        Ref<SceneObject> target;
        Ref<Component> component;  ///< null for "SetActive" and for static methods
        std::string operation;
        std::vector<Value> arguments;
        std::string className = {};  ///< the class of a static method; otherwise empty
    };
    static void Describe(TypeBuilder<AuthoredCalls>& type);
    std::vector<Call> calls;

    /// Runs the calls in order. Those without arguments of their own get `carried`, for example a slider's
    /// value. A call whose target is destroyed or has no such operation is logged and skipped.
    void Run(const Value& carried = {}) const;
};

}  // namespace platform
