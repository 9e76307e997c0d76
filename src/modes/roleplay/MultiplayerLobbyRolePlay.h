#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Component.h"
#include "modes/roleplay/PlayersPropertie.h"

namespace engine {
struct RoomEvent;
}

namespace game::TarnwickOnline {

// Makes sure that no two players of a role-play city own the same plot. Before a match each device tells the others
// what its player owns, as the maker's servers have stored it. It is called by the MultiplayerLobbyManager on the same
// object.
class MultiplayerLobbyRolePlay : public Component {
public:
    static constexpr const char* RolePlayPlotConflictPopupMessage = "Two players having the same plot is not allowed!";

    static bool IsRolePlayMap(std::string_view mapId);

    // --- What the player on this device owns ---
    bool IsLoaded() const { return _rolePlayPlayerPropertiesLoaded; }
    Routine EnsureRolePlayPlayerPropertiesLoaded();           // asks the servers once in each visit to the lobby
    int PlotArea() const { return _cachedRolePlayPlotArea; }  // -1: none
    // Tells the room what the player owns, if it plays the city. `plotAreaReportId` is the number of the host's
    // question, or -1 when the match begins: only then the room's lists get his houses and plot.
    Routine PrepareRolePlayPlayerProperties(std::string targetMapId, int plotAreaReportId);

    // Name of the public room in which the player has his plot; empty if he owns none.
    std::string OwnerRoomName(const std::string& mapId) const;
    static std::string SanitizeRoomNamePart(std::string value);   // letters, digits and _
    static std::string BuildStableRoomHash(std::string_view id);  // the same on every device: FNV-1a, 16 digits
    // Whether somebody else has the player's plot in a room with these properties.
    bool HasConflict(const std::string& mapId, const engine::ValueTable& roomProperties) const;

    // On the host's device: asks all players for their plots, and starts the match if no two have the same one.
    // Otherwise all but one of those players have to leave.
    Routine TryStartRolePlayGameAfterPlotAreaValidation(std::string mapId);

    static std::vector<PlayersPropertie> DeserializeRolePlayPlayerProperties(const std::string& json);
    static int DeserializeRolePlayPlotArea(const std::string& json);

    void Wake() override;

private:
    void OnAskedForPlotArea(const engine::RoomEvent& event);
    void OnPlotAreaConflict(const engine::RoomEvent& event);
    Routine LoadRolePlayPlotArea();
    std::vector<int> GetCachedRolePlayPlotIds() const;
    bool HaveAllPlayersReportedRolePlayPlotAreas(int requestId) const;
    std::vector<int> GetRolePlayPlotAreaConflictPlayers() const;  // numbers of those who have to leave

    bool _rolePlayPlayerPropertiesLoaded = false;
    std::vector<PlayersPropertie> _cachedRolePlayPlayerProperties;
    int _cachedRolePlayPlotArea = -1;
    bool _rolePlayStartValidationInProgress = false;
    int _rolePlayPlotAreaValidationRequestId = 0;
};

}  // namespace game::TarnwickOnline
