/*
 * Declares the one call that registers all render types listed in RegisterTypes.cpp.
 */
#pragma once

namespace platform {

class TypeRegistry;

void RegisterRenderTypes(TypeRegistry& types);

}  // namespace platform
