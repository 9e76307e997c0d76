#include "engine/base/Object.h"

#include <sys/mman.h>

#include <new>
#include <vector>

#include "engine/base/TypeName.h"
#include "engine/base/World.h"

namespace engine {

namespace {

int lastId = 0;

// Cells of removed objects, ready for new ones. The cells themselves live for as long as the process.
std::vector<detail::HandleCell*>& FreeCells() {
    static auto& cells = *new std::vector<detail::HandleCell*>();
    return cells;
}

}  // namespace

namespace detail {

HandleCell* reservedCell = nullptr;

HandleCell* TakeCell() {
    constexpr uint32_t most = 1 << 24;
    static uint32_t last = 0;
    if (!cells) {  // this only reserves addresses; memory is taken by the cells in use
        void* room = mmap(nullptr, most * sizeof(HandleCell), PROT_READ | PROT_WRITE,
                          MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (room == MAP_FAILED) throw std::bad_alloc();
        cells = static_cast<HandleCell*>(room);
    }
    auto& free = FreeCells();
    if (free.empty()) {
        if (last + 1 == most) throw std::bad_alloc();
        return &cells[++last];
    }
    HandleCell* cell = free.back();
    free.pop_back();
    return cell;
}

HandleCell* CellOf(const Object& object) { return object.cell; }

}  // namespace detail

MissingObject::MissingObject(const std::type_info& wanted)
    : std::runtime_error("a reference to a " + ShortTypeName(wanted) +
                         " was used, but the object is gone or was never set") {}

Object::Object() : id(++lastId) {
    cell = detail::reservedCell ? std::exchange(detail::reservedCell, nullptr) : detail::TakeCell();
    cell->object = this;
}

Object::~Object() { ReleaseCell(); }

void Object::ReleaseCell() {
    if (!cell) return;
    cell->object = nullptr;
    cell->copy = 0;
    ++cell->generation;
    FreeCells().push_back(cell);
    cell = nullptr;
}

void Object::Pin() { ++pins; }

void Object::Unpin() { --pins; }

void Destroy(Object* object, float delay) {
    if (!object) return;
    World& world = World::Current();
    if (delay > 0)
        world.timedRemovals.push_back({Ref<Object>(object), world.clock.Now() + delay});
    else
        world.MarkForRemoval(*object);
}

void Destroy(Object& object, float delay) { Destroy(&object, delay); }

void DestroyNow(Object& object) { World::Current().Remove(object); }

}  // namespace engine
