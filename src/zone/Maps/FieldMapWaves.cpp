// Areas that skills are about to hit, skill objects and summons, and waves of monsters.
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collections.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/SkillData.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/SkillData.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib {

using GameCommon::AreaShape;

static const Sym kOwnerHandle{"OwnerHandle"}, kLevel{"Level"}, kBTFileName{"BTFileName"}, kCreatedNpcByWave{"CreatedNpcByWave"};

// Skill areas.

void FieldMap::AddSkillArea(const SkillArea& area) { skillAreas_.push_back(area); }

void FieldMap::AddSkillArea(const SkillAreaMessage& areaMsg) {
  const auto row = IES::IESTableManager::GetClass("SkillObject", areaMsg.SkillObjName);
  if (!row) return Logger::Log::Error("FieldMap", "AddSkillArea - not found skill object : {0}", areaMsg.SkillObjName);
  SkillArea area;
  area.areaShape = row->GetEnumOrDefault("AreaShape", AreaShape::none);
  if (area.areaShape == AreaShape::none) return;
  area.offset = row->GetOrDefault("AreaOffset") + areaMsg.Skill->AddAreaOffset();
  area.areaMin = row->GetOrDefault("AreaMin") + areaMsg.Skill->AddAreaMin();
  area.areaMax = row->GetOrDefault("AreaMax") + areaMsg.Skill->AddAreaMax();
  area.width = row->GetOrDefault("AreaWidth");
  area.angle = row->GetOrDefault("AreaAngle");
  area.areaPos = areaMsg.SkillPos;
  area.skillOwnerHandle = areaMsg.SkillOwnerHandle;
  area.skillObjKey = areaMsg.SkillObjKey;
  area.totalHitTime = areaMsg.TotalHitTime;
  AddSkillArea(area);
}

void FieldMap::UpdateSkillArea() {
  std::erase_if(skillAreas_, [this](const SkillArea& area) { return area.totalHitTime < time_; });
}

bool FieldMap::IsTargetOnTheSkillArea(int32_t skillOwnerHandle, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius,
                                      Str& skillObjKey, double& totalHitTime) {
  skillObjKey = "";
  totalHitTime = 0;
  // Only the oldest area counts.
  for (const SkillArea& area : skillAreas_) {
    if (area.skillOwnerHandle != skillOwnerHandle) continue;
    if (!CheckSkillArea(area, skillOwnerLookDir, targetPos, targetRadius)) return false;
    skillObjKey = area.skillObjKey;
    totalHitTime = area.totalHitTime;
    return true;
  }
  return false;
}

bool FieldMap::CheckSkillArea(const SkillArea& area, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius) {
  const Vec2 center = area.areaPos + skillOwnerLookDir * area.offset;
  switch (area.areaShape) {
    case AreaShape::circle:
      return Util::Collision::IsInCircle(center, area.areaMin, area.areaMax, targetPos, targetRadius);
    case AreaShape::rectangle:
      return Util::Collision::IsInSquare(center, targetPos, targetRadius, area.areaMin, area.areaMax, area.width,
                                         Util::MATH::AngleToRadian(Util::MATH::VecToDegree(skillOwnerLookDir) + area.angle));
    case AreaShape::fan:
      return Util::Collision::IsInFan(center, skillOwnerLookDir, targetPos, targetRadius, area.areaMin, area.areaMax, area.angle);
    default:
      return false;
  }
}

bool FieldMap::TryGetSkillArea(std::string_view skillObjKey, Vec2& position, double& offset, double& range) {
  position = {};
  offset = range = 0;
  for (const SkillArea& area : skillAreas_) {
    if (area.skillObjKey != skillObjKey) continue;
    position = area.areaPos;
    offset = area.offset;
    range = area.areaMax;
    return true;
  }
  return false;
}

// Skill objects, summons and minions.

Ptr<FieldObject> FieldMap::AddFieldSkill(Ptr<FieldObject> owner, const SkillData& skill, std::string_view skillObjectName,
                                         const Ref<SkillUseInfo>& sui) {
  return FieldMapExtensions::AddFieldSkill(*this, owner, skill, skillObjectName, sui);
}

Ptr<FieldObject> FieldMap::AddFieldSkill(Ptr<FieldObject> owner, Ptr<IESClass> skillClass, const Ref<SkillPropertyInfo>& skillPropInfo,
                                         std::string_view skillObjectName, const Ref<SkillUseInfo>& sui) {
  return AddFieldSkill(owner, SkillData(*skillClass, skillPropInfo), skillObjectName, sui);
}

Ptr<FieldObject> FieldMap::AddSummonFieldObject(Ptr<FieldObject> owner, Ptr<IESClass> baseClass, Vec2 position, Vec2 lookdir,
                                                Ptr<IPropertyView> overridingProperties, Ptr<GameCommon::FieldObjectModelInfo> modelInfo) {
  if (!baseClass) return nullptr;
  PosInfo place;
  if (!CalcNearNavPoint({position, 0}, place.pos)) place.pos = {position, 0};
  FOCreationSettings settings;
  settings.Owner = owner;
  settings.OverridingPropertiesEarly = overridingProperties;
  if (modelInfo) {
    settings.CharacterContext = Ref<CharLoadInfo>::New();
    CharLoadInfo& look = *settings.CharacterContext;
    look.ClassId = baseClass->ClassId();
    look.JobId = modelInfo->JobClassId;
    look.StanceId = modelInfo->StanceClassId;
    look.Customize = modelInfo->Customize;
    look.Gender = modelInfo->Gender;
    for (const auto& worn : modelInfo->EquippedItems) {
      DbItemObject item;
      item.ClassId = worn.ClassId;
      item.Slot = worn.Slot;
      item.IsEquipped = true;
      look.Items.Add(item);
    }
  }
  const auto fo = FieldMapExtensions::AddFieldObject(*this, baseClass->Idspace(), baseClass, place, &settings);
  if (!fo) return nullptr;
  fo->LookDirection(lookdir);
  if (const auto summons = owner ? owner->ReferenceFieldObjects() : nullptr)
    summons->Add(fo->Handle(), ReferenceFieldObjectType::SummonFieldObject);
  return fo;
}

void FieldMap::RemoveMinionsByOwnerHandle(int32_t ownerHandle) {
  ForEachFieldObject([&](FieldObject& fo) {
    if (fo.HasTag("Minion") && fo.GetIntOrDefault(kOwnerHandle) == ownerHandle)
      Scripting::DOTHelper::Suicide(&fo, GameCommon::EDamageType::None);
    return true;
  });
}

// Waves.

namespace {

IES::PropertyDictionaryView ViewOf(const Dict<Str, IESProperty>& properties) {
  IES::PropertyDictionaryView view;
  for (const auto& [name, value] : properties) view.Add(name, value);
  return view;
}

// Creates the NPCs of a wave, each at a place from `choosePlace`.
Seq<Ptr<FieldObject>> CreateWave(FieldMap& map, IESClass& wave, const Seq<Str>& additionalTags,
                                 const Dict<Str, IESProperty>& preOverrideProps, const Dict<Str, IESProperty>& overrideProps,
                                 const Func<PathFinder::NavigationPoint()>& choosePlace) {
  auto early = ViewOf(preOverrideProps);
  auto late = ViewOf(overrideProps);
  if (!early.ContainsKey(kLevel)) early.Add(kLevel, wave.GetIntOrDefault(kLevel));
  if (!early.ContainsKey(kBTFileName) && wave.ContainsKey(kBTFileName)) early.Add(kBTFileName, wave.GetString(kBTFileName));
  if (!early.ContainsKey(kCreatedNpcByWave)) early.Add(kCreatedNpcByWave, wave.ClassName());
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  settings.OverridingProperties = &late;

  Seq<Ptr<FieldObject>> created{empty};
  for (const auto& [name, count] : GetStringIntDictionary(wave, "NpcNames")) {
    const auto row = IES::IESTableManager::GetClass("Npc", name);
    for (int32_t i = 0; i < count; ++i) {
      const auto npc = FieldMapExtensions::AddFieldObject(map, "Npc", row, {choosePlace(), 0}, &settings);
      if (!npc) continue;
      for (const Str& tag : additionalTags) npc->AddTag(tag);
      created.Add(npc);
    }
  }
  return created;
}

Ptr<IESClass> FindWave(std::string_view name) {
  const auto wave = IES::IESTableManager::GetClass("Waves", name);
  if (!wave) Logger::Log::Error("FieldMap", "not found wave : {0}", name);
  return wave;
}

}  // namespace

Seq<Ptr<FieldObject>> FieldMap::CreateWaveAroundPos(IESClass& wave, const Seq<Str>& additionalTags,
                                                    const Dict<Str, IESProperty>& preOverrideProps,
                                                    const Dict<Str, IESProperty>& overrideProps, Vec2 center, double rangeMin,
                                                    double rangeMax) {
  const Vec2 inside = center + IsInCollisionArea(center, rangeMax);
  return CreateWave(*this, wave, additionalTags, preOverrideProps, overrideProps, [&] { return GetRandPos(inside, rangeMin, rangeMax); });
}

Seq<Ptr<FieldObject>> FieldMap::CreateWaveByAnchor(IESClass& wave, const Seq<Str>& additionalTags,
                                                   const Dict<Str, IESProperty>& preOverrideProps,
                                                   const Dict<Str, IESProperty>& overrideProps, const Seq<Ptr<IESClass>>& anchors,
                                                   Vec2 position, double rangeMin, double rangeMax) {
  std::vector<Vec2> places;
  for (const auto anchor : anchors) places.push_back(GetVec3(*anchor, "AnchorPos").XZ());
  if (anchors.IsNull()) places.push_back(position);
  if (places.empty()) return Seq<Ptr<FieldObject>>(empty);
  return CreateWave(*this, wave, additionalTags, preOverrideProps, overrideProps,
                    [&] { return GetRandPos(Util::RandomSelect(places), rangeMin, rangeMax); });
}

void FieldMap::CreateWaveAroundTarget(int32_t senderHandle, std::string_view waveName, const Seq<Str>& additionalTags, Vec2 wavePoint) {
  const auto wave = FindWave(waveName);
  if (!wave) return;
  const Str targetName = wave->GetStringOrDefault("TargetName");
  const auto target =
      targetName.empty() ? GetFieldObject(senderHandle) : GetFieldObject([&](FieldObject& fo) { return fo.ClassName() == targetName; });
  if (!target) return;
  const auto range = GetIntRange(*wave, "GenRange");
  const Str type = wave->GetStringOrDefault("GenPositionType");
  Seq<Ptr<FieldObject>> created;
  if (type == "AroundTarget") {
    created = CreateWaveAroundPos(*wave, additionalTags, {}, {}, target->Position(), range.min, range.max);
  } else if (type == "Anchor") {
    const auto anchors = wave->Table()->GetByGroup(wave->GetStringOrDefault("GenArgs"));
    created = CreateWaveByAnchor(*wave, additionalTags, {}, {}, Seq<Ptr<IESClass>>(anchors), {}, range.min, range.max);
  } else if (type == "EventAnchor") {
    created = CreateWaveByAnchor(*wave, additionalTags, {}, {}, {}, wavePoint, range.min, range.max);
  }
  for (const auto npc : created) npc->Set("EscortQuestTarget", target->ClassName());
}

void FieldMap::CreateWaveAroundObj(int32_t objectHandle, std::string_view waveName, const Seq<Str>& additionalTag, double rangeMin,
                                   double rangeMax, const Dict<Str, IESProperty>& preOverrideProps,
                                   const Dict<Str, IESProperty>& overrideProps) {
  const auto fo = GetFieldObject(objectHandle);
  const auto wave = fo ? FindWave(waveName) : nullptr;
  if (!wave) return;
  const Vec2 center = fo->Position();
  const auto created = CreateWaveAroundPos(*wave, additionalTag, preOverrideProps, overrideProps, center, rangeMin, rangeMax);
  Seq<GameCommon::HandleWithCost> candidates{empty};
  for (const auto& [x, y, player] : clients_.GetList()) candidates.Add({player->Handle(), center.SqrDistanceTo(player->Position())});
  for (const auto npc : created)
    if (auto aggro = npc->AggroTable()) aggro->CandidatesForNextAggroTargets(candidates);
}

void FieldMap::RemoveWavesByTag(const Seq<Str>& additionalTags) {
  ForEachFieldObject([&](FieldObject& fo) {
    bool fits = fo.ContainsKey(kCreatedNpcByWave);
    for (const Str& tag : additionalTags) fits = fits && (tag.empty() || fo.HasTag(tag));
    if (fits) fo.Suicide();
    return true;
  });
}

}  // namespace ZoneServerLib
