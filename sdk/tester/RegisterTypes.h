/*
 * Declares the single entry point that registers the tester's types.
 */
#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::TesterGUI {

void RegisterTesterTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::TesterGUI
