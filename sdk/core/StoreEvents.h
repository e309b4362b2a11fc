#pragma once

// Signatures of handlers for the in-game store's events. Each game implements the store itself.

#include <cstdint>
#include <string>

#include "platform/core/Action.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Store {

using StoreItemEventDelegate = Action<const std::string& /*itemID*/>;
using StoreItemCurrencyEventDelegate =
    Action<const std::string& /*itemID*/, const std::string& /*currencyID*/>;
using StoreCurrencyEventDelegate = Action<const std::string& /*currencyID*/, int64_t /*count*/>;
using StoreCurrencyChangedFromEventDelegate =
    Action<const std::string& /*currencyID*/, int64_t /*count*/, int64_t /*previousCount*/>;

}  // namespace Veltrane::Store
