#pragma once

#include "platform/core/Math.h"
#include "platform/core/Ref.h"

namespace Veltrane::UI {

/// Changes a setting and tells whether it really became another one.
struct SetPropertyUtility {
    static bool SetColor(platform::Color& current, const platform::Color& newValue) {
        return SetStruct(current, newValue);
    }
    /// Two values that are no numbers are equal.
    template <class T>
    static bool SetStruct(T& current, const T& newValue) {
        if (current == newValue || (!(current == current) && !(newValue == newValue))) return false;
        current = newValue;
        return true;
    }
    template <class T>
    static bool SetClass(platform::Ref<T>& current, T* newValue) {
        if (current.Get() == newValue) return false;
        current = newValue;
        return true;
    }
};

}  // namespace Veltrane::UI
