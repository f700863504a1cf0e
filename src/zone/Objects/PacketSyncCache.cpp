/*
 * Gathers changes to an object's properties and turns them into packets for clients. From PostInit
 * on, a handler writes relevant changes into a buffer, where a later value replaces an earlier
 * one. GetUpdatePacket packs the buffer and empties it, while GetAddPacket describes the object by
 * its current values. The family variant buffers integers by name and raises no signal when a
 * change comes in.
 */
#include "zone/Objects/PacketSyncCache.h"

#include <cmath>
#include <utility>

#include "base/Errors.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib {

using Packet::Message::PKS_ZC_FAMILY_PROPERTY_UPDATE;

namespace {

constexpr std::string_view kLogger = "PacketSyncCache";

// A packet without properties.
Ref<PKS_ZC_IESOBJECT> MakePacket(IESObject& ies, int32_t handle) {
  auto packet = Ref<PKS_ZC_IESOBJECT>::New();
  // Throws before GetUpdatePacket has cleared its buffer, so the pending changes are kept.
  if (!TryParseEnum(ies.IdSpace(), packet->idspace))
    throw InvalidOperationError(Format("value {0} is not a valid 'EIdspace' value", ies.IdSpace()));
  packet->handle = handle;
  packet->classid = ies.ClassId();
  return packet;
}

void WarnOfSecondInit(IESObject& ies) {
  Logger::Log::Warn(kLogger, "PostInit. already called PostInit. [{0}.{1}]", ies.IdSpace(), ies.ClassName());
}

}  // namespace

PacketSyncCache::PacketSyncCache(const Modules::LookupModule& lookUp, std::string_view searchKey)
    : properties_(lookUp.GetSyncProperties(searchKey)) {}
PacketSyncCache::~PacketSyncCache() = default;

void PacketSyncCache::PostInit(IESObject& ies) {
  if (changes_) WarnOfSecondInit(ies);
  changes_ = ies.PropertyValueChanged().Subscribe([this](Sym name, const IESProperty& from, const IESProperty& to) {
    const auto* id = properties_ ? properties_->Find(name) : nullptr;
    if (!id) return;
    const double value = to.Get(), previous = from.Get();
    // Only finite values reach the buffer. With the same type, a step below 0.00001 is dropped; if
    // the type differs, even an equal value is sent.
    if (!std::isfinite(value)) {
      Logger::Log::Error(kLogger, "float number error. {0} : {1}, packet sync skipped.", name, value);
    } else if (to.Type() == from.Type() && std::abs(value - previous) < 1e-5) {
      Logger::Log::Error(kLogger, "same prop value assigned. {0} : {1} -> {2}, packet sync skipped.", name, previous, value);
    } else {
      // Must be read before the write. HP going from 100 to 90 to 80 leaves one entry, 80, and
      // raises Changed once; the next signal comes after the buffer has been emptied.
      const bool isFirst = buffer_.empty();
      buffer_[*id] = value;
      if (isFirst && Changed) Changed();
    }
  });
}

Ref<PKS_ZC_IESOBJECT> PacketSyncCache::GetAddPacket(IESObject& ies, int32_t handle, bool clear) {
  const auto packet = MakePacket(ies, handle);
  const IESClass& row = *ies.GetBaseClass();
  const auto isZero = [](const IESProperty& property) { return std::abs(property.Get()) < 0.001; };
  if (properties_)
    for (const auto& [name, id] : *properties_) {
      // What isn't there the client takes from the row.
      const IESProperty value = ies.GetPropertyOrEmpty(name);
      // A zero is sent only to override the row: 0 in the object goes out if the row has 5, but
      // not if the row has 0 too. Anything closer to zero than 0.001 counts as zero.
      if (!isZero(value) || (row.ContainsKey(name) && !isZero(row.GetPropertyOrEmpty(name)))) packet->properties.Add({id, value.Get()});
    }
  // The packet already holds the current values. With clear false, the pending changes stay for
  // the next update packet.
  if (clear) buffer_.clear();
  return packet;
}

Ref<PKS_ZC_IESOBJECT> PacketSyncCache::GetUpdatePacket(IESObject& ies, int32_t handle) {
  if (buffer_.empty()) return nullptr;
  const auto packet = MakePacket(ies, handle);
  for (const auto& [id, value] : buffer_) packet->properties.Add({id, value});
  buffer_.clear();
  return packet;
}

void PacketSyncCache::Dispose() {
  buffer_.clear();
  Finalized();
}

FamilyPropertiesSyncCache::FamilyPropertiesSyncCache() {
  // Without the table the set stays empty, and this cache records no changes.
  if (const auto table = IES::IESTableManager::GetTable("SyncFamilyProperties"))
    for (const auto row : table->Rows()) properties_.Add(Sym(row->ClassName()));
}
FamilyPropertiesSyncCache::~FamilyPropertiesSyncCache() = default;

void FamilyPropertiesSyncCache::PostInit(IESObject& ies) {
  if (changes_) WarnOfSecondInit(ies);
  changes_ = ies.PropertyValueChanged().Subscribe([this](Sym name, const IESProperty& from, const IESProperty& to) {
    // A change that leaves the integer value the same isn't recorded.
    if (properties_.contains(name) && from.GetInt() != to.GetInt()) buffer_[name] = to.GetInt();
  });
}

Ref<PKS_ZC_FAMILY_PROPERTY_UPDATE> FamilyPropertiesSyncCache::GetUpdatePacket() {
  if (buffer_.empty()) return nullptr;
  const auto packet = Ref<PKS_ZC_FAMILY_PROPERTY_UPDATE>::New();
  packet->Properties = empty;
  for (const auto& [name, value] : buffer_) packet->Properties.Add(name.Text(), value);
  buffer_.clear();
  return packet;
}

void FamilyPropertiesSyncCache::Dispose() {
  buffer_.clear();
  // With no names left, the handler ignores changes that still come in.
  properties_.clear();
  Finalized();
}

}  // namespace ZoneServerLib
