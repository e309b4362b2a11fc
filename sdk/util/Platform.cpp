/*
 * Reads the build's platform number from a text resource and turns such numbers into names. The
 * number is kept in a static field, where a negative value means that there is nothing to reuse.
 */
#include "sdk/util/Platform.h"

#include "platform/core/Text.h"
#include "platform/resources/Resources.h"

namespace Veltrane {

int Platform::Current() {
    if (current >= 0) return current;
    auto text = Resources::Current().LoadText(PlatformFileResourcePath);
    // Text that isn't an integer gives Unknown, which is 0 and is therefore kept. A missing file
    // gives -2, so the next call looks for it again.
    current = text ? static_cast<int>(ParseInteger(Trim(*text)).value_or(Unknown)) : MissingPlatformFile;
    return current;
}

std::string_view Platform::GetPlatformName(int platform) {
    // The index is the platform's number, so the order must match the constants in the header. No
    // constant has the number 6, and its entry keeps macOS at 7. Windows and WSAPlayer share 5 and
    // thus one name.
    static constexpr std::string_view names[] = {"Unknown",
                                                 "iOS",
                                                 "tvOS",
                                                 "Android",
                                                 "Amazon",
                                                 "WSAPlayer",
                                                 "Unknown",
                                                 "macOS",
                                                 "WindowsStandalone",
                                                 "Linux",
                                                 "WebGL",
                                                 "SamsungTV",
                                                 "Nintendo Switch",
                                                 "Dedicated Server",
                                                 "PS4",
                                                 "PS5",
                                                 "XboxOne",
                                                 "XboxSeries"};
    // Negative numbers such as MissingPlatformFile also end up as "Unknown".
    auto isKnown = platform >= 0 && platform < static_cast<int>(std::size(names));
    return isKnown ? names[platform] : names[Unknown];
}

}  // namespace Veltrane
