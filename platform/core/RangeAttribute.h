#pragma once

namespace platform {

/// On a number field of a component: between what people may try out.
///
///     type.Field<&Camera::fieldOfView>(RangeAttribute{1, 179})
struct RangeAttribute {
    float lowest = 0, highest = 1;
};

}  // namespace platform
