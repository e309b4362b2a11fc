#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/TypeOf.h"

namespace Game {

enum class PriceType : int32_t {
    None = 0,  ///< free
    Money = 1,
    RedDiamonds = 2,
};
void DescribeType(TypeBuilder<PriceType>& type);

struct PriceItem {
    static void Describe(TypeBuilder<PriceItem>& type);
    PriceType priceType = PriceType::None;
    int32_t amount = 0;
};

}  // namespace Game
