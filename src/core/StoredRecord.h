#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/IPersistentDataService.h"
#include "core/LateStoring.h"
#include "engine/base/Clock.h"

namespace game {

// A record in a file, such as the player's coins, that several running games can change at the same time. Reads come
// from memory. A change locks the file, reads it again, applies the given function to it and writes it before the call
// returns. That function should do nothing else, since other games have to wait for it. Copies of a StoredRecord share
// one record.
template <class T> class StoredRecord {
public:
    StoredRecord(std::shared_ptr<IPersistentDataService> service, std::string_view path)
        : kept(new Kept{std::move(service), std::string(path)}) {
        Refresh();
    }

    // The record as this game knows it. If the file could not be read, it is tried again every few seconds.
    const T& operator*() const {
        if (kept->isUnreadable && Time().RealNow() >= kept->nextTry) kept->Refresh();
        return kept->record;
    }
    const T* operator->() const { return &**this; }

    // For what has happened in any case, such as a reward that was earned. If it cannot be stored now, the record
    // changes in memory, and `change` is called again as soon as the file can be written. Its caller may be gone by
    // then, so let it capture values only.
    void Change(std::function<void(T&)> change) {
        const auto make = [&](T& now) {
            change(now);
            return true;
        };
        if (Try(make) == Storing::Done) return;
        change(kept->record);
        kept->waiting.push_back(std::move(change));
        if (kept->waiting.size() == 1) LateStoring::Add([kept = kept] { return kept->StoreWaiting(); });
    }
    // For what may happen only if it is stored, such as a purchase. `change` answers whether it has changed anything:
    // another game may have done the same before.
    Storing Try(const std::function<bool(T&)>& change) { return kept->Try(change); }

    // Takes over what other games have changed. False while the file is there and can't be read.
    bool Refresh() { return kept->Refresh(); }
    // Keeps other games from changing the record for as long as the returned lock exists.
    std::unique_ptr<FileLock> Lock() { return kept->service->Lock(kept->path); }
    // Deletes the file. The record stays in memory, and the next change writes it again.
    void DeleteFile() { kept->service->DeleteSavedData(kept->path); }

private:
    static constexpr double triedEvery = 5;  // real seconds

    struct Kept {
        std::shared_ptr<IPersistentDataService> service;
        std::string path;
        T record{};
        std::vector<std::function<void(T&)>> waiting{};  // changes that are not stored yet
        bool isUnreadable = false;
        double nextTry = 0;

        bool Refresh() {
            T stored;
            const Found found = service->Load(path, stored);
            isUnreadable = found == Found::Unreadable;
            nextTry = Time().RealNow() + triedEvery;
            // The file is missing or damaged: the next change writes the record in memory.
            if (found != Found::Whole) return !isUnreadable;
            for (const auto& change : waiting) change(stored);
            record = std::move(stored);
            return true;
        }
        Storing Try(const std::function<bool(T&)>& change) {
            const auto lock = service->Lock(path);
            if (!Refresh()) return Storing::Failed;
            T changed = record;
            if (!change(changed)) return Storing::Unneeded;
            if (!service->SaveData(path, changed)) return Storing::Failed;
            record = std::move(changed);
            waiting.clear();
            return Storing::Done;
        }
        bool StoreWaiting() {
            return waiting.empty() || Try([](T&) { return true; }) == Storing::Done;
        }
    };
    std::shared_ptr<Kept> kept;
};

}  // namespace game
