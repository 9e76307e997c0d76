#include "content/CloudManager.h"

#include <charconv>

#include "content/SavePresetsManager.h"
#include "content/StoredPicture.h"
#include "content/VeltroServer.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Base64.h"
#include "engine/net/Web.h"

namespace game {

// --- The list ---

void CloudManager::InitializeContent() {
    if (!initialized && !starting.IsRunning() && !isLoading) starting = StartRoutine(FetchFirst());
}

Routine CloudManager::FetchFirst() {
    for (;;) {
        allContentAmountGot = false;
        UpdateAllContentAmount();
        while (!allContentAmountGot) co_await NextFrame();
        if (!isUnknown) co_return LoadContent();
        OnContentFailed.Raise();
        if (Web().IsReachable()) co_return;  // the window asks again when the player opens it
        while (!Web().IsReachable()) co_await RealSeconds(0.5f);
    }
}

void CloudManager::UpdateAllContentAmount() {
    VeltroServer::GetContentAmount([self = Ref<CloudManager>(this)](const std::optional<std::string>& answer) {
        if (self) self->SetAllContentAmount(answer);
    });
}

void CloudManager::SetAllContentAmount(const std::optional<std::string>& answer) {
    allContentAmountGot = true;
    isUnknown = !answer;
    if (isUnknown) return;
    int amount = 0;
    const char* const last = answer->data() + answer->size();
    const auto [end, error] = std::from_chars(answer->data(), last, amount);
    if (error != std::errc() || end != last || amount < 0) return;
    allContentAmount = amount;
    isEmptyPage = false;
}

bool CloudManager::HasMore() const {
    return !isEmptyPage && int64_t(*VeltroServer::loads) * OneIterationLoad() < allContentAmount;
}

void CloudManager::LoadContent() {
    if (std::exchange(isLoading, true)) return;
    VeltroServer::GetAllContent([self = Ref<CloudManager>(this)](const std::optional<std::string>& answer) {
        if (!self) return;
        self->isLoading = false;
        if (!answer || !self->DeserializeLoadedContent(*answer)) self->OnContentFailed.Raise();
    });
}

bool CloudManager::DeserializeLoadedContent(const std::string& text) {
    std::string problem;
    const auto rows = GeneralJson::Read<ValueList>(text, &problem);
    if (!rows) {
        LoggerHelper::LogError("The list of shared saves cannot be read: " + problem);
        return false;
    }
    // A server that sends more than it was asked for sends the rest again with the next page.
    const size_t count = std::min<size_t>(rows->size(), OneIterationLoad());
    for (size_t i = 0; i < count; ++i) {
        auto row = GeneralJson::Read<Row>(GeneralJson::Write((*rows)[i]), &problem);
        if (row && row->DeserializeData())
            allContent.push_back(std::move(*row));
        else
            LoggerHelper::LogError("A shared save is left out: " + (problem.empty() ? "there is none in it" : problem));
    }
    isEmptyPage = rows->empty();
    ++*VeltroServer::loads;
    initialized = true;
    OnContentLoaded.Raise();
    return true;
}

// --- Sharing ---

// Makes the faces of the player's own monsters smaller. Everybody who looks into the cloud loads ten saves at once, and
// with photos these would soon be too much for one answer of the server.
template <class Record> static void ShrinkFaces(std::vector<Record>& objects) {
    constexpr int side = 128;  // pixels
    for (AbstractSavedObject& object : objects) {
        ShrinkPicture(object.savedCharacter, side, 1 << 16);
        ShrinkFaces(object.abstractNestedObjects);
    }
}

void CloudManager::UploadToCloud(const SavePreset& savePreset, std::function<void(std::optional<std::string>)> result) {
    SaveData shared = savePreset.loadedData;
    shared.imageData = VeltroServer::ResizeImage(shared.imageData);
    ShrinkFaces(shared.savedObjects);
    ShrinkFaces(shared.MovedCars);
    ShrinkFaces(shared.kelvarySaver.objects);
    const auto icon = FromBase64(shared.imageData);
    if (!icon || icon->empty()) return result({});
    Veltro::Server::API::ContentUploadInfoPreset row;
    row.name = shared.presetName;
    row.user_id = row.creator = VeltroServer::ShownId();
    row.data = PlainJson::Write(shared);
    row.content_type = int(shared.content_type);
    const std::string fileName = VeltroServer::CreateMD5(row.name) + std::to_string(Random().Range(9999, 999999));
    const auto upload = [row = std::move(row), result = std::move(result)](const std::string& address) mutable {
        if (address.empty()) return result({});
        row.icon = address;
        VeltroServer::UploadContent(row, result);
    };
    VeltroServer::UploadImage({icon->begin(), icon->end()}, fileName, upload);
}

}  // namespace game
