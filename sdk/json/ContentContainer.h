#pragma once

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A component with a value that code can read and change, for example a slider or an input field.
template <class T>
class IContentContainer {
public:
    virtual ~IContentContainer() = default;
    virtual T Content() const = 0;
    virtual void SetContent(const T& content) = 0;
};

/// An object with a signal that passes the new value after each change.
template <class T>
class IContentUpdateNotifier {
public:
    virtual ~IContentUpdateNotifier() = default;
    virtual Signal<const T&>& ValueChanged() = 0;
};

}  // namespace Veltrane
