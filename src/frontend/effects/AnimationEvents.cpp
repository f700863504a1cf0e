#include "frontend/effects/AnimationEvents.h"

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/shell/Shared.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/ObjectSounds.h"
#include "frontend/tools/ActorStudio.h"

namespace Tables = IES::IESTableManager;

namespace ovkAnimation {
namespace EventManager {

namespace {

struct Group {
  Ref<IES::IESTable> Table;
  OrderedMap<Str, Ref<EventList>> States;
};
OrderedMap<Str, Group> groups;

EffectInfo EffectOf(const IES::IESClass& row) {
  const auto vector = [&row](const char* column, Util::Vec3 otherwise) {
    return ZelkorUtil::ToVector3(IES::GetVec3(row, column, otherwise));
  };
  return {.handle = row.GetStringOrDefault("EventHandle"),
          .effectName = row.GetStringOrDefault("PrefabName"),
          .attachNode = row.GetStringOrDefault("DummyName"),
          .isAttached = row.GetBoolOrDefault("Attach"),
          .is2D = row.GetBoolOrDefault("Is2D"),
          .immediateStop = row.GetBoolOrDefault("ImmediateStop", true),
          .position = vector("EffectPos", {}),
          .rotation = vector("EffectRot", {}),
          .scale = vector("EffectScl", {1, 1, 1})};
}

Ref<EventList> Read(const Ref<IES::IESTable>& table, const Str& state) {
  const auto list = Ref<EventList>::New();
  list->Table = table;
  for (const Ptr<IES::IESClass> row : table->GetByCategory(state)) {
    if (!row->GetBoolOrDefault("Enable")) continue;
    EventInfo& event = list->infoList.emplace_back(EventInfo{.iesClass = row,
                                                             .Type = row->GetStringOrDefault("Type"),
                                                             .AniTime = static_cast<float>(row->GetOrDefault("AniTime")),
                                                             .LoopInterval = row->GetIntOrDefault("LoopInterval", 1)});
    if (event.Type == "Effect") event.effectInfo = EffectOf(*row);
    if (event.Type != "HideWeapon" || event.AniTime != 0) continue;
    const Str target = row->GetStringOrDefault("Target");
    const bool isBoth = target.empty() || target == "All";
    list->hideMainWeapon |= isBoth || target == "Main";
    list->hideSubWeapon |= isBoth || target == "Sub";
  }
  return list;
}

// Read once, until the tables change. Null if the controller has none.
Ptr<Group> Find(const Str& controller) {
  const Str name = Format("event_{0}", controller);
  if (ActorStudio::Globals::actorEnable && !controller.empty() && !Tables::Contains(name)) ActorStudio::OpenEvents(name);
  const auto table = !controller.empty() && Tables::Contains(name) ? Tables::GetTable(name) : nullptr;
  if (!table) {
    groups.Remove(controller);
    return nullptr;
  }
  Group& group = groups[controller];
  if (group.Table.get() == table.get()) return &group;
  group = {.Table = table, .States = {}};
  for (const Str& state : table->GetCategoryList()) group.States[state] = Read(group.Table, state);
  return &group;
}

void ReserveWhatItShows(const EventList& list, bool reserveEffect) {
  for (const EventInfo& event : list.infoList) {
    if (event.effectInfo && reserveEffect) EffectSystem::Reserve(event.effectInfo->effectName);
    if (event.Type != "ChangeHead" && event.Type != "AttachModel") continue;
    const Str model = event.iesClass->GetStringOrDefault("PrefabName");
    if (!OVK::Shared::IsNone(model)) ActorResourceManager::Reserve(ActorResourceManager::Kind::Attachment, model);
  }
}

}  // namespace

Ref<EventList> GetEventList(const Str& controller, const Str& state, bool reserveEffect) {
  const auto group = Find(controller);
  const auto* list = group ? group->States.Find(state) : nullptr;
  if (!list) return {};
  ReserveWhatItShows(**list, reserveEffect);
  return *list;
}

void Reserve(const Str& controller, bool reserveEffect, const Str& replaceVoice) {
  const auto group = Find(Str(controller.view().substr(controller.view().rfind('|') + 1)));
  if (!group) return;
  for (const auto& [state, list] : group->States) {
    ReserveWhatItShows(*list, reserveEffect);
    for (const EventInfo& event : list->infoList)
      if (event.Type == "PelbrinVoice")
        LoadSoundBank(PelbrinVoiceEvent::NameOf(event.iesClass->GetStringOrDefault("VoiceName"), replaceVoice));
  }
}

void LoadSoundBank(const Str& voice) {
  const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
  const auto row = loader && !voice.empty() && Tables::Contains("SoundBank") ? Tables::TryGetClass("SoundBank", voice) : nullptr;
  if (!row) return;
  for (const Str& bank : IES::GetStringArray(*row, "BankNames")) loader->LoadSoundBank(bank);
}

void Clear() { groups.clear(); }

}  // namespace EventManager
}  // namespace ovkAnimation
