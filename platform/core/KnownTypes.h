#pragma once

#include <string_view>
#include <typeinfo>
#include <vector>

namespace platform {

class Type;

// Tables of all Type objects, including those that aren't in the TypeRegistry. Any thread may use them.

void RememberCppType(const Type& type);
/// Returns the Type of a C++ class, or `fallback` if the class has none. Pass `typeid(object)` to get the
/// type of the object's actual class, which may be derived from the declared one.
const Type& TypeByCppType(const std::type_info& cppType, const Type& fallback);

/// Makes a list, array, map or nullable type known to FindContainer(), because such types are never
/// registered.
void RememberContainer(const Type& type);
/// Finds a container type by its name in stored data; null if there is none. If several C++ types have that
/// name, returns the one with the most elements that can be null, because stored elements may be null.
const Type* FindContainer(std::string_view fullName);
/// Call this after registering a type: the registration changes the names of all containers that have
/// elements of that type.
void ForgetContainerNames();
std::vector<const Type*> AllContainers();

/// Remembers that a class declares stored fields in its Describe(), so that the TypeRegistry can report a
/// base class with fields that was forgotten. A static variable in TypeOf.h calls this before main().
void RememberFieldsOf(const std::type_info& cppType);
bool DescribesFields(const std::type_info& cppType);

}  // namespace platform
