#pragma once

#include <string_view>
#include <typeinfo>
#include <vector>

namespace platform {

class Type;

// Which of the program's C++ types have a Type, whether registered or not. Any thread may ask.

void RememberCppType(const Type& type);
/// Finds the Type of an object by what it really is; the fallback when that was never made a Type.
const Type& TypeByCppType(const std::type_info& cppType, const Type& fallback);

/// Lists, arrays, maps and nullables are found by name without being registered.
void RememberContainer(const Type& type);
/// Several C++ types may have the same name: returns the one with most elements that can be null.
const Type* FindContainer(std::string_view fullName);
/// To be called after each registration: the names of containers consist of those of other types.
void ForgetContainerNames();
std::vector<const Type*> AllContainers();

/// Called before main() for each class that describes fields.
void RememberFieldsOf(const std::type_info& cppType);
bool DescribesFields(const std::type_info& cppType);

}  // namespace platform
