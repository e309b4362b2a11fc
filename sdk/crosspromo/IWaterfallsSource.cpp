#include "sdk/crosspromo/IWaterfallsSource.h"

#include "platform/core/Text.h"

namespace Veltrane::CrossPromo {

void SelectorData::Describe(TypeBuilder<SelectorData>& type) {
    using Data = SelectorData;
    type.Field<&Data::adUnit>()
        .Field<&Data::defaultPattern>()
        .Field<&Data::payerPatternOn>()
        .Field<&Data::payerPattern>()
        .Field<&Data::ecpmOn>()
        .Field<&Data::ecpmThreshold>()
        .Field<&Data::timeoutMs>()
        .Field<&Data::loopPayerPattern>()
        .Field<&Data::persistData>();
}

std::string SelectorData::ToString() const {
    std::string text;
    if (defaultPattern != InitialDefaultPattern) text += "D: " + defaultPattern + ", ";
    if (payerPattern != InitialPayerPattern) text += "Payer: " + payerPattern + ", ";
    if (ecpmOn) text += Format("eCPM: {0}, ", ecpmThreshold);
    return text + Format("Timeout: {0}, ", timeoutMs);
}

}  // namespace Veltrane::CrossPromo
