#pragma once

#include <string>

#include "content/SaveRecords.h"

// The rows of the table in which players share what they saved. Members, order and spelling are those of the server.
namespace game::Veltro::Server::API {

// A row to put in.
struct ContentUploadInfoPreset {
    std::string user_id, name, creator;
    std::string data;  // the save, as in its file
    std::string icon;  // the address of its picture
    bool moderated = false;
    int content_type = 0;  // a ServerSaveTypes

    RECORD_FIELDS(user_id, name, creator, data, icon, moderated, content_type)
};

// A row as it comes back.
struct ContentInfoPreset {
    int64_t id = 0;
    std::string user_id, name, creator, icon, data;
    int downloads = 0;
    std::string upload_time;
    bool moderated = false;
    int content_type = 0;

    SaveData loadedData;  // of `data`

    // False when there is no save in it.
    bool DeserializeData();

    RECORD_FIELDS(id, user_id, name, creator, icon, data, downloads, upload_time, moderated, content_type)
};

}  // namespace game::Veltro::Server::API
