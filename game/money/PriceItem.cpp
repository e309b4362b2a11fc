#include "game/money/PriceItem.h"

#include "platform/core/TypeRegistry.h"

namespace Game {

void DescribeType(TypeBuilder<PriceType>& type) {
    type.Row("None", PriceType::None)
        .Row("Money", PriceType::Money)
        .Row("RedDiamonds", PriceType::RedDiamonds);
}

void PriceItem::Describe(TypeBuilder<PriceItem>& type) {
    type.Field<&PriceItem::priceType>().Field<&PriceItem::amount>();
}

void RegisterPriceItem(TypeRegistry& types) {
    types.Add<PriceType>("Game.PriceType");
    types.Add<PriceItem>("Game.PriceItem");
}

}  // namespace Game
