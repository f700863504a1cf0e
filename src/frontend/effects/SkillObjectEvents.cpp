#include "frontend/effects/SkillObjectEvents.h"

#include <algorithm>

#include "frontend/effects/EffectSystem.h"
#include "frontend/kit/Tables.h"

namespace ovkSkillObject {

bool EventList::IsExistedEffect() const {
  return !effects.empty() || !endEffects.empty() ||
         std::any_of(hits.begin(), hits.end(), [](const EffectInfo& hit) { return !hit.effectName.empty(); });
}

namespace EventManager {
namespace {

constexpr const char* kTable = "SkillObjectEvent";
OrderedMap<Str, Ref<EventList>> events;

// Hits have columns of their own.
EffectInfo Read(const IES::IESClass& row, const char* name, const char* position, const char* rotation, const char* scale) {
  return {.time = static_cast<float>(row.GetOrDefault("EventTime")),
          .lifeTime = static_cast<float>(row.GetOrDefault("LifeTime")),
          .effectName = row.GetStringOrDefault(name),
          .position = ReadVector(row, position),
          .rotation = ReadVector(row, rotation),
          .scale = ReadVector(row, scale, {1, 1, 1})};
}

}  // namespace

void Load() {
  if (!IES::IESTableManager::Contains(kTable)) return;
  const auto table = IES::IESTableManager::GetTable(kTable);
  events.clear();
  for (const Str& name : table->GetCategoryList()) {
    const auto list = events[name] = Ref<EventList>::New();
    for (const Ptr<IES::IESClass> row : table->GetByCategory(name)) {
      const Str type = row->GetStringOrDefault("EventType");
      if (type == "Effect") {
        EffectInfo effect = Read(*row, "EffectName", "EffectPos", "EffectRot", "EffectScl");
        effect.effectType = row->GetStringOrDefault("EffectType"), effect.dummyName = row->GetStringOrDefault("DummyName");
        (effect.effectType == "End" ? list->endEffects : list->effects).push_back(effect);
      } else if (type == "HitTime" || type == "HitFail") {
        EffectInfo hit = Read(*row, "HitEffectName", "HitEffectPos", "HitEffectRot", "HitEffectScl");
        hit.effectType = type;
        list->hits.push_back(hit);
      }
    }
  }
}

Ref<const EventList> GetEventList(const Str& name) {
  if (name.empty()) return {};
  if (events.empty()) Load();
  const auto* list = events.Find(name);
  return list ? Ref<const EventList>(*list) : Ref<const EventList>();
}

void Reserve(bool reserveEffect) {
  if (events.empty()) Load();
  if (!reserveEffect) return;
  for (const auto& [name, list] : events)
    for (const auto* effects : {&list->effects, &list->hits, &list->endEffects})
      for (const EffectInfo& effect : *effects) EffectSystem::Reserve(effect.effectName);
}

}  // namespace EventManager
}  // namespace ovkSkillObject
