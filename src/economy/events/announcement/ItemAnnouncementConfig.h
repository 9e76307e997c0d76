#pragma once

#include <string>
#include <vector>

#include "core/Date.h"
#include "engine/data/Json.h"

namespace game::Logic::AnnouncementEvent {

// Things of the catalogue that are announced before players get them: assets/Configs/ItemAnnouncements.json.
struct ItemAnnouncementConfig {
    struct ItemAnnouncementData {
        std::string Name;
        std::string Id;
        std::vector<std::string> ObjectsIds;  // types of the catalogue
        Common::Date StartDate, EndDate;      // players get the things at EndDate
        std::string Icon;                     // name of a sign, see Glyph

        RECORD_FIELDS(Name, Id, ObjectsIds, StartDate, EndDate, Icon)
    };
    std::string current;  // id of the current announcement
    bool useLocalTime = true;
    std::vector<ItemAnnouncementData> ItemsAnnouncementData;

    RECORD_FIELDS(current, useLocalTime, ItemsAnnouncementData)

    static const ItemAnnouncementConfig& Instance();
    const ItemAnnouncementData* GetData(std::string_view id) const;
};

}  // namespace game::Logic::AnnouncementEvent
