#include "zone/Scripting/ScriptUtil.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IFieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ScriptLib::Util {

using namespace ZoneServerLib;

static constexpr std::string_view kLogger = "ZonServerLib";
static const Sym kSummoner{"HandleOfSummoner"}, kOwnerFaction{"OwnerFaction"};

Ptr<IFieldObject> CreateNPC(IFieldMap& map, std::string_view monsterName, Vec2 position, double genAngle, double level,
                            const Dict<Sym, IESProperty>& additionalProps) {
  PosInfo place{{}, genAngle};
  if (!map.CalcNearNavPoint({position, 0}, place.pos) || place.pos.PolyId == 0) {
    Logger::Log::Warn(kLogger, "Invalid position when CreateNPC()");
    return nullptr;
  }
  const auto row = IES::IESTableManager::GetClass("Npc", monsterName);
  if (!row) {
    Logger::Log::Error(kLogger, "Not Found Npc when CreateNPC() {0}", monsterName);
    return nullptr;
  }
  const auto& point = place.pos.Point;
  IES::PropertyDictionaryView props{
      {"Level", level}, {"GenPos3dX", point.X}, {"GenPos3dY", point.Y}, {"GenPos3dZ", point.Z}, {"GenPosPolyId", place.pos.PolyId}};
  for (const auto& [name, value] : additionalProps) props.Add(name, value);
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &props;
  settings.Owner = map.GetFieldObject(props.GetIntOrDefault(kSummoner));
  return FieldMapExtensions::AddFieldObject(map, "Npc", row, place, &settings);
}

Ptr<IFieldObject> CreateNPC(IFieldObject& master, IFieldMap& map, std::string_view monsterName, Vec2 position, double genAngle,
                            double level, Dict<Sym, IESProperty> additionalProps) {
  if (!additionalProps.contains(kSummoner)) {
    additionalProps.Add(kSummoner, master.Handle());
    additionalProps.Set(kOwnerFaction, master.Faction());
  }
  return CreateNPC(map, monsterName, position, genAngle, level, additionalProps);
}

}  // namespace ScriptLib::Util
