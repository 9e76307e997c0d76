#include "online/session/KeptByRoom.h"

#include "core/FixedViews.h"
#include "engine/net/RoomRights.h"

namespace game {

namespace {

RoomRights& AllRights() {
    static RoomRights rights{
        .ofHost = {},
        .ofViews = {},
        // Views of the gameplay scene, and those that maps bring along
        .managers = {{1, 999}, {FixedView::Teams, FixedView::Teams}, {FixedView::Soccer, FixedView::SoccerBall}},
        .away = {"IsWatchingAd", "IsSuspended", engine::AsPing("PlayerPing")},
        .removal = {},
    };
    return rights;
}

// Properties that describe a room in every mode, also in the lists of rooms.
const KeptByHost roomProperties{"MapName",    "GameMode",     "IsPrivate",  "Password", "WithBots", "GameStarted",
                                "HostUserId", "HostName",     "InviteCode", "RoomKind", "rTr",      "rGm",
                                "rLn",        "InviteRegion", "rCsn",       "rGpr",     "rG",       "rAt",
                                "rFf",        "rMp",          "rPsw",       "rWb",      "rTs",      "RoomTime"};

}  // namespace

KeptByHost::KeptByHost(std::initializer_list<const char*> properties) {
    auto& all = AllRights().ofHost;
    all.insert(all.end(), properties.begin(), properties.end());
}

KeptByMatch::KeptByMatch(int view, std::initializer_list<const char*> properties) {
    AllRights().ofViews.push_back({view, {properties.begin(), properties.end()}});
}

KeptByOwner::KeptByOwner(const char* owner, const char* nickname) {
    AllRights().ofHost.push_back(engine::OfOwner(owner, nickname));
}

TakesAway::TakesAway(std::initializer_list<const char*> methods) {
    auto& all = AllRights().removal;
    all.insert(all.end(), methods.begin(), methods.end());
}

RoomRights RightsInRooms() { return AllRights(); }

}  // namespace game
