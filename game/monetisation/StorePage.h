#pragma once

#include <string>

#include "game/base/Namespaces.h"

namespace Game {

/// Shows an app's page in the store. The pattern has "%@" in the place of the app's package id; empty, it is
/// that of the platform's store. Nothing without an id.
void OpenStorePage(const std::string& packageId, std::string pattern);

}  // namespace Game
