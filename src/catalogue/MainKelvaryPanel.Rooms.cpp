#include <algorithm>

#include "catalogue/MainKelvaryPanel.h"
#include "engine/base/Coroutine.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "modes/roleplay/RolesConfig.h"
#include "online/session/NetCore.h"
#include "online/session/RoomInfo.h"

namespace game {

using TarnwickOnline::NetCore;
using Mode = TarnwickOnline::MultiplayerWindow::GameMode;

namespace {

bool IsPrivateMultiplayerLobbyRoom(const ValueTable& properties) {
    return properties.Get<std::string>("RoomKind") == "PrivateLobby";
}

bool IsStartedMultiplayerLobbyRoom(const ValueTable& properties) {
    const Value* started = properties.Find("GameStarted");
    if (!started) return false;
    if (auto truth = started->To<bool>()) return *truth;
    if (auto number = started->To<int>()) return *number != 0;
    const auto text = started->To<std::string>();
    return text && (*text == "True" || *text == "true");
}

// A private free-build room that was reached from a lobby.
bool IsStartedMultiplayerLobbyKelvaryFallback(const TarnwickOnline::SelectedRoom& selected) {
    const Room* room = Realtime().CurrentRoom();
    if (!room || !selected.IsPrivate || selected.Mode != Mode::KelvaryMod) return false;
    return (selected.Name.empty() || selected.Name == room->Name()) && !room->IsVisible();
}

}  // namespace

void MainKelvaryPanel::ApplyRoleSelected() {
    OnRoleSelected();
    StopRoutine(applyRoleSelectedRoutine);
    applyRoleSelectedRoutine = StartRoutine(ApplyRoleNextFrame());
}

Routine MainKelvaryPanel::ApplyRoleNextFrame() {
    co_await NextFrame();
    OnRoleSelected();
}

void MainKelvaryPanel::OnRoleSelected() {
    if (!RolesConfig::Current()) return;
    for (Chapter& chapter : chapters) FilterRole(chapter);
    HideBlackHoleForRolePlay();
    RefreshBuildingsCategoryVisibility();
    OpenFirstVisibleTab();
}

void MainKelvaryPanel::FilterRole(Chapter& chapter) {
    const RolesConfig::Role& role = *RolesConfig::Current();
    const auto show = [](ChooseButton& button, bool on) {
        button.gameObject.SetActive(on);
        if (on) button.RefreshRpPriceState();
    };
    const auto buttons = ButtonsOf(chapter.chapterType);
    if (IsRoleplayAlwaysVisibleChapter(chapter.chapterType)) {
        SetTabVisible(chapter.chapterType, true);
        for (ChooseButton* button : buttons) show(*button, CanShowChooseButtonForCurrentRole(button));
        return;
    }
    const auto allowed = std::ranges::find(role.chapterTypesForKelvaryPanel, chapter.chapterType,
                                           &RolesConfig::ChaptersAndButtons::chapterType);
    SetTabVisible(chapter.chapterType, allowed != role.chapterTypesForKelvaryPanel.end());
    if (allowed == role.chapterTypesForKelvaryPanel.end()) return;
    if (!allowed->gameObjectTypes.empty())
        for (ChooseButton* button : buttons)
            show(*button, CanShowChooseButtonForCurrentRole(button) &&
                              std::ranges::count(allowed->gameObjectTypes, button->gameObjectType,
                                                 &RolesConfig::GameObjectTypeAndPrice::gameObjectType) > 0);
    if (chapter.chapterType == ChapterType::Syringes && !allowed->syringes.empty())
        for (ChooseButton* button : buttons)
            if (const auto* syringe = button->GetComponent<SyringeButton>())
                button->gameObject.SetActive(!IsHiddenForCurrentRole(button) &&
                                             std::ranges::count(allowed->syringes, syringe->syringe,
                                                                &RolesConfig::SyringeAndPrice::syringe) > 0);
    if (chapter.chapterType != ChapterType::Weapons || allowed->weapons.empty()) return;
    for (ChooseButton* button : buttons) {
        const auto* weapon = button->GetComponent<AlchemyButton>();
        if (!weapon) continue;
        const bool listed =
            std::ranges::count(allowed->weapons, weapon->gunType, &RolesConfig::WeaponAndPrice::weapon) > 0;
        // The item's own list of roles has the last word.
        button->gameObject.SetActive(button->hideOnRoles.empty() ? listed : !IsHiddenForCurrentRole(button));
    }
}

void MainKelvaryPanel::OpenFirstVisibleTab() {
    for (const Chapter& chapter : chapters) {
        if (!chapter.button || !chapter.button->gameObject.ActiveSelf()) continue;
        OpenChapter(chapter.chapterType);
        return;
    }
}

bool MainKelvaryPanel::IsRoleplayAlwaysVisibleChapter(ChapterType type) const {
    if (type == ChapterType::Vehicles || type > ChapterType::Buildings) return false;
    return NetCore::IsOnline() && TarnwickOnline::LastSelectedRoom().Mode == Mode::RolePlay;
}

bool MainKelvaryPanel::CanShowChooseButtonForCurrentRole(const ChooseButton* button) {
    return button && !IsHiddenForCurrentRole(button) && !IsUnavailableDownloadableButton(button);
}

bool MainKelvaryPanel::IsHiddenForCurrentRole(const ChooseButton* button) {
    const RolesConfig::Role* role = RolesConfig::Current();
    return button && role && std::ranges::count(button->hideOnRoles, role->type) > 0;
}

void MainKelvaryPanel::HideBlackHoleForRolePlay() {
    for (const Chapter& chapter : chapters)
        for (ChooseButton* button : ButtonsOf(chapter.chapterType))
            if (const auto* item = button->GetComponent<SyringeButton>(); item && item->syringe == Syringe::BlackHole)
                button->gameObject.SetActive(false);
}

void MainKelvaryPanel::ApplyMultiplayerLobbyTabsRestrictions() {
    if (!IsMultiplayerLobbyGameplay()) return;
    for (const Chapter& chapter : chapters) {
        const bool allowed = MultiplayerLobbyAllowedChapters.contains(chapter.chapterType);
        SetTabVisible(chapter.chapterType, allowed);
        if (!allowed && chapter.content) chapter.content->gameObject.SetActive(false);
    }
    const auto isVisible = [&](ChapterType type) {
        const Chapter* chapter = FindChapter(type);
        return chapter && chapter->button && chapter->button->gameObject.ActiveSelf();
    };
    if (isVisible(CurrentChapter)) return;
    if (isVisible(ChapterType::Enemies))
        OpenChapter(ChapterType::Enemies);
    else
        OpenFirstVisibleTab();
}

bool MainKelvaryPanel::IsMultiplayerLobbyGameplay() const {
    if (!NetCore::IsOnline()) return false;
    const auto isLobby = [](const ValueTable& properties) {
        return IsPrivateMultiplayerLobbyRoom(properties) || IsStartedMultiplayerLobbyRoom(properties);
    };
    const Room* room = Realtime().CurrentRoom();
    const TarnwickOnline::SelectedRoom& selected = TarnwickOnline::LastSelectedRoom();
    return (room && isLobby(room->Properties())) || isLobby(selected.Properties) ||
           IsStartedMultiplayerLobbyKelvaryFallback(selected);
}

}  // namespace game
