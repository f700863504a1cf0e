/*
 * Edits the rows of a data table and shows the chosen one in a room. RoomTableEditor does the
 * common part: choosing a row copies its columns into fields_, Set changes that copy, and Save
 * puts it into the row and writes the table. RoomSurfaceSetting and RoomItemSetting supply the
 * columns and a Show of their own. Update calls Show each frame until it returns true, because
 * models and textures arrive over several frames. RoomStudio sets up the room that all of this is
 * shown in.
 */
#include "frontend/tools/RoomTableEditor.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Xml/Places.h"
#include "engine/Application.h"
#include "engine/Assets/Bundles.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "frontend/house/RoomCustomizer.h"
#include "frontend/kit/Tables.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tools/ActorStudio.h"

using namespace engine;
using IES::IESClass;
namespace Tables = IES::IESTableManager;

LAYOUT_CLASS(RoomSurfaceSetting);
LAYOUT_CLASS(RoomItemSetting);
LAYOUT_CLASS(RoomStudio);

namespace {

// With three decimals, the same form that Save gives a rotation.
constexpr char kRotation[] = "Rotation", kLying[] = "(0.000,0.000,90.000)", kUpright[] = "(0.000,0.000,0.000)";

std::vector<Str> NamesOf(const IES::RowList& rows) {
  std::vector<Str> names;
  for (const auto& row : rows) names.push_back(row->ClassName());
  return names;
}

}  // namespace

// The table.

void RoomTableEditor::OnEnable() {
  // A table once taken is kept when the editor is switched off and on. Otherwise one that is
  // already loaded goes before reading the files.
  if (table_) return;
  if (Tables::Contains(tableId_))
    table_ = Ref<IES::IESTable>(Tables::GetTable(tableId_).get());
  else
    LoadTable();
}

// Reads the table anew from its files. If that fails, the one from before is registered again, and
// table_ still points to it, as it changes only on success.
bool RoomTableEditor::LoadTable() {
  if (Application::Platform != Application::PlatformKind::Editor) {
    Log::Error(Format("{0} can only be edited in the editor.", tableId_));
    return false;
  }
  // This reference keeps the old table alive after the Drop below, so that it can be put back.
  const Ref<IES::IESTable> before = table_;
  const Str own = before ? before->FileName : Str(Format("{0}/clientlib/load_when_boot/ies/{1}.xml", Application::DataPath, tableId_));
  Seq<Str> files = IES::Xml::FilesOf(tableId_);
  // If the known files don't include the table's own, only its own is read.
  if (!files.Contains(own)) files = {own};
  Tables::Drop(tableId_);
  for (const Str& file : files) {
    // A file can parse well and still not hold this table, so both are asked. What was read from
    // earlier files is dropped before the old table returns.
    if (Tables::Parse(file) && Tables::Contains(tableId_)) continue;
    Tables::Drop(tableId_);
    if (before) Tables::AddTable(before);
    Log::Error(Format("{0} can't be read.", file));
    return false;
  }
  table_ = Ref<IES::IESTable>(Tables::GetTable(tableId_).get());
  return true;
}

// Choosing.

void RoomTableEditor::Category(const Str& name) {
  category_ = name;
  UpdateAllClassNames();
}
void RoomTableEditor::UpdateAllClassNames() {
  if (!table_) return;
  names_ = NamesOf(table_->GetByCategory(category_));
  const Str* last = lastSelections_.Find(category_);
  // Goes back to the row last chosen in this category if it is still there, otherwise to the
  // first. A category without rows clears the choice.
  CurrentClassName(names_.empty() ? Str("") : last && std::ranges::count(names_, *last) ? Str(*last) : names_.front());
}
void RoomTableEditor::Select(int32_t step) {
  const auto at = std::ranges::find(names_, current_);
  // Covers the empty list as well, which would otherwise mean a division by zero below.
  if (at == names_.end()) return;
  const size_t count = names_.size();
  // Adding the count first lets a step back wrap around: from place 0 of 5, a step of -1 gives (0
  // + 5 - 1) % 5 = 4. This holds for steps back of up to the length of the list.
  CurrentClassName(Str(names_[(static_cast<size_t>(at - names_.begin()) + count + static_cast<size_t>(step)) % count]));
}
void RoomTableEditor::CurrentClassName(const Str& name) {
  const auto row = table_ && !name.empty() ? table_->TryGet(name) : nullptr;
  // Both names start out equal. className is the one that can be edited, while current_ remains
  // the name by which the table knows the row, and Save compares the two.
  current_ = className = row ? name : Str("");
  lastSelections_[category_] = current_;
  // A new object each time, so that no column of the row before lingers. Without a row it stays
  // empty, but it is there.
  fields_ = Ref<IESClass>::New();
  if (!row) return;
  for (const Column& column : Columns())
    fields_->Set(column.Name, row->ContainsKey(column.Name) ? row->GetPropertyOrEmpty(column.Name) : column.Missing);
  Changed();
}
void RoomTableEditor::Set(const Str& column, const IES::IESProperty& value) {
  // Changes the copy only. The row in the table keeps its old value until Save.
  fields_->ReplaceProperty(column, value);
  Changed();
}

// Changing.

void RoomTableEditor::Create() {
  // Only one row can bear the name kNew. Since Save refuses that name, a new row has to be renamed
  // before another can be created.
  if (!table_ || table_->Has(kNew)) return;
  for (const Column& column : Columns()) newInfo_[column.Name] = column.New;
  const auto row = Ref<IESClass>::New(category_, Str(kNew), table_->LastClassId + 1);
  for (const auto& [column, value] : newInfo_) row->Set(column, value);
  if (!table_->AddClass(row)) return;
  // Set before the list is rebuilt, because UpdateAllClassNames picks its choice from here. That
  // makes the new row the chosen one.
  lastSelections_[category_] = kNew;
  UpdateAllClassNames();
}

bool RoomTableEditor::Save() {
  const auto row = table_ && !current_.empty() ? table_->TryGet(current_) : nullptr;
  if (!row || className.empty() || className == kNew) return false;
  const bool isRenamed = !(className == current_);
  // Checked before any field is copied, so that a name already taken leaves the row untouched.
  if (isRenamed && table_->Has(className)) {
    Log::Error(Format("{0} has a row {1} already.", tableId_, className));
    return false;
  }
  for (const Column& column : Columns()) {
    // A rotation is read as a vector and written again with three decimals, so that it has the
    // same form however it was entered.
    const bool isTurn = std::string_view(column.Name) == kRotation;
    row->ReplaceProperty(column.Name, isTurn ? IES::IESProperty(ZelkorUtil::Vector3ToString(kit::ReadVector(*fields_, kRotation), "F3"))
                                             : fields_->GetPropertyOrEmpty(column.Name));
  }
  row->ClassName(className);
  if (!Write(*table_)) {
    // The row takes back the name that current_ still holds, so that the two agree for the next
    // attempt.
    row->ClassName(current_);
    return false;
  }
  if (!isRenamed) return true;
  // The table finds its rows by the names with which they came.
  lastSelections_[category_] = className;
  // The new name has been noted as the last selection above, so the renamed row is the chosen one
  // again once the list is rebuilt.
  const bool isLoaded = LoadTable();
  UpdateAllClassNames();
  return isLoaded;
}

void RoomTableEditor::Delete() {
  const auto at = std::ranges::find(names_, current_);
  if (!table_ || at == names_.end()) return;
  // The row before takes over the choice. Of A, B and C, deleting B chooses A. Deleting A notes an
  // empty name, which is not found, so that UpdateAllClassNames falls back to B, the first one
  // left.
  lastSelections_[category_] = at == names_.begin() ? Str("") : *(at - 1);
  table_->RemoveClass(current_);
  Write(*table_);
  UpdateAllClassNames();
}

// Showing.

Ptr<RoomManager> RoomTableEditor::Room() const {
  // As long as any studio is still getting ready there is no room, and Update tries again in the
  // next frame.
  for (const RoomStudio* studio : Scene::FindAll<RoomStudio>())
    if (!studio->IsReady()) return nullptr;
  const auto rooms = Scene::FindAll<RoomManager>();
  return rooms.empty() ? nullptr : rooms.front();
}
void RoomTableEditor::Update() {
  // Comes before the early return, so that loading goes on even while there is nothing to show.
  art_.Step();
  if (isShown_ || current_.empty()) return;
  if (const auto room = Room()) isShown_ = Show(*room);
}
Ref<Asset> RoomTableEditor::Art(Loads& loads, const Str& name, bool& isThere) {
  if (name.empty()) return {};
  const Loads::Record& record = loads.Get(name);
  // The flag is only ever cleared, so one flag can gather the results of several calls. An asset
  // that wasn't found counts as settled, or Show would wait for it forever. An empty name asks for
  // nothing and leaves the flag alone.
  isThere &= record.State == LoadState::Completed || record.State == LoadState::NotFound;
  return record.Asset;
}

// Surfaces.

std::vector<Str> RoomSurfaceSetting::AllFloorNames() const { return table_ ? NamesOf(table_->GetByCategory("Floor")) : std::vector<Str>(); }

std::vector<RoomTableEditor::Column> RoomSurfaceSetting::Columns() const {
  if (Category() == "FloorTile") return {{"Texture", "", ""}, {"Floor", "Floor_Basic", "Floor_Basic"}};
  if (Category() == "WallTile") return {{"Texture", "", ""}};
  return {{"Prefab", "", ""}, {kRotation, kLying, kUpright}};
}

// Returns false as long as art is under way and changes nothing in the room until then.
bool RoomSurfaceSetting::Show(RoomManager& room) {
  const bool isFloorTile = Category() == "FloorTile";
  bool isThere = true;
  if (!isFloorTile && Category() != "WallTile") {
    const auto model = Art(art_.Models, Fields().GetStringOrDefault("Prefab"), isThere);
    if (isThere)
      room.Surfaces.ChangeSurfaceMesh(Category() == "WallDecoration" ? SurfaceType::WallDecoration : SurfaceType::FloorDecoration, model,
                                      kit::ReadVector(Fields(), kRotation));
    return isThere;
  }
  // A floor tile names the row of the floor it lies on, and that row supplies the mesh and its
  // rotation. A wall tile has only its texture.
  const auto floor = isFloorTile ? table_->TryGet(Fields().GetStringOrDefault("Floor")) : nullptr;
  const auto mesh = floor ? Art(art_.Models, floor->GetStringOrDefault("Prefab"), isThere) : Ref<Asset>();
  // Asked for before the wait below, so that mesh and texture load side by side and change in the
  // same frame.
  const auto texture = Art(art_.Textures, Fields().GetStringOrDefault("Texture"), isThere);
  if (!isThere) return false;
  // Without a mesh the room keeps the floor it has, while a missing texture is passed on as an
  // empty picture.
  if (mesh) room.Surfaces.ChangeSurfaceMesh(SurfaceType::Floor, mesh, kit::ReadVector(*floor, kRotation));
  room.Surfaces.ChangeSurface(isFloorTile ? DeployTarget::Floor : DeployTarget::Wall,
                              {.Texture = texture ? texture->ToPicture() : Ref<Picture>()});
  return true;
}

// Furniture.

void RoomItemSetting::OnEnable() {
  ActorStudio::Globals::actorEnable = true;
  RoomTableEditor::OnEnable();
}
void RoomItemSetting::OnDisable() { ActorStudio::Globals::actorEnable = false; }

std::vector<RoomTableEditor::Column> RoomItemSetting::Columns() const {
  const bool hangs = Category() == "Wall";
  return {{"Prefab", "", ""},
          {"Width", 1, 0},
          {"Height", 1, 0},
          {"Depth", 1, 0},
          {"ActorScale", false, false},
          {kRotation, hangs ? kUpright : kLying, kUpright},
          {"Stretch", "None", "None"},
          {"Align", hangs ? "Center" : "None", "None"},
          {"Turn", "Flip", "Flip"},
          {"Layer", 1, 0}};
}
bool RoomItemSetting::Write(const IES::IESTable& table) const {
  Seq<Str> order;
  for (const Column& column : Columns()) order.Add(column.Name);
  return table.Save(false, order, false, false, true);
}

void RoomItemSetting::EditMode(bool isOn) {
  // Stores the new state and compares the old one, so setting the same mode again does nothing.
  if (std::exchange(editMode_, isOn) == isOn) return;
  // Forgets the item placed so far even when there is no room yet, so that the next Show in edit
  // mode places a new one.
  Changed();
  const auto room = Room();
  if (!room) return;
  if (!isOn && room->Items.IsDeploying()) room->Items.CancelDeployment();
  room->Items.isEditing = isOn;
}
void RoomItemSetting::Changed() {
  // -1 stands for no item placed yet, which makes Show add one with the current fields.
  handle_ = -1;
  RoomTableEditor::Changed();
}
// It stands there at once, and gets its model when that has come. The one before goes by itself.
bool RoomItemSetting::Show(RoomManager& room) {
  // Outside edit mode there is nothing to place, and true keeps Update from asking again. EditMode
  // calls Changed on every switch.
  if (!editMode_) return true;
  const IESClass& row = Fields();
  // Only the first call after a change places the item. The later ones find its handle and wait
  // for the model.
  if (handle_ == -1) {
    room.Items.isEditing = true;
    const bool hangs = Category() == "Wall";
    handle_ = room.Items.AddItem(CurrentClassName(),
                                 {.target = hangs ? DeployTarget::Wall : DeployTarget::Floor,
                                  .turnMode = row.GetEnumOrDefault("Turn", TurnMode::Flip),
                                  .layer = row.GetIntOrDefault("Layer"),
                                  .width = row.GetIntOrDefault("Width"),
                                  .height = row.GetIntOrDefault("Height"),
                                  .depth = row.GetIntOrDefault("Depth"),
                                  .x = hangs ? room.Grid.tileCount / 2 : -1,
                                  .y = hangs ? room.Grid.heightCount / 2 : -1,
                                  .wall = 1},
                                 true);
  }
  bool isThere = true;
  const auto model = Art(art_.Models, row.GetStringOrDefault("Prefab"), isThere);
  // The item may have been removed while its model was loading. It is skipped then, and Show still
  // comes to its end.
  if (const auto item = room.Items.FindItem(handle_); item && isThere)
    room.Items.ChangeItem(*item, model,
                          {kit::ReadVector(row, kRotation), row.GetEnumOrDefault("Stretch", StretchMode::None),
                           row.GetEnumOrDefault("Align", AlignMode::None), row.GetBoolOrDefault("ActorScale")});
  return isThere;
}

void RoomItemSetting::FitSize() {
  const auto room = Room();
  const auto item = room ? room->Items.FindItem(handle_) : nullptr;
  // Measures the model in the room, so the item has to be placed and have its model.
  if (!item || !item->child) return;
  Vector3 size;
  for (const MeshRenderer* mesh : item->child->GetComponentsBelow<MeshRenderer>()) {
    Vector3 low, high;
    mesh->Bounds(low, high);
    size = {std::max(size.x, high.x - low.x), std::max(size.y, high.y - low.y), std::max(size.z, high.z - low.z)};
  }
  // Width and depth are meant along the item's own axes, so x and z change places when it stands
  // turned: on wall 1, or on the floor when it doesn't face forward.
  if (item->target == DeployTarget::Wall ? item->wall == 1 : !item->IsForward()) std::swap(size.x, size.z);
  const auto tiles = [&](float length) {
    constexpr float kRounding = .001f;
    // Rounds up to whole tiles, at least one. With tiles of .5 a length of 1.2 takes 3, while
    // 1.0002 still takes 2, because the small deduction absorbs inexact bounds.
    return std::max(static_cast<int32_t>(std::ceil(length / room->Grid.TileInterval() - kRounding)), 1);
  };
  // Two sizes go straight into the copy and the third through Set, so that Changed runs once and
  // the item is placed anew with all three.
  fields_->ReplaceProperty("Width", tiles(size.x));
  fields_->ReplaceProperty("Height", tiles(size.y));
  Set("Depth", tiles(size.z));
}

// The room.

void RoomStudio::Awake() {
  // Reads the data only if nobody has done so before, as when the studio is started by itself.
  if (!Tables::Contains("CustomizeRoomSurface")) IES::ParseDataFolder(Application::DataPath);
  // Subscribed before the message below is sent, so that no event it sets off is missed.
  listening_ = RoomProxy::FromRoomEvent.Subscribe([this](const AnyEvent& message) { message.TellTo(*this); });
  Object().AddComponent<RoomCustomizer>();
  RoomProxy::AddRoomMessage(ToRoomMessage_Load{.WallName = "Wall_Basic",
                                               .WallTileName = "WallTile_000",
                                               .WallDecorationName = "WallDecoration_000",
                                               .FloorName = "Floor_Basic",
                                               .FloorTileName = "FloorTile_000",
                                               .OutdoorName = "Outdoor_000"});
}
