// Builds what lets a match go on: its clock, its modes, votes, and the two teams in team fights.

#include "core/FixedViews.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "modes/RoomModeRules.h"
#include "modes/arena/TeamBattle.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/bl_Extensions.h"
#include "online/session/level/bl_CameraRay.h"
#include "online/session/match/bl_CaptureOfFlag.h"
#include "online/session/match/bl_FreeForAll.h"
#include "online/session/match/bl_KickVotation.h"
#include "online/session/match/bl_KillFeed.h"
#include "online/session/match/bl_MatchTimeManager.h"
#include "online/session/match/bl_RoomMenu.h"
#include "online/session/match/bl_TeamDeathMatch.h"
#include "scene/Map.h"

namespace game::TarnwickOnline {

namespace {

NetworkView& AddView(GameObject& object, int id) {
    auto& view = object.AddComponent<NetworkView>();
    view.SetId(id);
    return view;
}

// The second team begins as far from the first as the map allows.
Pose SecondBase() {
    const auto room = Map::Instance();
    const auto* map = FindComponent<game::Map>();
    if (!room || !room->Spawner) return {};
    const Vector3 first = room->Spawner->bounds.center;
    Pose farthest{first, room->Spawner->transform.Rotation()};
    if (!map) return farthest;
    for (const auto& point : map->PlayerSpawnPoints())
        if (Vector3::Distance(point->Position(), first) > Vector3::Distance(farthest.position, first))
            farthest = {point->Position(), point->Rotation()};
    return farthest;
}

void AddTeams() {
    GameObject& object = GameObject::Create("Teams Manager");
    NetworkView& view = AddView(object, FixedView::Teams);
    auto& battle = object.AddComponent<TeamBattle>();
    view.observed = {battle};
    const Pose base = SecondBase();
    GameObject& area = object.AddChild("Delta Spawn Area");
    area.GetTransform().SetPose(base.position, base.rotation);
    battle._deltaTeam.Spawner = area.AddComponent<SpawnArea>();
    battle._deltaTeam.Spawner->bounds = {base.position + Vector3::Up, {7, 1, 7}};
}

Ref<bl_FlagPoint> AddFlag(GameObject& content, Team team, Vector3 place) {
    GameObject& object = content.AddChild("Flag");
    object.GetTransform().SetPosition(place);
    ModelOptions options;
    options.colors["main"] = bl_Extensions::GetTeamColor(team);
    BuildModel("flag", object, options);
    auto& touch = object.AddComponent<SphereCollider>();
    touch.SetRadius(1.5f);
    touch.SetCenter(Vector3::Up);
    touch.SetTrigger(true);
    return object.AddComponent<bl_FlagPoint>([&](bl_FlagPoint& flag) { flag.flagTeam = team; });
}

void AddFlags(GameObject& modes) {
    auto& mode = modes.AddComponent<bl_CaptureOfFlag>();
    const auto map = Map::Instance();
    if (bl_RealtimeHelper::GetGameMode() != GameModeSettings::GameMode::CTF || !map || !map->Spawner) return;
    GameObject& content = GameObject::Create("Flags");
    mode.Content = content;
    mode.Team1Flag = AddFlag(content, Team::Team1, map->Spawner->bounds.center + Vector3::Down);
    mode.Team2Flag = AddFlag(content, Team::Team2, SecondBase().position);
}

void BuildRounds(Scene&) {
    GameObject& match = GameObject::Create("Match Rounds");
    match.AddComponent<bl_RoomMenu>();
    auto& feed = match.AddComponent<bl_KillFeed>();
    for (const auto& [cause, sign] : {std::pair("Map", "skull"),
                                      {"Explosion", "flame"},
                                      {"Fire", "flame"},
                                      {"Vehicle", "car"},
                                      {"SkinSuperPower", "star"}})
        feed.AddCustomIcon(cause, Glyph(sign));
    match.AddComponent<bl_KickVotation>();
    // The modes come before the clock, as a match may have to wait for players.
    match.AddComponent<bl_FreeForAll>();
    match.AddComponent<bl_TeamDeathMatch>();
    AddFlags(match);
    match.AddComponent<bl_CameraRay>();
    GameObject& clock = GameObject::Create("Match Clock");
    AddView(clock, FixedView::Clock).streaming = false;
    clock.AddComponent<bl_MatchTimeManager>();
    if (IsRoomOf(GameMode::Shooter5x5)) AddTeams();
}

const PlayLayer rounds(405, "Match Rounds", BuildRounds);

}  // namespace

}  // namespace game::TarnwickOnline
