#pragma once

#include "platform/scene/SceneObject.h"
#include "sdk/util/ExtensionMethods.h"

namespace Veltrane::UI {

class UiUtils {
public:
    /// Searches the parents of the component's object for a T. Returns the nearest one, or null.
    template <class T>
    static T* GetComponentInParentExcludingSelf(const Component& component) {
        auto parent = component.Owner().Parent();
        return parent ? parent->FindUpward<T>() : nullptr;
    }

    /// Swaps two elements. Does nothing if an index is out of range.
    template <class List>
    static void Swap(List& list, int indexA, int indexB) {
        Veltrane::Swap(list, indexA, indexB);
    }
};

}  // namespace Veltrane::UI
