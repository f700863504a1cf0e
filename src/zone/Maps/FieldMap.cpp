/*
 * Sets up and tears down one running map, answers for its names and start place, and divides its
 * ground into a grid of sectors. The constructor ties the map to its zone row and channel code;
 * Init then builds the grid, loads the monster generators and starts the script, and Exit takes
 * everything out again. Look-ups by position go through GetSectorCoordinate to a cell of grid_.
 * Sectors hold pointers to each other, so the grid must not grow or move once it is built.
 */
#include "zone/Maps/FieldMap.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Vec3.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/Mongen.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using ServiceCommon::ChannelStatus;
namespace Prop = ServiceCommon::IESNames::PropNames;

static constexpr std::string_view kLogger = "FieldMap";

FieldMap::FieldMap(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId)
    : engine_(engine),
      navInfo_(navInfo),
      channelId_(channelId),
      channelCode_(ServiceCommon::ChannelCodeParser::Parse(engine.DaemonId(), zone.ClassId(), channelId)),
      mongens_(std::make_unique<World::MongenManager>(*this)),
      packet_(std::make_unique<Packet::Message::PKS_ZC_FIELDMAP_IES>()) {
  // Throwing here means that the destructor, and with it Exit, doesn't run for this map.
  if (channelCode_.empty())
    throw FieldMapChannelCodeException(
        Format("ChannelCode is null. daemonId:{0}, classId:{1}, channelId:{2}", engine.DaemonId(), zone.ClassId(), channelId));
  // The row must be set before the limit is read, because the value comes from it.
  IES()->SetBaseClass(&zone);
  ClientCountLimit = GetIntOrDefault(Prop::ClientCountLimit);
}

FieldMap::~FieldMap() { Exit(); }

void FieldMap::Init() {
  Logger::Log::Debug(kLogger, "FieldMap Init {0} {1}({2})", ClassId(), ClassName(), ChannelCode());
  InitSector();
  if (const auto fog = engine_.ProbeForModule<Modules::FieldMapFogManager>())
    fog_ = fog->GetOrCreateMapFogTilesByGroup(IES()->GetBaseClass());
  // Null means that the map has no generator table, and no generators are loaded.
  if (const auto table = GetGenTable()) mongens_->LoadMongen(*table);
  // Needs both an engine that isn't local and a FieldBossSPK row named like this map.
  fieldBoss_.FieldBossEnable = !engine_.IsLocal() && IES::IESTableManager::TryGetClass("FieldBossSPK", ClassName());
  // A row without the setting gives ClientExists, which replaces the member's initial Always.
  UpdateCondition = IES()->GetBaseClass()->GetEnumOrDefault("UpdateCondition", FieldMapUpdateCondition::ClientExists);
  isTestZone_ = IES()->Category() == "Zone_test";
  Status = ChannelStatus::Open;
  // Subscribed before the script starts, so that property changes made in its OnCreate are noticed
  // too.
  propertyChanges_ = IES()->PropertyValueChanged().Subscribe(
      [this](Sym name, const IESProperty&, const IESProperty& to) { PropertyValueChanged(name, to); });
  InitScript();
  IsInited = true;
}

void FieldMap::InitScript() {
  script_ = Scripting::NewScript<Scripting::IFieldMapScript>(engine_, Script());
  if (script_) script_->OnCreate(this);
}

// The loop takes the first object until none is left, so it relies on ExecuteRemoval to take the
// object out of objects_; otherwise it wouldn't end.
void FieldMap::Exit() {
  while (!objects_.empty()) ExecuteRemoval(*objects_.front(), true);
  // Queued objects haven't entered the map yet, so they are disposed of directly instead of going
  // through a removal.
  for (auto& [handle, addition] : additions_) addition.fo->Dispose();
  additions_.clear();
  removals_.clear();
  if (navInfo_) navInfo_->Exit();
  clients_.Clear();
  handles_.Clear();
  propertyChanges_.End();
}

Ptr<IESTable> FieldMap::GetGenTable() {
  if (!GetBoolOrDefault("UseGenTable")) return nullptr;
  const Str name = ClassName();
  if (!name.empty()) return IES::IESTableManager::GetTable(name);
  Logger::Log::Error("ZoneServerLib", "{0}.{1} - Mongen table of name '{2}' was not found.", "FieldMap", "GetGenTable", name);
  return nullptr;
}

// The same place for everyone: player count, class and object are ignored here, and an override
// may use them.
Vec3 FieldMap::GetStartPosition(int32_t, int32_t, Ptr<FieldObject>) { return GetVec3(*this, "DefaultPos"); }

void FieldMap::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == FieldMapMsg::createWave) {
    const auto wave = IES::As<CreateWaveMessage>(msgBody);
    CreateWaveAroundTarget(sender->Handle(), wave->waveName, wave->additionalTags, wave->WavePoint.XY());
    // After the wave is created, escort NPCs that aren't on their way to another map are told that
    // monsters are near.
    for (const auto& fo : objects_)
      if (!fo->MovesToOtherMap() && fo->HasTag(EFOTag::Npc) && fo->GetBoolOrDefault("EscortNpc"))
        fo->OnReceiveScriptMsg(this, ScriptMsg::monsterNearBy);
  } else if (msgId == FieldMapMsg::removeWave) {
    const auto wave = IES::As<RemoveWaveMessage>(msgBody);
    RemoveWavesByTag({wave->tag, wave->tag2});
  }
}

// Called with the path of a changed file. It acts only if that is the file of this map's
// generators; a different file is passed over without a log line.
void FieldMap::OnReloadXmlData(std::string_view fullPath) {
  const auto fail = [&](std::string_view reason) {
    Logger::Log::Error(kLogger, "OnReloadXmlData error - {0} is null : [{1} : {2}]", reason, ClassName(),
                       mongens_->MongenIdspace().empty() ? "mongenIdspace is null" : mongens_->MongenIdspace());
  };
  if (mongens_->MongenFileName().empty()) return fail("MongenFileName");
  if (fullPath.empty()) return fail("fullPath");
  // Both paths are made absolute and compared without regard to case, so a relative path still
  // matches.
  if (!EqualsIgnoreCase(std::filesystem::absolute(fullPath).native(),
                        std::filesystem::absolute(mongens_->MongenFileName().view()).native()))
    return;
  const Str tableId = IES::IESTableManager::GetTableIdFromFile(fullPath);
  if (tableId.empty()) return;
  const auto table = IES::IESTableManager::GetTable(tableId);
  if (!table) return Logger::Log::Warn("OnReloadXmlData", "does not match with FileName and TableName");

  // Loops over a copy, because ExecuteRemoval changes objects_. Only objects whose generator still
  // exists are removed; players and other objects stay.
  for (const auto& fo : std::vector(objects_))
    if (!fo->Generator.expired()) ExecuteRemoval(*fo, true);
  // Loaded after the removal, so that the loop above can't catch objects of the new generators.
  mongens_->LoadMongen(*table);
}

// Names and data.

Str FieldMap::ToString() const { return Format("{0}({1}_{2})", ClassName(), ClassId(), channelId_); }

Str FieldMap::Name() const {
  const Str name = ClassName();
  return name.empty() ? "[UNKNOWN]" : name;
}

FieldMap::Descriptor FieldMap::Desc() const {
  return {Name(),
          ClassId(),
          ClassName(),
          channelId_,
          channelCode_,
          static_cast<int32_t>(objects_.size()),
          clients_.Count(),
          clients_.UnchangedSeconds(),
          Status};
}

// Anything but a plain Zone counts as an instance.
bool FieldMap::IsInstanceZone() { return FieldMapType != GameCommon::FieldMapType::Zone; }
Str FieldMap::Script() const { return GetStringOrDefault(Prop::Script); }
double FieldMap::ScriptUpdateTime() const { return GetOrDefault("UpdateInterval"); }
Ptr<PathFinder::NavInfo> FieldMap::NavInfo() { return navInfo_.get(); }
int32_t FieldMap::XBegin() const { return navInfo_->XOffset; }
int32_t FieldMap::YBegin() const { return navInfo_->YOffset; }

PathFinder::NavigationPoint FieldMap::BeginPos() {
  // Read on first use and then kept. A zero point means not read yet, so a DefaultPos of zero is
  // read again on each call, with the same result.
  if (beginPos_.Point == Vec3::zero && ContainsKey("DefaultPos")) beginPos_ = {GetVec3(*this, "DefaultPos"), 0};
  return beginPos_;
}

// The angle is in degrees, measured from the Y axis towards X: 0 gives (0, 1) and 90 gives about
// (1, 0). Without a DefaultDir the result is the same as for 0.
Vec2 FieldMap::LookPos() const {
  constexpr double kRadians = 0.0174532924f;
  if (!ContainsKey("DefaultDir")) return {0, 1};
  const double angle = GetOrDefault("DefaultDir") * kRadians;
  return {std::sin(angle), std::cos(angle)};
}

// Sectors.

void FieldMap::InitSector() {
  // Rounds up, so that a partly filled last sector still exists. If Sector::Size were 100, a
  // length of 250 would give 3 sectors and one of 200 would give 2.
  const auto count = [](int32_t length) { return length / Sector::Size + (length % Sector::Size != 0); };
  gridWidth_ = count(navInfo_->Width);
  gridHeight_ = count(navInfo_->Height);
  grid_.clear();
  // The neighbour pointers below point into this vector, so all sectors are placed before the
  // first pointer is taken.
  grid_.reserve(static_cast<size_t>(gridWidth_) * gridHeight_);
  for (int32_t y = 0; y < gridHeight_; ++y)
    for (int32_t x = 0; x < gridWidth_; ++x) grid_.emplace_back(x, y);
  for (Sector& sector : grid_) {
    std::vector<Sector*> neighbors;
    // Visits the 3 by 3 block around the sector. GetSector gives null beyond the edge, so in a
    // grid of at least 3 by 3 a corner gets 3 neighbours and an inner sector 8.
    for (int32_t x = sector.X() - 1; x <= sector.X() + 1; ++x)
      for (int32_t y = sector.Y() - 1; y <= sector.Y() + 1; ++y)
        if (const auto neighbor = GetSector(x, y); neighbor && neighbor != &sector) neighbors.push_back(neighbor.get());
    sector.SetNeighbor(std::move(neighbors));
  }
}

void FieldMap::GetSectorCoordinate(Vec2 position, int32_t& i, int32_t& j) {
  // nearbyint rounds halves to the even neighbour.
  i = (ToInt(std::nearbyint(position.X)) + XBegin()) / Sector::Size;
  // Moves the position by the mesh's offset, then divides. With an offset of 1000 and a sector
  // size of 100, 104.5 rounds to 104 and lands in index 11. The result isn't checked against the
  // grid; GetSector does that.
  j = (ToInt(std::nearbyint(position.Y)) + YBegin()) / Sector::Size;
}

Ptr<Sector> FieldMap::GetSector(int32_t col, int32_t row) {
  // Each bound is checked separately, since a column past the width would otherwise land in the
  // next row.
  if (col < 0 || row < 0 || col >= gridWidth_ || row >= gridHeight_) return nullptr;
  // Stored row by row: in a grid 4 wide, column 1 of row 2 is at index 9.
  return &grid_[col + static_cast<size_t>(row) * gridWidth_];
}

Ptr<Sector> FieldMap::GetSector(Vec2 position) {
  int32_t col, row;
  GetSectorCoordinate(position, col, row);
  return GetSector(col, row);
}

// Outside the grid the count is 0, so callers needn't check the range first.
int32_t FieldMap::GetSectorObjectCount(int32_t col, int32_t row) {
  const auto sector = GetSector(col, row);
  return sector ? static_cast<int32_t>(sector->Objects().size()) : 0;
}

int32_t FieldMap::GetSectorClientCount(int32_t col, int32_t row) {
  const auto sector = GetSector(col, row);
  return sector ? sector->ClientCount() : 0;
}

bool FieldMap::ContainsMapFogData(int32_t groupId) const { return fog_ && fog_->contains(groupId); }

Seq<Ptr<MapFogTile>> FieldMap::FindMapFogData(int32_t groupId) const {
  // Stays empty if the map has no fog data or the group is unknown. The pointers refer to tiles
  // that the fog data owns.
  Seq<Ptr<MapFogTile>> tiles{empty};
  if (const auto* group = fog_ ? fog_->Find(groupId) : nullptr)
    for (const auto& tile : *group) tiles.Add(tile.get());
  return tiles;
}

}  // namespace ZoneServerLib
