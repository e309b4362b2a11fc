#include "platform/render/Sky.h"

namespace platform {

void Sky::Describe(TypeBuilder<Sky>& type) {
    type.Field("top", &Sky::top).Field("horizon", &Sky::horizon).Field("fog", &Sky::fog);
}

}  // namespace platform
