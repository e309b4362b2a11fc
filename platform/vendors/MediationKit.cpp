#include "platform/vendors/MediationKit.h"

#include "platform/core/Text.h"

namespace platform {

std::string MediationKit::Ad::ToString() const {
    return Format("{0} {1} {2} {3}", network, format, instance,
                  revenue ? NumberText(*revenue) : "no revenue");
}

}  // namespace platform
