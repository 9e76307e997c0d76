#include "engine/data/Word.h"

#include "engine/data/Files.h"

namespace engine::detail {

bool IsFile(std::string_view folder, std::string_view name) {
    return Files::Exists(Files::Asset(folder) / (std::string(name) + ".json"));
}

}  // namespace engine::detail
