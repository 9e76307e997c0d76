#pragma once

#include <string>

#include "content/SaveRecords.h"

// Rows of the server's table of shared saves. Members, their order and spelling are those of the server.
namespace game::Veltro::Server::API {

// A row to upload.
struct ContentUploadInfoPreset {
    std::string user_id, name, creator;
    std::string data;  // the content of the save's file
    std::string icon;  // address of the save's picture
    bool moderated = false;
    int content_type = 0;  // a ServerSaveTypes

    RECORD_FIELDS(user_id, name, creator, data, icon, moderated, content_type)
};

// A row as the server returns it.
struct ContentInfoPreset {
    int64_t id = 0;
    std::string user_id, name, creator, icon, data;
    int downloads = 0;
    std::string upload_time;
    bool moderated = false;
    int content_type = 0;

    SaveData loadedData;  // made from `data` by DeserializeData

    // Returns false if `data` is no save.
    bool DeserializeData();

    RECORD_FIELDS(id, user_id, name, creator, icon, data, downloads, upload_time, moderated, content_type)
};

}  // namespace game::Veltro::Server::API
