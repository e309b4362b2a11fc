#pragma once

namespace platform {

/// A marker for a number field of a component: the range of its slider in the tester overlay. It doesn't
/// limit the field itself. Fields without this marker get a slider from 0 to 1.
///
///     type.Field<&Camera::fieldOfView>(RangeAttribute{1, 179})
struct RangeAttribute {
    float lowest = 0, highest = 1;
};

}  // namespace platform
