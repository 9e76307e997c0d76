#pragma once

#include <string>
#include <utility>
#include <vector>

// The bytes of a zip archive with these files: name and content. Packs are such archives.
std::string MakeArchive(const std::vector<std::pair<std::string, std::string>>& files);
