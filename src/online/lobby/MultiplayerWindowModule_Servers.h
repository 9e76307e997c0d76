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

// The list of rooms. There may be thousands: only those in sight have a row. A row stays with its room, and none moves
// while a finger is on the list.
class MultiplayerWindowModule_Servers : public MultiplayerWindowModuleCore {
public:
    static constexpr float RowStep = 88;  // canvas units from one row to the next

    Ref<ScrollView> _list;
    Ref<CanvasRect> _itemsRoot;  // its contents
    Ref<GameObject> _emptyHint;
    std::vector<Color> _serverItemsColors;  // the first two, in turn

    std::vector<ServerRoomInfo> CurrentRooms;  // all that were told last, also those that are not shown

    void Show() override;
    void RedrawServersList(const std::vector<ServerRoomInfo>& rooms);
    void ClearServersList() { RedrawServersList({}); }

    void SelectServer(const ServerRoomInfo& room);  // the player has tapped it
    void ForceSelectServer(const ServerRoomInfo& room, AnalticsManager::MultGameStartWay way);

    void LateUpdate() override;

private:
    using Row = Ref<MultiplayerWindowServerItem>;

    bool IsTouched() const;
    void ArrangeRows();
    Row NewRow();

    std::vector<int> shown;           // indices of the rooms that are listed
    std::map<std::string, Row> rows;  // by the names of their rooms
    std::vector<Row> spareRows;
    bool isStale = false;
    float shownFrom = -1;  // where the list was scrolled to
};

}  // namespace game::TarnwickOnline
