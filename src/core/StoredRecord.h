#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/IPersistentDataService.h"
#include "core/LateStoring.h"
#include "engine/base/Clock.h"

namespace game {

// A record of this player that several of his games may change at once. Reads come from memory. Each change is made to
// what the file holds at that moment and is stored before the call returns; it does nothing but change the record, for
// other games wait meanwhile. Copies are one and the same record.
template <class T> class StoredRecord {
public:
    StoredRecord(std::shared_ptr<IPersistentDataService> service, std::string_view path)
        : kept(new Kept{std::move(service), std::string(path)}) {
        Refresh();
    }

    // As this game knows it. While the file can't be read, it tries again now and then.
    const T& operator*() const {
        if (kept->isUnreadable && Time().RealNow() >= kept->nextTry) kept->Refresh();
        return kept->record;
    }
    const T* operator->() const { return &**this; }

    // Something has happened, whether it can be stored or not: if not, it is made again as soon as that works, even if
    // whoever has this record is gone by then. So it captures values only.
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
    // Something happens only if it can be stored. `change` answers whether there is anything to change: another game
    // may have been faster.
    Storing Try(const std::function<bool(T&)>& change) { return kept->Try(change); }

    // Takes over what other games have changed. False while the file is there and can't be read.
    bool Refresh() { return kept->Refresh(); }
    // Other games wait with their changes while the answer lives.
    std::unique_ptr<FileLock> Lock() { return kept->service->Lock(kept->path); }
    // Only the file: what is in memory stays and is written again by the next change.
    void DeleteFile() { kept->service->DeleteSavedData(kept->path); }

private:
    static constexpr double triedEvery = 5;  // real seconds

    struct Kept {
        std::shared_ptr<IPersistentDataService> service;
        std::string path;
        T record{};
        std::vector<std::function<void(T&)>> waiting{};  // to be stored
        bool isUnreadable = false;
        double nextTry = 0;

        bool Refresh() {
            T stored;
            const Found found = service->Load(path, stored);
            isUnreadable = found == Found::Unreadable;
            nextTry = Time().RealNow() + triedEvery;
            if (found != Found::Whole) return !isUnreadable;  // what is in memory is stored anew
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
