#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// The name of a class as it stands in the source, without its namespaces.
std::string ShortTypeName(const std::type_info& type);

}  // namespace engine
