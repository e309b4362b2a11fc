#pragma once

#include "sdk/ui/Overlay.h"

using Veltrane::UI::Overlay;
