#pragma once

#include "platform/scene/SceneObject.h"
#include "sdk/util/ExtensionMethods.h"

namespace Veltrane::UI {

class UiUtils {
public:
    /// The nearest one above the component's own object.
    template <class T>
    static T* GetComponentInParentExcludingSelf(const Component& component) {
        auto parent = component.Owner().Parent();
        return parent ? parent->FindUpward<T>() : nullptr;
    }

    /// Does nothing when the list lacks one of them.
    template <class List>
    static void Swap(List& list, int indexA, int indexB) {
        Veltrane::Swap(list, indexA, indexB);
    }
};

}  // namespace Veltrane::UI
