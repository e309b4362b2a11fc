/*
 * Declares the function that adds this folder's component types to a registry.
 */
#pragma once

namespace platform {

class TypeRegistry;

void RegisterElementTypes(TypeRegistry& types);

}  // namespace platform
