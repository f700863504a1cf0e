#include "zone/Scripting/FieldMapExtensions.h"

#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/IFieldItem.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IFieldObject.h"
#include "zone/Contracts/IFieldObjectFactory.h"
#include "zone/Contracts/IGameEngine.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/SkillUseInfo.h"

namespace ZoneServerLib::FieldMapExtensions {

using Logger::Log::Error;

static void Require(IFieldMap& map, Ptr<IESClass> baseClass) {
  if (!map.GetEngine()) throw InvalidOperationError("Could not find GameEngine instance");
  if (!baseClass) throw InvalidOperationError("Could not find BaseClass");
}

static std::shared_ptr<IFieldObject> Create(IFieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass,
                                            Ptr<FOCreationSettings> settings = {}) {
  Require(map, baseClass);
  return map.GetEngine()->FieldObjectFactory()->Create(typeName, IES::GUIDGroup::CreateHandleTemporary(), baseClass, settings);
}

static Ptr<IFieldObject> Add(IFieldMap& map, IFieldObject& fo, std::string_view operation, Ptr<EnteredMapMessage> msg = {}) {
  try {
    map.AddFieldObject(&fo, msg);
  } catch (const AddFieldObjectException& error) {
    Error(operation, "{0}", error.what());
  }
  return &fo;
}

Ptr<IFieldObject> AddFieldObject(IFieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass, const PosInfo& startPos,
                                 Ptr<FOCreationSettings> settings) {
  constexpr std::string_view kName = "AddFieldObject";
  const auto& [pos, angle] = startPos;
  Require(map, baseClass);
  if (pos.HasInvalidPolyId()) {
    Error(kName, "StartPos has Invalid PolyId(ClassName: {0}, Pos: {1}, Map: {2})", baseClass->ClassName(),
          Format("{0}, {1}", pos.Point.X, pos.Point.Z), map.ClassName());
    return nullptr;
  }
  const auto fo = Create(map, typeName, baseClass, settings);
  fo->Position(pos.Point2D());
  fo->LookDirection(Vec2(1, 0).RotateAngle(angle));
  if (!fo->Navigator()) return Add(map, *fo, kName);
  if (typeName == "Npc") {
    fo->Set("GenAngle", angle);
    fo->Set("GenPos3dX", pos.Point.X);
    fo->Set("GenPos3dY", pos.Point.Y);
    fo->Set("GenPos3dZ", pos.Point.Z);
    fo->Set("GenPosPolyId", pos.PolyId);
  }
  EnteredMapMessage message;
  message.posYToAdd = pos.Point.Y;
  message.polyIdToAdd = pos.PolyId;
  return Add(map, *fo, kName, &message);
}

Ptr<IFieldObject> AddFieldItem(IFieldMap& map, int32_t itemClassId, Vec2 position) {
  const auto row = IES::IESTableManager::GetClass("Item", itemClassId);
  const auto fo = Create(map, "FieldItem", row);
  fo->Position(position);
  fo->Faction("Neutral");
  if (const auto item = fo->FieldItem()) item->Init(row);
  return Add(map, *fo, "AddFieldItem");
}

Ptr<IFieldObject> AddFieldSkill(IFieldMap& map, Ptr<IFieldObject> owner, Ptr<ISkillData> skillData, std::string_view skillObjectClassName,
                                const Ref<SkillUseInfo>& sui) {
  const auto row = IES::IESTableManager::GetClass("SkillObject", skillObjectClassName);
  if (!row) {
    Error("ZoneServerLib", "{0}.{1} - Skill Object of name '{2}' was not found", "IFieldMap", "AddFieldSkill", skillObjectClassName);
    return nullptr;
  }
  FOCreationSettings settings;
  settings.Owner = owner;
  settings.SkillData = skillData;
  settings.SkillUseInfo = sui;
  const auto fo = Create(map, "FieldSkill", row, &settings);
  fo->Faction("Neutral");
  return Add(map, *fo, "AddFieldSkill");
}

}  // namespace ZoneServerLib::FieldMapExtensions
