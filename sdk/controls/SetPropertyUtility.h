#pragma once

#include "platform/core/Math.h"
#include "platform/core/Ref.h"

namespace Veltrane::UI {

/// Functions that assign a new value. They return true if it differs from the old one.
struct SetPropertyUtility {
    static bool SetColor(platform::Color& current, const platform::Color& newValue) {
        return SetStruct(current, newValue);
    }
    /// Regards two NaN values as equal.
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
