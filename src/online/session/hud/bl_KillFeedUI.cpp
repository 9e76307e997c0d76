#include "online/session/hud/bl_KillFeedUI.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameData.h"
#include "online/session/match/bl_KillFeed.h"
#include "weapons/WeaponPicture.h"

namespace game::TarnwickOnline {

void bl_KillFeedUI::SetKillFeed(const KillFeed& feed) {
    if (!NetCore::IsOnline() || !KillfeedPrefab) return;
    lines.most = numberOfPooledPrefabs;
    GameObject& line = lines.Take(*KillfeedPrefab, transform);
    line.GetTransform().SetAsFirstSibling();
    line.SetActive(true);
    line.GetComponent<bl_KillFeedUIBinding>()->Init(feed);
}

void bl_KillFeedUIBinding::Init(const KillFeed& feed) {
    Alpha->alpha = 1;
    fadesAt = Time().Now() + feed.TimeToShow;
    using Kind = KillFeed::KillFeedMessageType;
    const bool isKill = feed.messageType == Kind::WeaponKillEvent;
    KilledText->gameObject.SetActive(isKill);
    KillTypeImage->SetActive(isKill && feed.HeadShot);
    WeaponIconImg->gameObject.SetActive(false);
    WeaponText->gameObject.SetActive(feed.messageType == Kind::TeamHighlightMessage);
    WeaponText->SetText(AsTyped(feed.Message));
    KillerText->color = Color::White;
    if (isKill) {
        ShowKill(feed);
    } else if (feed.messageType == Kind::Message) {
        KillerText->SetText(AsTyped(feed.Message));
    } else {
        const bool isAboutMe =
            feed.Killer == Realtime().Me().Nickname() && feed.Message.find("by Enemy") != std::string::npos;
        KillerText->SetText(AsTyped(feed.Killer));
        KillerText->color =
            isAboutMe ? bl_GameData::Instance().highLightColor : bl_Extensions::GetTeamColor(feed.KillerTeam);
    }
}

void bl_KillFeedUIBinding::ShowKill(const KillFeed& feed) {
    const bl_GameData& data = bl_GameData::Instance();
    const auto write = [&](Text& text, const std::string& name, Team team) {
        text.SetText(AsTyped(name));
        text.color = name == Realtime().Me().Nickname() ? data.highLightColor : bl_Extensions::GetTeamColor(team);
    };
    const bool hasSides = feed.KillerTeam == Team::Team1 || feed.KillerTeam == Team::Team2;
    write(*KillerText, feed.Killer, feed.KillerTeam);
    write(*KilledText, feed.Killed, hasSides ? bl_Extensions::OppsositeTeam(feed.KillerTeam) : feed.KillerTeam);

    const auto manager = bl_KillFeed::Instance();
    const bool showsIcons = data.killFeedWeaponShowMode == bl_GameData::KillFeedWeaponShowMode::WeaponIcon;
    const SpriteRef icon = !showsIcons       ? nullptr
                           : feed.GunID >= 0 ? WeaponPicture(data.GetWeapon(feed.GunID).Offline)
                           : manager         ? manager->GetCustomIcon(feed.Message)
                                             : nullptr;
    WeaponIconImg->sprite = icon;
    WeaponIconImg->gameObject.SetActive(bool(icon));
    WeaponText->gameObject.SetActive(!icon);
}

void bl_KillFeedUIBinding::Update() {
    Alpha->alpha = Math::Clamp01(float(fadesAt - Time().Now()) + 1);
    if (Alpha->alpha <= 0) gameObject.SetActive(false);
}

}  // namespace game::TarnwickOnline
