#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// Calls that a scene's author set up: what a button or a trigger runs, in order. In a scene file:
///
///     "clicked": [ { "target": "/Menu/Door", "component": "Game.Door", "call": "Open", "argument": 2.5 } ]
///
/// or { "class": "Game.Commands", "call": "Save" } for a static one of a registered class. Several arguments
/// stand in a list: "arguments": [ 2.5, "slowly" ].
///
/// The operation is a described method of the target's component, or "SetActive" of the object itself.
/// Without arguments in the file, and for a raise that carries a value, the method may take that value.
class AuthoredCalls {
public:
    static constexpr std::string_view SetActive = "SetActive";

    struct Call {
        static void Describe(TypeBuilder<Call>& type);
        Ref<SceneObject> target;
        Ref<Component> component;  ///< none: the object itself
        std::string operation;
        std::vector<Value> arguments;
        std::string className = {};  ///< for a static operation, which needs no target
    };
    static void Describe(TypeBuilder<AuthoredCalls>& type);
    std::vector<Call> calls;

    /// A call whose target is gone or has no such operation is logged and skipped.
    void Run(const Value& carried = {}) const;
};

}  // namespace platform
