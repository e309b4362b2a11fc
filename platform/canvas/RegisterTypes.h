/*
 * Offers one call that enters the canvas types in a registry.
 */
#pragma once

namespace platform {

class TypeRegistry;

void RegisterCanvasTypes(TypeRegistry& types);

}  // namespace platform
