#pragma once

#include "sdk/ui/CoverPage.h"

using Veltrane::UI::CoverPage;
