#include "frontend/assets/Loads.h"

#include "base/Format.h"
#include "engine/Log.h"

using enum LoadState;

Loads::Record& Loads::Get(const Str& key, int32_t priority) {
  Ref<Record>& record = records_[key];
  if (!record) {
    record = Ref<Record>::New();
    record->Key = key;
    record->State = key.empty() ? NotFound : Waiting;
    if (!key.empty()) waiting_.push_back(record);
  }
  if (priority > record->Priority) record->Priority = priority;
  return *record;
}
Ptr<Loads::Record> Loads::Find(const Str& key) const {
  const auto* record = records_.Find(key);
  return record ? record->get() : nullptr;
}

void Loads::Reserve(const Str& key, int32_t priority) {
  if (key.empty()) return;
  const bool isNew = !records_.contains(key);
  Record& record = Get(key, priority);
  if (isNew) reserved_.push_back(&record);
}
bool Loads::IsReserveLoading() {
  std::erase_if(reserved_, [](const auto& record) { return record->State != Waiting && record->State != Loading; });
  return !reserved_.empty();
}

// False if its key names nothing.
bool Loads::Begin(Record& record) {
  const std::string_view key = record.Key;
  const size_t bar = key.find('|');
  const bool isWhole = bar != key.npos && bar > 0 && bar + 1 < key.size() && key.find('|', bar + 1) == key.npos;
  if (!isWhole && !*bundle_) return false;
  record.Bundle = isWhole ? key.substr(0, bar) : std::string_view(bundle_);
  record.Under = AssetBundleManager::LoadAssetAsync(record.Bundle, isWhole ? key.substr(bar + 1) : key, kind_);
  record.State = Loading;
  loading_.push_back(&record);
  return true;
}

void Loads::Step() {
  std::erase_if(loading_, [this](const Ref<Record>& record) {
    if (record->State != Loading) return true;
    if (!record->Under->IsDone()) return false;
    record->Asset = record->Under->GetAsset();
    record->Under = {};
    record->State = record->Asset ? Completed : NotFound;
    if (!record->Asset) engine::Log::Error(Format(notFound_, record->Key));
    return true;
  });
  if (!AssetBundleManager::IsReady()) return;
  size_t passed = 0;
  for (bool hasBegun = false; passed < waiting_.size() && !hasBegun; ++passed) {
    Record& record = *waiting_[passed];
    if (record.State != Waiting) continue;
    hasBegun = Begin(record);
    if (!hasBegun) record.State = NotFound;
  }
  waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<ptrdiff_t>(passed));
}

void Loads::Remove(const Str& key) {
  const auto* found = records_.Find(key);
  if (!found) return;
  const Ref<Record> record = *found;
  records_.Remove(key);
  record->State = Nothing;
  record->Asset = {};
  record->Under = {};
  if (!record->Bundle.empty()) AssetBundleManager::UnloadAssetBundle(record->Bundle);
  record->Bundle = "";
}
void Loads::Clear(int32_t priority) {
  reserved_.clear();
  std::vector<Str> gone;
  for (const auto& [key, record] : records_)
    if (record->Priority <= priority) gone.push_back(key);
  for (const Str& key : gone) Remove(key);
}
