// Packets about an object's properties, and the immediate effects of their changes.
#include <algorithm>
#include <cmath>

#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
namespace Prop = ServiceCommon::IESNames::PropNames;

namespace {

constexpr std::string_view kLogger = "FocSynchronize";

bool RoughlySame(double a, double b) { return std::abs(a - b) < 0.001f; }

// The value as clients get it, in 32 bits.
double ValueOf(FieldObject& fo, Sym name) { return static_cast<float>(fo.GetOrDefault(name)); }

// Values that aren't finite are logged instead of sent.
bool IsFit(Sym name, double value) {
  if (std::isfinite(value)) return true;
  Logger::Log::Error(kLogger, "PlayerPacket is invalid. {0} = {1}", name, value);
  return false;
}

}  // namespace

void FocSynchronize::SetPacketPropertyCategory(std::string_view category) {
  // The two pointers are set together: OnPropertyChanged runs once broadcastProperties_ is set and
  // then uses clientProperties_ unchecked. They point into the lookup module's tables, which must
  // outlive this component.
  const auto& lookUp = GetEngine()->LookupModule();
  broadcastProperties_ = &lookUp.GetBroadcastPacketProperties_FocSynchronize(category);
  clientProperties_ = &lookUp.GetClientSyncPacketProperties_FocSynchronize(category);
}

void FocSynchronize::PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to) {
  FieldObject& fo = *Parent();
  if (fo.HasTag(EFOTag::PC) || fo.HasTag(EFOTag::Npc)) {
    // A faction change is broadcast at once instead of waiting for SendChangedProperties.
    if (name == Prop::Faction) {
      SyncFaction();
    } else if (name == Prop::Level && fo.CurrentMap() && from.GetInt() != to.GetInt()) {
      OnLevelChanged(from.GetInt(), to.GetInt());
    }
  }
  // Applies to objects of every kind, but not before SetPacketPropertyCategory has chosen the
  // tables.
  if (broadcastProperties_) OnPropertyChanged(name, from, to);
}

void FocSynchronize::OnLevelChanged(int32_t prev, int32_t next) {
  FieldObject& fo = *Parent();
  auto* script = fo.ScriptClass().get();
  if (auto* player = dynamic_cast<Scripting::IPlayerScript*>(script)) {
    player->OnChangeLevel(prev, next);
    if (const auto client = fo.Client()) {
      PKS_ZC_LOCAL_REWARDS_UPDATE update;
      update.PropName = "Level";
      update.Value = next;
      // The difference is signed: going from 10 to 12 sends 2, going from 12 to 10 sends -2.
      update.AddValue = next - prev;
      client->SendPacket(update);
    }
    if (auto family = fo.FamilyProps()) family->LevelUp(prev, next);
  } else if (auto* npc = dynamic_cast<Scripting::INpcScript*>(script)) {
    npc->OnLevelChanged();
  }
  // The message lives on the stack, so a receiver may use the pointer only during the call.
  NotifyLevelUpMessage message;
  message.Level = next;
  fo.OnReceiveQuestMsg(&fo, QuestMsg::NotifyLevelUp, &message);
}

void FocSynchronize::OnPropertyChanged(Sym name, const IESProperty& from, const IESProperty& to) {
  // The broadcast table wins: a property in both tables takes the broadcast path here. One in
  // neither is ignored.
  const auto* id = broadcastProperties_->Find(name);
  if (!id && !clientProperties_->contains(name)) return;
  // A property whose first value is 0 needs no packet: clients read an absent one as 0.
  if (IESProperty::IsEmpty(from) && to.IsNumber() && name != Prop::CharacterTitle && RoughlySame(to.Get(), 0)) return;
  if (!id) {
    // Keyed by name, so several changes before the next send leave just the latest value. Whether
    // it is finite is checked on sending.
    clientBuffer_[name] = static_cast<float>(to.Get());
    return;
  }
  if (!packetInfo_) return;
  auto& properties = packetInfo_->ies->properties;
  // Finds nothing until ForceUpdateIESPacketInfo has filled the list, which then reads the current
  // values anyway.
  for (size_t i = 0; i < properties.size(); ++i) {
    if (properties[i].propId != *id) continue;
    const double value = ValueOf(*Parent(), name);
    // Compared with the value last recorded in the packet, not with the property's previous one:
    // with 10 recorded, 10.0005 is dropped and 10.01 is kept.
    if (!IsFit(name, value) || RoughlySame(value, properties[i].value)) return;
    properties.At(i).value = value;
    // Stores the index, not the value, so SendChangedProperties picks up the latest number.
    broadcastBuffer_.push_back(static_cast<uint16_t>(i));
    return;
  }
}

void FocSynchronize::ForceUpdateIESPacketInfo() {
  // Fills the list once and leaves it alone afterwards, which keeps the indexes in
  // broadcastBuffer_ valid.
  if (!packetInfo_ || !broadcastProperties_ || !packetInfo_->ies->properties.empty()) return;
  try {
    // Built aside and assigned at the end, so after an exception the packet's list is still empty
    // and a later call can try again.
    Seq<PKS_ZC_PROPERTY> properties{empty};
    for (const auto& [name, id] : *broadcastProperties_) {
      const double value = ValueOf(*Parent(), name);
      // A value that isn't finite becomes 0 rather than being left out, so that OnPropertyChanged
      // can find the entry later.
      properties.Add({id, IsFit(name, value) ? value : 0});
    }
    packetInfo_->ies->properties = properties;
  } catch (const std::exception& error) {
    Logger::Log::Error(kLogger, "Exception occured. Message : {0}", error.what());
    // Passed on so that the caller can leave this object out, as ShowObjects does.
    throw;
  }
}

void FocSynchronize::SyncPlayerProperties(bool excludeZero) {
  // Only queues the values; SendChangedProperties sends them. With excludeZero, those within 0.001
  // of 0 are skipped.
  if (!clientProperties_) return;
  for (const auto& [name, id] : *clientProperties_)
    if (const double value = ValueOf(*Parent(), name); !excludeZero || !RoughlySame(value, 0)) clientBuffer_[name] = value;
}

void FocSynchronize::SendChangedProperties() {
  FieldObject& fo = *Parent();
  PKS_ZC_FIELDOBJECT_IES packet;
  packet.handle = fo.Handle();
  if (!broadcastBuffer_.empty()) {
    // packetInfo_ needs no check, because OnPropertyChanged made one before it stored an index.
    for (const uint16_t i : broadcastBuffer_) packet.properties.Add(packetInfo_->ies->properties[i]);
    broadcastBuffer_.clear();
    Broadcast(packet);
  }
  if (clientBuffer_.empty()) return;
  // The packet is used twice. Without this the client would get the broadcast entries again.
  packet.properties = empty;
  for (const auto& [name, value] : clientBuffer_) {
    const auto* id = clientProperties_->Find(name);
    if (!IsFit(name, value)) continue;
    if (id) {
      packet.properties.Add({*id, value});
    } else {
      Logger::Log::Error(kLogger, "PlayerPacket is invalid prop Id. {0} = {1}", name, "None");
    }
  }
  // Emptied even if there is no client, or the values would pile up for an object that nobody
  // controls.
  clientBuffer_.clear();
  if (const auto client = fo.Client()) client->SendPacket(packet);
}

}  // namespace ZoneServerLib::Components::Basic
