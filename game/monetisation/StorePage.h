#pragma once

#include <string>

#include "game/base/Namespaces.h"

namespace Game {

/// Opens the page of an app in the store. `pattern` is the address, with "%@" in place of the package id. If
/// it is empty, the platform's store is used. Does nothing if `packageId` is empty.
void OpenStorePage(const std::string& packageId, std::string pattern);

}  // namespace Game
