#include <algorithm>

#include "content/CloudManager.h"
#include "content/CloudWindow.h"
#include "content/ConnectServerScreen.h"
#include "content/SavePresetsManager.h"
#include "content/VeltroServer.h"
#include "core/Format.h"
#include "engine/platform/Platform.h"
#include "menu/MainPanelManager.h"

namespace game {

using Veltro::Server::API::NameCheckStatus;

void SavePresetsManager::OpenCloud() {
    if (auto* panels = MainPanelManager::Instance())
        panels->OpenPanel("Cloud");
    else if (auto* window = FindComponent<CloudWindow>(true))
        window->gameObject.SetActive(true);
}

void SavePresetsManager::CheckName(const std::string& name) {
    VeltroServer::IsContentNameAvailable(name, [self = Ref<SavePresetsManager>(this)](const auto& statuses) {
        if (self) self->OnNameChecked(statuses);
    });
}

void SavePresetsManager::ExportToCloudStart() {
    if (!selectedPresset) return;
    uploadingStuff->SetMode(ConnectServerScreen::Mode::Process);
    CheckName(selectedPresset->loadedData.presetName);
}

void SavePresetsManager::CheckNameInInputField() {
    if (nameIsNotAvailableStuff.checkSpinner->ActiveSelf()) return;  // a second answer would share the save twice
    nameIsNotAvailableStuff.checkSpinner->SetActive(true);
    CheckName(nameIsNotAvailableStuff.inputField->GetText());
}

void SavePresetsManager::OnNameChecked(const std::vector<NameCheckStatus>& statuses) {
    const NameIsNotAvailable& question = nameIsNotAvailableStuff;
    const auto has = [&](NameCheckStatus status) { return std::ranges::count(statuses, status) > 0; };
    const bool asked = question.tab->ActiveSelf();
    question.checkSpinner->SetActive(false);
    if (!uploadingStuff->uploadingParent->ActiveSelf()) return;  // the player has gone back meanwhile
    if (has(NameCheckStatus::None) || !selectedPresset) {
        question.tab->SetActive(false);
        return OnFinishCloudExport(false);
    }
    if (has(NameCheckStatus::Avaliable)) {
        if (asked && !RenameTo(question.inputField->GetText())) {
            question.messageText->SetText("A preset with the same name already exists here. Try another one.");
            return question.nameIsNotAvailable->SetActive(true);
        }
        question.tab->SetActive(false);
        return Upload();
    }
    if (!asked) {
        question.tab->SetActive(true);
        question.inputField->SetText(selectedPresset->loadedData.presetName);
    }
    question.nameIsTooLong->SetActive(asked && has(NameCheckStatus::TooLong));
    question.nameIsNotAvailable->SetActive(asked && has(NameCheckStatus::IsNotAvaliable));
    question.nameIsNotOnlyInLatin->SetActive(asked && has(NameCheckStatus::ContainsNotOnlyLatin));

    std::string message;
    if (has(NameCheckStatus::TooLong))
        message = Format("The name is too long. Maximum lenght is {0} characters.", CloudManager::maxNameLenght);
    if (has(NameCheckStatus::ContainsNotOnlyLatin))
        message += std::string(message.empty() ? "" : "\n") + "You can use only latin letters, numbers and symbols";
    if (has(NameCheckStatus::IsNotAvaliable))
        message = "A preset with the same name already exists on the cloud. Try to rename it.";
    question.messageText->SetText(message);
}

void SavePresetsManager::Upload() {
    auto* cloud = CloudManager::Instance();
    if (!cloud) return OnFinishCloudExport(false);
    uploadingStuff->SetMode(ConnectServerScreen::Mode::Process);
    cloud->UploadToCloud(*selectedPresset, [self = Ref<SavePresetsManager>(this)](const auto& result) {
        if (self) self->OnExportingCloudResult(result);
    });
}

void SavePresetsManager::OnExportingCloudResult(const std::optional<std::string>& result) {
    OnFinishCloudExport(result.has_value());
}

void SavePresetsManager::OnFinishCloudExport(bool success) {
    uploadingStuff->SetMode(success ? ConnectServerScreen::Mode::Succes : ConnectServerScreen::Mode::Error);
    Platform().After(1, [screen = uploadingStuff, success] {
        if (screen) screen->Hide();
        auto* cloud = CloudManager::Instance();
        if (success && cloud) cloud->UpdateAllContentAmount();
    });
}

}  // namespace game
