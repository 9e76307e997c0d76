#include "player/Tutorial.h"

#include "engine/data/Preferences.h"

namespace game {

void Tutorial::Wake() {
    if (Preferences().GetInt("MainTutor") == 1) {
        gameObject.SetActive(false);
        return;
    }
    instance = Ref<Tutorial>(this);
    Show();
}

void Tutorial::Show() {
    for (int i = 0; i < int(steps.size()); ++i)
        if (steps[i]) steps[i]->SetActive(i == step);
}

void Tutorial::AddStep() {
    ++step;
    Show();
    if (step < int(steps.size())) return;
    Preferences().SetInt("MainTutor", 1);
    instance = Ref<Tutorial>();
    gameObject.SetActive(false);
}

}  // namespace game
