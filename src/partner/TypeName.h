#pragma once
#include <string>
#include <typeinfo>

namespace KvSystem {

/// Names of classes as logs print them.
std::string TypeName(const std::type_info& type);
std::string ShortTypeName(const std::type_info& type);  // without namespaces

}  // namespace KvSystem
