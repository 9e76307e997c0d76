#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/ui/ScrollView.h"
#include "online/lobby/MultiplayerWindowModuleCore.h"
#include "online/lobby/ServerRoomInfo.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

class MultiplayerWindowServerItem;

// The page with the list of rooms. There may be thousands, so that only those in sight have a row. A row stays with its
// room, and none moves while a finger rests on the list.
class MultiplayerWindowModule_Servers : public MultiplayerWindowModuleCore {
public:
    static constexpr float RowStep = 88;  // canvas units from one row to the next

    Ref<ScrollView> _list;
    Ref<CanvasRect> _itemsRoot;  // contents of _list
    Ref<GameObject> _emptyHint;
    std::vector<Color> _serverItemsColors;  // backgrounds of the rows: the first two alternate

    std::vector<ServerRoomInfo> CurrentRooms;  // all rooms of the last update, also those that are not shown

    void Show() override;
    void RedrawServersList(const std::vector<ServerRoomInfo>& rooms);
    void ClearServersList() { RedrawServersList({}); }

    void SelectServer(const ServerRoomInfo& room);  // called when the player taps the room
    void ForceSelectServer(const ServerRoomInfo& room, AnalticsManager::MultGameStartWay way);

    void LateUpdate() override;

private:
    using Row = Ref<MultiplayerWindowServerItem>;

    bool IsTouched() const;
    void ArrangeRows();
    Row NewRow();

    std::vector<int> shown;           // indices in CurrentRooms of the rooms that are listed
    std::map<std::string, Row> rows;  // by the names of the rooms
    std::vector<Row> spareRows;
    bool isStale = false;
    float shownFrom = -1;  // scroll position at which the rows were last arranged
};

}  // namespace game::TarnwickOnline
