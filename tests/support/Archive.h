#pragma once

#include <string>
#include <utility>
#include <vector>

// Returns a zip archive of these files, each a name and its content. Packs are such archives.
std::string MakeArchive(const std::vector<std::pair<std::string, std::string>>& files);
