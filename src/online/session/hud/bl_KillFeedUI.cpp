#include "online/session/hud/bl_KillFeedUI.h"

#include "core/GameStatus.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/LayoutGroup.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameData.h"
#include "online/session/match/bl_KillFeed.h"
#include "weapons/WeaponPicture.h"

namespace game::TarnwickOnline {

void bl_KillFeedUI::SetKillFeed(const KillFeed& feed) {
    if (!GameStatus::IsOnline() || !KillfeedPrefab) return;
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
        const bool isAboutMe = feed.Killer == Realtime().Me().Nickname() && feed.Message.starts_with("killed by ");
        KillerText->SetText(ShownName(feed.Killer, feed.KillerNumber));
        KillerText->color =
            isAboutMe ? bl_GameData::Instance().highLightColor : bl_Extensions::GetTeamColor(feed.KillerTeam);
    }
    FitWidth();
}

void bl_KillFeedUIBinding::ShowKill(const KillFeed& feed) {
    const bl_GameData& data = bl_GameData::Instance();
    const auto write = [&](Text& text, const std::string& name, int number, Team team) {
        text.SetText(ShownName(name, number));
        text.color = name == Realtime().Me().Nickname() ? data.highLightColor : bl_Extensions::GetTeamColor(team);
    };
    const bool hasSides = feed.KillerTeam == Team::Team1 || feed.KillerTeam == Team::Team2;
    write(*KillerText, feed.Killer, feed.KillerNumber, feed.KillerTeam);
    write(*KilledText, feed.Killed, feed.KilledNumber,
          hasSides ? bl_Extensions::OppsositeTeam(feed.KillerTeam) : feed.KillerTeam);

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

// Makes long names smaller, so that they stay on their strip.
void bl_KillFeedUIBinding::FitWidth() {
    constexpr float usual = 18;  // canvas units
    const auto& row = *GetComponent<HorizontalLayout>();
    float words = 0, others = row.left + row.right - row.spacing;
    for (Transform* part : transform.Children()) {
        if (!part->gameObject.ActiveSelf()) continue;
        others += row.spacing;
        if (auto* word = part->GetComponent<Text>()) {
            word->SetFontSize(usual);
            words += word->PreferredSize(0).x;
        } else {
            others += part->GetComponent<LayoutElement>()->preferredSize.x;
        }
    }
    const float room = GetComponentInParent<bl_KillFeedUI>(true)->GetComponent<CanvasRect>()->Size().x - others;
    for (const auto& word : {KillerText, WeaponText, KilledText})
        if (words > room) word->SetFontSize(usual * room / words);
}

void bl_KillFeedUIBinding::Update() {
    Alpha->alpha = Math::Clamp01(float(fadesAt - Time().Now()) + 1);
    if (Alpha->alpha <= 0) gameObject.SetActive(false);
}

}  // namespace game::TarnwickOnline
