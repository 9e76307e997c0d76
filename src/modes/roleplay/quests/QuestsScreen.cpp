#include "modes/roleplay/quests/QuestsScreen.h"

#include "core/Format.h"
#include "core/ModeRules.h"
#include "engine/base/EnumNames.h"
#include "engine/ui/Widgets.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "player/NewQuestion.h"
#include "player/PositionSwitcher.h"

namespace game {

// --- The pop-ups ---

void QuestsScreen::QuestPopUp::SetUp(const QuestPopUpData& data) const {
    questIco->sprite = data.quesstIco;
    questTitleTxt->SetText(data.questName);
    questDescriptionTxt->SetText(data.questDescription);
    if (questRewardTxt) questRewardTxt->SetText(data.reward);
}

void QuestsScreen::QuesstFinishedPopUp::Activate(bool success) const {
    questComplitedPopUp.pivot->SetActive(success);
    questFailedPopUp.pivot->SetActive(!success);
}

// --- Layout ---

void QuestsScreen::Start() { gameObject.SetActive(IsRolePlayRuntime()); }

// Moves the lines of the jobs down while a pop-up is shown.
void QuestsScreen::LateUpdate() {
    if (!placeOfLines) placeOfLines = objectivesTxtsParent->AnchoredPosition();
    const auto isShown = [](const Ref<PositionSwitcher>& panel) {
        const auto* rect = panel->GetComponent<CanvasRect>();
        return panel->gameObject.ActiveSelf() && rect->AnchoredPosition() != panel->closedPos;
    };
    const bool covered = isShown(suggestQuestPopUp.positionSwitcher) || isShown(questFinishedPopUp.positionSwitcher);
    objectivesTxtsParent->SetAnchoredPosition(*placeOfLines + Vector2(0, covered ? -popUpHeight : 0));
}

bool QuestsScreen::IsRolePlayRuntime() { return ModeRules::Current().HasRoles(); }

void QuestsScreen::EnsureActiveForSuggestion() {
    if (IsRolePlayRuntime()) gameObject.SetActive(true);
}

std::string QuestsScreen::GetRoomModeLog() {
    const auto core = TarnwickOnline::NetCore::Instance();
    return core ? std::string(NameOf(TarnwickOnline::NetCore::LastSelectedRoom().Mode)) : "NetCore null";
}

std::string QuestsScreen::GetFirstInactiveParentName() const {
    for (const GameObject* object = &gameObject; object; object = object->Parent())
        if (!object->ActiveSelf()) return object->name;
    return "none";
}

// --- An offer ---

void QuestsScreen::SuggestQuest(const QuestsConfig::QuestData& data) {
    EnsureActiveForSuggestion();
    confirmBtnTween.Kill();
    isQuestSuggesting = true;
    const QuestManager* manager = QuestManager::Instance();
    const int reward = manager ? manager->CurrentReward() : 0;
    suggestQuestPopUp.popUp.SetUp({data.questIco, data.questName, data.description, std::to_string(reward)});
    suggestQuestPopUp.confirmBtnFill->fillAmount = 1;
    suggestQuestPopUp.positionSwitcher->Switch(true, [this] { CountDown(); });
    // OnEnable of the question is not called if this offer takes the place of another one.
    if (auto* question = suggestQuestPopUp.popUp.pivot->GetComponent<NewQuestion>()) question->AskAnew();
}

void QuestsScreen::CountDown() {
    if (!isQuestSuggesting) return;
    confirmBtnTween = Tweens::Fill(*suggestQuestPopUp.confirmBtnFill, 0, confirmBtnFillDownTime)
                          .Ease(engine::Ease::Linear)
                          .RealTime(false)  // a pause stops it
                          .OnComplete([this] { ConfirmOrRejectQuest(false); });
}

void QuestsScreen::ConfirmOrRejectQuest(bool confirm) {
    if (!isQuestSuggesting) return;
    isQuestSuggesting = false;
    confirmBtnTween.Kill();
    // The next offer may open the panel before it has slid out.
    const Ref<PositionSwitcher> panel = suggestQuestPopUp.positionSwitcher;
    panel->Switch(false, [this, panel] { panel->gameObject.SetActive(isQuestSuggesting); });
    if (QuestManager* manager = confirm ? QuestManager::Instance() : nullptr) manager->ConfirmQuest();
}

void QuestsScreen::RejectQuestInstant() {
    if (!isQuestSuggesting) return;
    isQuestSuggesting = false;
    confirmBtnTween.Kill();
    suggestQuestPopUp.positionSwitcher->gameObject.SetActive(false);
}

// --- Accepted jobs ---

void QuestsScreen::UpdateObjectiveTxt(QuestBase& quest, const std::string& text) {
    const Ref<QuestBase> key(quest);
    if (text.empty()) {
        if (const auto line = objectivesTxts.extract(key); line && line.mapped()) Destroy(line.mapped()->gameObject);
        return;
    }
    Ref<Text>& line = objectivesTxts[key];
    if (!line) {
        GameObject& made = Instantiate(objectivesTxtPrefab->gameObject, &objectivesTxtsParent->transform);
        made.SetActive(true);
        line = Ref<Text>(made.GetComponent<Text>());
    }
    line->SetText(text);
}

void QuestsScreen::QuestFinished(bool success, QuestBase& quest) {
    EnsureActiveForSuggestion();
    UpdateObjectiveTxt(quest, "");
    const QuestsConfig::QuestData& data = quest.questData;
    const QuestPopUp& popUp = success ? questFinishedPopUp.questComplitedPopUp : questFinishedPopUp.questFailedPopUp;
    popUp.SetUp({data.questIco, data.questName, success ? data.completeMessage : data.failMessage,
                 std::to_string(quest.GetReward())});
    questFinishedPopUp.Activate(success);
    ShowResult();
}

void QuestsScreen::ShowResult() { questFinishedPopUp.positionSwitcher->ShowFor(5); }

}  // namespace game
