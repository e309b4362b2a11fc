#pragma once

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A component that shows one value.
template <class T>
class IContentContainer {
public:
    virtual ~IContentContainer() = default;
    virtual T Content() const = 0;
    virtual void SetContent(const T& content) = 0;
};

/// Tells the new value whenever it changed.
template <class T>
class IContentUpdateNotifier {
public:
    virtual ~IContentUpdateNotifier() = default;
    virtual Signal<const T&>& ValueChanged() = 0;
};

}  // namespace Veltrane
