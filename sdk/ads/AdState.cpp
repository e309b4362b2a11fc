/*
 * Gives AdState values their names for logs and registers the IAdState interface.
 */
#include "sdk/ads/AdState.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements {

std::string_view NameOf(AdState state) {
    // Indexed by the enumerator's value, so the order must match AdState: 3 gives "Ready".
    static constexpr std::string_view Names[] = {
        "PreInitialization", "Preparing", "PrepareFailed", "Ready",    "WillShow", "Showing",
        "ShowFailed",        "Clicked",   "Hidden",        "Finished", "Default"};
    // A negative state becomes a huge size_t, so it gets the empty name, like 11.
    auto row = static_cast<size_t>(state);
    return row < std::size(Names) ? Names[row] : "";
}

void RegisterAdState(TypeRegistry& types) {
    types.AddInterface<IAdState>("Veltrane.Advertisements.IAdState");
}

}  // namespace Veltrane::Advertisements
