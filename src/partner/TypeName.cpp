/*
 * Makes type names readable: TypeName demangles them through the C++ ABI, and ShortTypeName cuts
 * the namespaces off.
 */
#include "partner/TypeName.h"

#include <cxxabi.h>

namespace KvSystem {

std::string TypeName(const std::type_info& type) {
  int status = 0;
  // The demangler allocates with malloc, hence std::free.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  return status == 0 ? name.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
  std::string name = TypeName(type);
  const size_t arguments = name.find('<');
  // Searching back from the first '<' leaves template arguments alone: "a::B<c::D>" gives
  // "B<c::D>".
  const size_t last = name.rfind("::", arguments);
  return last == std::string::npos ? name : name.substr(last + 2);
}

}  // namespace KvSystem
