#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "engine/anim/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class PositionSwitcher;

// Shows the local player's jobs: offers, a line for each accepted one, and the results.
class QuestsScreen : public Component {
public:
    struct QuestPopUp {
        struct QuestPopUpData {
            SpriteRef quesstIco;
            std::string questName, questDescription, reward;
        };

        Ref<Image> questIco;
        Ref<Text> questTitleTxt, questDescriptionTxt;
        Ref<Text> questRewardTxt;  // may be null
        Ref<GameObject> pivot;     // the object that is shown and hidden

        void SetUp(const QuestPopUpData& data) const;
    };
    struct SuggestQuestPopUp {
        QuestPopUp popUp;
        Ref<Image> confirmBtnFill;  // shows the remaining time for an answer
        Ref<PositionSwitcher> positionSwitcher;
    };
    struct QuesstFinishedPopUp {
        Ref<PositionSwitcher> positionSwitcher;
        QuestPopUp questComplitedPopUp, questFailedPopUp;

        void Activate(bool success) const;
    };

    SuggestQuestPopUp suggestQuestPopUp;
    QuesstFinishedPopUp questFinishedPopUp;
    float confirmBtnFillDownTime = 15;  // seconds that an offer stays open
    Ref<Text> objectivesTxtPrefab;
    Ref<CanvasRect> objectivesTxtsParent;
    float popUpHeight = 200;  // canvas units by which a pop-up moves the lines down
    std::unordered_map<Ref<QuestBase>, Ref<Text>> objectivesTxts;  // the line of each quest

    bool IsQuestSuggesting() const { return isQuestSuggesting; }
    void SuggestQuest(const QuestsConfig::QuestData& data);
    void ConfirmOrRejectQuest(bool confirm);
    void RejectQuestInstant();
    void UpdateObjectiveTxt(QuestBase& quest, const std::string& text);  // an empty text removes the line
    void QuestFinished(bool success, QuestBase& quest);
    void ShowResult();  // shows the result of the last job for 5 seconds

    void EnsureActiveForSuggestion();
    static bool IsRolePlayRuntime();
    static std::string GetRoomModeLog();
    std::string GetFirstInactiveParentName() const;

    void Start() override;
    void LateUpdate() override;

private:
    void CountDown();

    bool isQuestSuggesting = false;
    Tween confirmBtnTween;
    std::optional<Vector2> placeOfLines;
};

}  // namespace game
