#include "base/Sym.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <vector>

#include "base/Hash.h"

namespace base {
namespace {

uint32_t HashOf(std::string_view text) noexcept {
  const uint64_t hash = HashBytes(text.data(), text.size());
  return static_cast<uint32_t>(hash ^ hash >> 32);
}

// Readers take no lock: they see a table whose cells only ever go from empty to
// filled. A table that grows is replaced as a whole and the old one is kept,
// since a reader may still be in it.
struct Table {
  explicit Table(uint32_t size) : mask(size - 1), cells(size) {}
  uint32_t mask;
  std::vector<std::atomic<const Sym::Entry*>> cells;

  const Sym::Entry* Find(std::string_view text, uint32_t hash, uint32_t& at) const noexcept {
    for (at = hash & mask;; at = (at + 1) & mask) {
      const Sym::Entry* entry = cells[at].load(std::memory_order_acquire);
      if (!entry || (entry->hash == hash && entry->text.view() == text)) return entry;
    }
  }
};

struct Names {
  std::mutex lock;
  std::deque<Sym::Entry> entries;
  std::deque<Table> tables;
  std::atomic<Table*> current;
  std::atomic<uint32_t> count = 0;
  Names() { current = &tables.emplace_back(1u << 14); }
};

Names& TheNames() {
  static Names& names = *new Names;  // never destroyed: names are used by other statics
  return names;
}

}  // namespace

const Str Sym::kNoText;

Sym Sym::Find(std::string_view text) noexcept {
  uint32_t at;
  Sym found;
  found.entry_ = TheNames().current.load(std::memory_order_acquire)->Find(text, HashOf(text), at);
  return found;
}

uint32_t Sym::Count() noexcept { return TheNames().count.load(std::memory_order_acquire); }

Sym::Sym(std::string_view text) : entry_(Find(text).entry_) {
  if (entry_) return;
  Names& names = TheNames();
  std::lock_guard guard(names.lock);
  const uint32_t hash = HashOf(text);
  uint32_t at;
  Table* table = names.current.load(std::memory_order_relaxed);
  if ((entry_ = table->Find(text, hash, at))) return;
  const auto index = static_cast<uint32_t>(names.entries.size());
  if (index >= table->cells.size() / 2) {
    Table& larger = names.tables.emplace_back(static_cast<uint32_t>(table->cells.size() * 2));
    for (const Entry& entry : names.entries) {
      larger.Find(entry.text, entry.hash, at);
      larger.cells[at].store(&entry, std::memory_order_relaxed);
    }
    names.current.store(&larger, std::memory_order_release);
    table = &larger;
    table->Find(text, hash, at);
  }
  entry_ = &names.entries.emplace_back(Entry{Str::Immortal(text), hash, index});
  table->cells[at].store(entry_, std::memory_order_release);
  names.count.store(index + 1, std::memory_order_release);
}

}  // namespace base
