#pragma once

#include <functional>
#include <memory>
#include <string>

#include "sdk/log/Namespaces.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane::UI {

enum class KeyboardType : int32_t {
    Default = 0,
    ASCIICapable = 1,
    NumbersAndPunctuation = 2,
    NumberPad = 4,
    EmailAddress = 7
};
void DescribeType(platform::TypeBuilder<KeyboardType>& type);

/// The on-screen keyboard of a phone. It has its own copy of the text, which an InputField reads in each
/// frame.
class ScreenKeyboard {
public:
    struct Options {
        std::string text;
        KeyboardType type = KeyboardType::Default;
        bool corrects = false, isMultiLine = false, isSecret = false, hidesInputLine = false;
    };
    /// Shows the keyboard until the returned object is destroyed. This function is empty if the platform has
    /// no on-screen keyboard.
    static inline std::function<std::unique_ptr<ScreenKeyboard>(const Options&)> Open;

    virtual ~ScreenKeyboard() = default;
    virtual std::string Text() const = 0;
    virtual void SetText(const std::string& text) = 0;
    virtual bool IsActive() const = 0;
    virtual void SetActive(bool isActive) = 0;
    virtual bool IsDone() const = 0;
    virtual bool WasCanceled() const = 0;
};

}  // namespace Veltrane::UI
