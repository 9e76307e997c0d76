#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/ScrollView.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerLobbyMapSelectionItemView.h"

namespace game::TarnwickOnline {

// The row of maps from which the host of a lobby chooses. The others see his choice, and the match is played on it.
class MultiplayerLobbyMapSelector : public Component, public RealtimeListener {
public:
    Ref<GameObject> _mapListRoot;  // hidden while there are no maps to choose from
    Ref<Transform> _contentRoot;
    Ref<ScrollView> _scroll;  // shows a part of the row
    Ref<GameObject> _itemPrefab;
    MultiplayerLobbyMapSelectionVisualConfig _visualConfig;

    // Returns the room's map, or else the one that was chosen last.
    static std::string ResolveSelectedMapId();

    void RefreshAll();
    void TrySelectMap(const std::string& mapId);  // called when a map is tapped; in a room, only the host's tap counts

    void Start() override { RefreshAll(); }
    void OnJoinedRoom() override { RefreshAll(); }
    void OnLeftRoom() override { RefreshAll(); }
    void OnHostSwitched(Player&) override { RefreshAll(); }
    void OnRoomProperties(const ValueTable& changed) override;
    void OnPlayerEntered(Player&) override { FollowRoom(); }
    void OnPlayerLeft(Player&) override { FollowRoom(); }

private:
    void CacheMaps();
    void EnsureRoomMapInitialized();
    void RebuildMapItems();
    void RefreshVisualStates(const std::string& selected);
    Routine ScrollTo(Ref<MultiplayerLobbyMapSelectionItemView> item);
    void FollowRoom();
    bool IsOffered(const std::string& mapId) const;
    std::string DefaultMapId() const;
    void SyncSelectedMapToNetCore(std::string mapId) const;

    std::vector<MapInfoPreset> _cachedMaps;                               // the maps that are offered
    std::vector<Ref<MultiplayerLobbyMapSelectionItemView>> _activeItems;  // one for each cached map, in the same order
    std::string shownMap;                                                 // the map to which the row was last scrolled
    RoutineHandle scrolling;
};

}  // namespace game::TarnwickOnline
