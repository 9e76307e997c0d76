#include "support/Archive.h"

#include <gtest/gtest.h>
#include <zip.h>

#include "engine/data/Files.h"
#include "support/TestWorld.h"

std::string MakeArchive(const std::vector<std::pair<std::string, std::string>>& files) {
    TemporaryFolder folder;
    const std::string path = folder.path / "archive.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (auto& [name, content] : files)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
    EXPECT_EQ(zip_close(archive), 0);
    return *engine::Files::Read(path);
}
