/*
 * Carries out the messages sent to the room and loads what they ask for. Update first handles the
 * waiting messages, which place items at once but only queue their models, pictures and surfaces;
 * the Load methods then work these queues off over the following frames. A room's load is answered
 * when the queues that IsLoading checks are empty. surfaceNames_ holds the lasting choice for each
 * category, so that a surface shown on trial can be taken back. In the yard, the time of day
 * chooses the scene, and a change of it is hidden behind a fade.
 */
#include "frontend/house/RoomCustomizer.h"

#include <utility>

#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Assets/Values.h"
#include "engine/Drawing/Light.h"
#include "engine/Wait.h"
#include "foundation/Util/RAND.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/kit/Tables.h"

using engine::Vector3, engine::Time::deltaTime;
using IES::IESClass, IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;
using RoomProxy::FromRoomEvent;

// Gathers the handles and positions of a room's items while On(ToRoomMessage_Load) adds them.
// Update holds it back until loading is over, so that the receiver hears of the items and of the
// finished load together.
struct LoadAnswer : Counted {
  FromRoomMessage_AddItemList Items;
};

namespace {

constexpr int32_t kTilesIndoor = 21, kTilesOutdoor = 32;
constexpr float kTiltIndoor = 28, kTiltOutdoor = 38;
constexpr Vector3 kLightIndoor{52, 255, 0};
constexpr float kShadowIndoor = .25f;
constexpr float kLimit = 5;  // seconds that a model or a picture may take

// The rights of the owner and of visitors, and those with HomeMode.
constexpr RoomSwitches kOwner{.enableItemDeployment = false, .enableItemDragMode = false},
    kVisitor{.enableItemSelect = false, .enableItemDeployment = false, .enableItemDragMode = false, .enableActorSelect = false},
    kHome{.enableActorSelect = false, .enableActorInteraction = false, .enableActorRandomMove = false};

bool IsNone(const Str& name) { return name.empty() || name == "None" || name == "none"; }
engine::Color ToColor(Vector3 color) { return {color.x, color.y, color.z, 1}; }
// "(r,g,b)" or "(r,g,b,a)"; white if that can't be read.
engine::Color ReadColor(const IESClass& row, IES::Key column) {
  const Seq<double> n = IES::GetDoubleArrayOrDefault(row, column);
  const auto at = [&](size_t i) { return i < n.size() ? static_cast<float>(n[i]) : 1.f; };
  return {at(0), at(1), at(2), at(3)};
}
// Categories that aren't listed here, "Floor" among them, count as the floor.
SurfaceType SurfaceOf(const Str& category) {
  for (const auto type : {SurfaceType::Wall, SurfaceType::FloorDecoration, SurfaceType::WallDecoration, SurfaceType::Outdoor})
    if (EnumName(type) == category) return type;
  return SurfaceType::Floor;
}
// These categories are shown by pictures and go through tiles_; the others are models and go
// through surfaces_.
bool IsTile(const Str& category) { return category == "FloorTile" || category == "WallTile" || category == "Background"; }

}  // namespace

void RoomCustomizer::Awake() {
  if (!Object().GetComponent<RoomManager>()) Object().AddComponent<RoomManager>();
}

void RoomCustomizer::Update() {
  // Messages come before the loading steps, so what they queue can start to load in the same
  // frame.
  for (RoomProxy::RoomMessage message; RoomProxy::TryGetRoomMessage(message);) message(*this);
  resources_.Step();
  LoadItems();
  LoadAttachments();
  LoadSurfaces();
  LoadTiles();
  if (answer_ && !IsLoading()) {
    // The answer is taken out before it is sent, so it goes out once for each load. The item list
    // comes ahead of the message that the room is loaded.
    const auto answer = std::exchange(answer_, {});
    FromRoomEvent(answer->Items);
    FromRoomEvent(FromRoomMessage_Load{});
  }
  // Indoors the time of day changes nothing, so the clock below runs only for the yard.
  if (roomId_ != ToRoomMessage_Load::kYard) return;
  nextTimeslotCheck_ -= deltaTime();
  if (nextTimeslotCheck_ > 0) return;
  const Timeslot before = timeslot_;
  UpdateTimeslot();
  // The routine starts only when the timeslot differs. From 14:00 to 15:00 it stays Day, and only
  // the next check is set.
  if (timeslot_ != before) StartRoutine(ChangeTimeslot(this));
}

void RoomCustomizer::OnDestroy() { resources_.Clear(); }

// Attachments in hung_ don't count here, so one that is slow doesn't hold back the answer or the
// fade-in.
bool RoomCustomizer::IsLoading() const { return !items_.empty() || !surfaces_.empty() || !tiles_.empty() || resources_.IsSceneLoading(); }

// Asks for an asset once a frame and adds up the time waited. isOver means only that the waiting
// has ended, be it by success, by a missing asset or after kLimit seconds, so callers still have
// to test the result for null.
Ref<engine::Asset> RoomCustomizer::Waiting::Get(Loads& loads, const Str& name, bool& isOver) {
  const Loads::Record& record = loads.Get(name);
  isOver = record.State == LoadState::Completed || record.State == LoadState::NotFound || Seconds > kLimit;
  Seconds += deltaTime();
  return record.Asset;
}

// The room's users and their rights.

void RoomCustomizer::On(const ToRoomMessage_Init& message) {
  Room().Can = kOwner;
  // A right remembered from an earlier trial of a surface must not come back over the new set.
  couldSelectItems_.reset();
  if (message.Response) message.Response(Room().Camera.mainCamera.get());
}
void RoomCustomizer::On(const ToRoomMessage_Visit&) {
  Room().Can = kVisitor;
  couldSelectItems_.reset();
}
void RoomCustomizer::On(const ToRoomMessage_HomeMode& message) {
  if (message.HomeMode) {
    // Walks, uses and the selection end first, while the old rights still hold; then the whole set
    // is replaced.
    On(ToRoomMessage_StopAllActors{});
    if (Room().Actors.Current()) Room().Actors.SelectActor(-1);
  }
  Room().Can = message.HomeMode ? kHome : kOwner;
}

void RoomCustomizer::On(const ToRoomMessage_AddActor& message) {
  RoomActors& actors = Room().Actors;
  AStar::Coordinate at{message.X, message.Y};
  auto angle = static_cast<float>(message.Angle);
  // Only a PC stands where the message says. Others get a free tile and a random multiple of 45
  // degrees.
  if (message.ActorType != EActorType::PC) {
    at = Room().Grid.FindActorDeployableTile();
    angle = 45 * static_cast<float>(Util::RAND::RangeInt(0, 8));
  }
  // Without a figure the handle is -1. The answer is sent all the same, so the sender can match it
  // to its MappingKey.
  const int32_t handle = message.Actor ? actors.AddActor(*message.Actor, at.X, at.Y, message.Scale) : -1;
  if (const auto actor = actors.FindActor(handle)) {
    actors.RotateActor(*actor, angle);
    actor->isLocked = message.Locked;
    actor->selectable = message.Selectable;
    // This takes away the use of furniture only; talking with other actors stays as it was.
    if (!message.Interactable) actor->enableInteractItem = false;
  }
  FromRoomEvent(FromRoomMessage_AddActor{message.ActorType, message.MappingKey, handle});
  if (message.Selected) actors.SelectActor(handle);
}
void RoomCustomizer::On(const ToRoomMessage_SelectActor& message) {
  const auto now = Room().Actors.Current();
  // Selecting the same actor again is skipped. -1 stands for nobody, so it does nothing when
  // nobody is selected.
  if (message.Handle != (now ? now->handle : -1)) Room().Actors.SelectActor(message.Handle);
}
void RoomCustomizer::On(const ToRoomMessage_StopAllActors&) {
  Room().Actors.StopAllActors();
  Room().Actors.StopAllInteractions();
}
void RoomCustomizer::On(const ToRoomMessage_RotateActor& message) {
  if (const auto actor = Room().Actors.FindActor(message.Handle)) Room().Actors.RotateActor(*actor, message.Angle);
}
void RoomCustomizer::On(const ToRoomMessage_InteractItem&) {
  // Both sides come from the present selection: the current actor, or -1 if there is none, goes to
  // the current item.
  const auto actor = Room().Actors.Current();
  Room().Actors.MoveActorToItemForInteraction(actor ? actor->handle : -1, Room().Items.CurrentHandle());
}

// Furniture.

void RoomCustomizer::On(const ToRoomMessage_Load& message) {
  RoomManager& room = Room();
  const bool isIndoor = message.RoomId < ToRoomMessage_Load::kYard;
  roomId_ = message.RoomId;
  const int32_t tiles = isIndoor ? kTilesIndoor : kTilesOutdoor;
  room.ChangeTileCount(tiles, tiles, isIndoor ? 1 : 0);
  room.Camera.cameraTiltMax = isIndoor ? kTiltIndoor : kTiltOutdoor;
  // What still waits for the old room is dropped, or it would turn up in the new one.
  items_.clear(), hung_.clear(), surfaces_.clear(), tiles_.clear();
  room.Items.ClearItems();

  // If an earlier load hasn't been answered yet, its answer is replaced here and isn't sent.
  answer_ = Ref<LoadAnswer>::New();
  // The flag is on while the items are added in one go; the floor tiles are brought up to date
  // once, after the loop.
  room.Items.isLoading = true;
  for (const ToRoomMessage_Load::Item& item : message.Items) {
    const int32_t handle = AddItem(item.ItemName, item.x, item.y, item.wall, item.rotate, false);
    const auto added = room.Items.FindItem(handle);
    // An item without a name or a table row has no handle, and so it is missing from both lists of
    // the answer.
    if (!added) continue;
    answer_->Items.MappingDic[item.MappingKey] = handle;
    answer_->Items.PositionDic[handle] = room.Items.GetItemPosition(*added);
  }
  room.Items.isLoading = false;
  room.Items.UpdateFloorTilesState();

  // For the yard the names stay empty, since its look comes from a scene.
  surfaceNames_.clear();
  if (isIndoor)
    surfaceNames_ = {
        {"Floor", message.FloorName},    {"FloorTile", message.FloorTileName}, {"FloorDecoration", message.FloorDecorationName},
        {"Wall", message.WallName},      {"WallTile", message.WallTileName},   {"WallDecoration", message.WallDecorationName},
        {"Outdoor", message.OutdoorName}};
  // ApplySurfaces chooses the yard's scene by timeslot_, so the time has to be read first.
  UpdateTimeslot();
  ApplySurfaces();
}

void RoomCustomizer::On(const ToRoomMessage_AddItem& message) {
  const int32_t handle = AddItem(message.ItemName, message.X, message.Y, message.Wall, message.Rotate, message.IsTemporary);
  const auto item = Room().Items.FindItem(handle);
  if (!item) return;
  // A MappingKey of 0 marks the item as temporary in the answer, and Guid and Handle are then left
  // at their defaults. The place and whether it fits are told in both cases.
  FromRoomMessage_AddItem answer{.Temp = message.MappingKey == 0,
                                 .Deployable = Room().Items.GetDeployInfo(handle).deployable,
                                 .Position = Room().Items.GetItemPosition(*item)};
  if (!answer.Temp) answer.Guid = message.MappingKey, answer.Handle = handle;
  FromRoomEvent(answer);
}
void RoomCustomizer::On(const ToRoomMessage_RemoveItem& message) {
  for (const int32_t handle : message.Handles) Room().Items.RemoveItem(handle);
}
void RoomCustomizer::On(const ToRoomMessage_TryDeployment& message) {
  const DeployInfo info = Room().Items.GetDeployInfo(Room().Items.CurrentHandle());
  if (message.Response) message.Response(info.handle == Room().Items.CurrentHandle(), info);
}
void RoomCustomizer::On(const ToRoomMessage_DetachObjectFromItem& message) {
  // An attachment that is still loading is taken out of the queue too; otherwise it would be hung
  // up after it was detached.
  std::erase_if(hung_,
                [&](const Hung& each) { return each.Message.Handle == message.Handle && each.Message.TargetName == message.TargetName; });
  Room().Items.AttachObjectToItem(message.Handle, nullptr, message.TargetName);
}
void RoomCustomizer::On(const ToRoomMessage_ChangeItemBillboardTexture& message) {
  Room().Items.ChangeItemBillboardTexture(message.Handle, message.Billboard, message.Texture, message.Scale);
}

// Places the item by its table row and returns its handle before the model is there. The result is
// -1 if the name is empty, "None" or not in the table. Only the category "Wall" goes on a wall.
int32_t RoomCustomizer::AddItem(const Str& name, int32_t x, int32_t y, int32_t wall, int32_t rotate, bool isTemporary) {
  const auto row = IsNone(name) ? nullptr : FindRow("CustomizeRoomItem", name);
  if (!row) return -1;
  const Placement place{.target = row->Category() == "Wall" ? DeployTarget::Wall : DeployTarget::Floor,
                        .turnMode = row->GetEnumOrDefault("Turn", TurnMode::Flip),
                        .layer = row->GetIntOrDefault("Layer"),
                        .width = row->GetIntOrDefault("Width"),
                        .height = row->GetIntOrDefault("Height"),
                        .depth = row->GetIntOrDefault("Depth"),
                        .x = x,
                        .y = y,
                        .wall = wall,
                        .rotationIndex = rotate};
  ItemLoad load;
  load.Handle = Room().Items.AddItem(name, place, isTemporary);
  load.Prefab = row->GetStringOrDefault("Prefab");
  load.How = {ReadVector(*row, "Rotation"), row->GetEnumOrDefault("Stretch", StretchMode::None),
              row->GetEnumOrDefault("Align", AlignMode::None), row->GetBoolOrDefault("ActorScale")};
  items_.push_back(load);
  return load.Handle;
}

// Loads one model in a frame, so that a room full of furniture doesn't halt the picture.
void RoomCustomizer::LoadItems() {
  while (!items_.empty()) {
    // True from the start, because an item without a Prefab asks for nothing and is over at once.
    bool isOver = true;
    ItemLoad& next = items_.front();
    const auto model = next.Prefab.empty() ? nullptr : next.Get(resources_.Models, next.Prefab, isOver);
    // The queue keeps its order: the first item holds up those behind it until it is loaded,
    // missing or out of time.
    if (!isOver) return;
    // The entry is copied because pop_front ends the life of what next refers to.
    const ItemLoad load = next;
    items_.pop_front();
    const auto item = Room().Items.FindItem(load.Handle);
    // The item may have been removed while its model was loading. It is skipped, and the next one
    // gets its turn in the same frame.
    if (!item) continue;
    Room().Items.ChangeItem(*item, model, load.How);
    // Without a model the item gets no interactions, and as nothing was put up, the loop goes on
    // to the next.
    if (!model) continue;
    ApplyItemInteraction(*item);
    return;
  }
}
void RoomCustomizer::LoadAttachments() {
  if (hung_.empty()) return;
  bool isOver = false;
  const auto object = hung_.front().Get(resources_.Models, hung_.front().Message.PrefabName, isOver);
  if (!isOver) return;
  // Copied before pop_front, as the message is still needed afterwards.
  const ToRoomMessage_AttachObjectToItem message = hung_.front().Message;
  hung_.pop_front();
  if (object) Room().Items.AttachObjectToItem(message.Handle, object, message.TargetName, message.Scale, message.Invert);
}

// Reads from the tables how actors can use this item: from which tiles, in what pose, for how long
// and with which events. It is called once the model is in place, and each use is kept under its
// row's ClassId.
void RoomCustomizer::ApplyItemInteraction(RoomItem& item) {
  const auto events = IES::IESTableManager::GetTable("CustomizeRoomItemInteractEvent");
  for (const auto& row : GetByCategory("CustomizeRoomItemInteraction", item.name)) {
    Interaction use;
    bool isAnywhere = false;
    for (const int32_t side : {0, 1, 2, 3}) {
      // Sides count from 0 and columns from 1: side 0 reads "Range1", side 3 reads "Range4".
      use.Ranges[side] = IES::GetIntArrayOrDefault(*row, Format("Range{0}", side + 1));
      isAnywhere |= !use.Ranges[side].empty();
    }
    // A use with no range on any of the four sides can't be reached from anywhere, so it is left
    // out.
    if (!isAnywhere) continue;
    use.Angle = row->GetIntOrDefault("Angle");
    use.Target = row->GetStringOrDefault("Target");
    use.Attach = row->GetStringOrDefault("Attach");
    // The actor is moved if the row has a Point, even one of 0,0, or names a Target. That is why
    // the column's presence is tested and not its value.
    use.Move = row->ContainsKey("Point") || !use.Target.empty();
    const Util::Vec2 point = IES::GetVec2(*row, "Point", {});
    use.Point = {static_cast<float>(point.X), static_cast<float>(point.Y)};
    use.Height = static_cast<float>(row->GetOrDefault("Height"));
    use.Time = static_cast<float>(row->GetOrDefault("Time"));
    use.Animation = row->GetStringOrDefault("Animation");
    use.Loop = row->GetIntOrDefault("Loop");
    use.LoopActor = row->GetIntOrDefault("LoopActor");
    for (const Str& group : IES::GetStringArray(*row, "EventGroup")) {
      // The group is added even if it has no events, so that the index in EventGroups matches the
      // order in the row.
      auto& listed = use.EventGroups.emplace_back();
      if (!events) continue;
      for (const auto& event : events->GetByCategory(item.name))
        if (event->SubCategory() == group)
          listed.push_back({.Type = event->GetStringOrDefault("Type"),
                            .Time = static_cast<float>(event->GetOrDefault("Time")),
                            .Name = event->GetStringOrDefault("Name"),
                            .Target = event->GetStringOrDefault("Target"),
                            .Position = ReadVector(*event, "Position"),
                            .Rotation = ReadVector(*event, "Rotation"),
                            .Scale = ReadVector(*event, "Scale", {1, 1, 1}),
                            .Volume = static_cast<float>(event->GetOrDefault("Volume", 1)),
                            .Id = event->GetIntOrDefault("TargetID", event->ClassId())});
      // Effects are reserved now, before the first use calls for them.
      for (const InteractEvent& event : listed)
        if (event.Type == "Effect") EffectSystem::Reserve(event.Name);
    }
    item.interactions[row->ClassId()] = std::move(use);
  }
}

// Surfaces.

void RoomCustomizer::On(const ToRoomMessage_ChangeSurface& message) {
  // A trial switches off the selection of items, and a lasting change gives it back. Only the
  // first trial remembers the old right: if that was true, a second trial finds false, but
  // couldSelectItems_ is already set and stays true.
  if (!message.IsTemporary)
    SelectItemsAgain();
  else if (const bool could = std::exchange(Room().Can.enableItemSelect, false); !couldSelectItems_)
    couldSelectItems_ = could;
  ChangeSurface(message.ItemName, message.IsTemporary);
}
void RoomCustomizer::SelectItemsAgain() {
  // If no trial came before, there is nothing remembered and the right is left alone.
  if (couldSelectItems_) Room().Can.enableItemSelect = *couldSelectItems_;
  couldSelectItems_.reset();
}
void RoomCustomizer::On(const ToRoomMessage_RevertSurface& message) {
  SelectItemsAgain();
  const auto row = IsNone(message.ItemName) ? nullptr : FindRow("CustomizeRoomSurface", message.ItemName);
  // The message names the surface on trial, and only its category matters here. Trials aren't
  // written to surfaceNames_, so the last lasting name is still there and is put on again.
  if (row) ChangeSurface(surfaceNames_[row->Category()], false);
}

// Models are queued in surfaces_, pictures in tiles_. A tile row can name a Floor that it needs;
// that model is queued as well, and LoadTiles waits for it.
void RoomCustomizer::ChangeSurface(const Str& name, bool isTemporary) {
  const auto row = IsNone(name) ? nullptr : FindRow("CustomizeRoomSurface", name);
  if (!row) return;
  const Str category = row->Category();
  if (!IsTile(category)) return ChangeSurfaceMesh(name, isTemporary);
  if (const Str floor = row->GetStringOrDefault("Floor"); !IsNone(floor)) ChangeSurfaceMesh(floor, isTemporary);
  SurfaceLoad load;
  load.Row = row, load.IsTemporary = isTemporary;
  // One entry for each category: a newer choice replaces one that is still loading, so quick
  // changes don't pile up.
  tiles_[category] = load;
}
void RoomCustomizer::ChangeSurfaceMesh(const Str& name, bool isTemporary) {
  const auto row = IsNone(name) ? nullptr : GetClass("CustomizeRoomSurface", name);
  if (!row) return;
  if (!row->GetStringOrDefault("Prefab").empty()) {
    SurfaceLoad load;
    load.Row = row, load.IsTemporary = isTemporary;
    surfaces_.push_back(load);
  } else if (row->Category() == "Outdoor") {
    Room().Surfaces.ChangeSurfaceMesh(SurfaceType::Outdoor, nullptr);
  }
}

void RoomCustomizer::ApplySurfaces() {
  // Sunrise and Sunset share "Farm_Sunset".
  const char* const scene = roomId_ != ToRoomMessage_Load::kYard ? ""
                            : timeslot_ == Timeslot::Day         ? "Farm_Day"
                            : timeslot_ == Timeslot::Night       ? "Farm_Night"
                                                                 : "Farm_Sunset";
  if (*scene) {
    // In the yard the room's own surfaces go and the scene takes their place.
    Room().Surfaces.ClearSurfaces();
    return ShowScene(scene);
  }
  resources_.UnloadScene();
  Room().Surfaces.SetLightSetting(RoomSurfaces::LightType::Spot, kLightIndoor, kShadowIndoor);
  // The loop walks over a copy, so it doesn't depend on surfaceNames_ staying unchanged meanwhile.
  for (const auto& [category, name] : OrderedMap(surfaceNames_)) ChangeSurface(name, false);
}

// Puts up at most one surface in a frame, in the order of the queue. One whose model didn't load
// is dropped and the next is tried.
void RoomCustomizer::LoadSurfaces() {
  while (!surfaces_.empty()) {
    bool isOver = false;
    SurfaceLoad& next = surfaces_.front();
    const auto model = next.Get(resources_.Models, next.Row->GetStringOrDefault("Prefab"), isOver);
    if (!isOver) return;
    const SurfaceLoad load = next;
    surfaces_.pop_front();
    if (!model) continue;
    // The name is kept only once the model is there and isn't a trial, so a failed load leaves the
    // earlier choice in place.
    if (!load.IsTemporary) surfaceNames_[load.Row->Category()] = load.Row->ClassName();
    return Room().Surfaces.ChangeSurfaceMesh(SurfaceOf(load.Row->Category()), model, ReadVector(*load.Row, "Rotation"));
  }
}

// Tiles wait for what they lie on.
void RoomCustomizer::LoadTiles() {
  if (!surfaces_.empty()) return;
  for (auto& [category, load] : tiles_) {
    const IESClass& row = *load.Row;
    const auto picture = [&, &load = load](const char* column, bool& isOver) -> Ref<engine::Picture> {
      const Str name = row.GetStringOrDefault(column);
      // A column without a name has nothing to wait for and gives no picture.
      isOver = true;
      const auto asset = name.empty() ? Ref<engine::Asset>() : load.Get(resources_.Textures, name, isOver);
      return asset ? asset->ToPicture() : Ref<engine::Picture>();
    };
    bool isOver = false, isOverToo = false;
    // Both pictures are asked for in the same frame, so the second doesn't have to wait for the
    // first.
    RoomSurfaces::Tiles tiles{.Texture = picture("Texture", isOver), .AddTexture = picture("AddTexture", isOverToo)};
    // Another category may be ready already, so the loop goes on instead of returning.
    if (!isOver || !isOverToo) continue;
    const SurfaceLoad done = load;
    // The key is copied because category refers into the entry that is being removed. The loop
    // must not go on after this, and each way from here returns.
    tiles_.Remove(Str(category));
    // AddTexture may be missing, but without the main picture the surface stays as it is.
    if (!tiles.Texture) return;
    if (!done.IsTemporary) surfaceNames_[done.Row->Category()] = done.Row->ClassName();
    // A background needs only its picture and name; scale and colors are for floor and wall.
    if (done.Row->Category() == "Background") return Room().Surfaces.ChangeBackground(tiles.Texture, done.Row->ClassName());
    const Util::Vec2 scale = IES::GetVec2(*done.Row, "TextureScale", {1, 1});
    tiles.TextureScale = {static_cast<float>(scale.X), static_cast<float>(scale.Y)};
    tiles.TextureColor = ToColor(ReadVector(*done.Row, "TextureColor", {1, 1, 1}));
    tiles.SimpleColor = ToColor(ReadVector(*done.Row, "SimpleColor", {1, 1, 1}));
    tiles.AddColor = ReadColor(*done.Row, "AddTextureColor");
    tiles.Name = done.Row->ClassName();
    return Room().Surfaces.ChangeSurface(done.Row->Category() == "WallTile" ? DeployTarget::Wall : DeployTarget::Floor, tiles);
  }
}

// Outside.

void RoomCustomizer::ShowScene(const Str& name) {
  const auto row = FindRow("CustomizeRoomSurface", name);
  if (!row) return resources_.UnloadScene();
  resources_.LoadScene(row->GetStringOrDefault("AssetBundle"), row->GetStringOrDefault("Scene"));
  engine::Surroundings& now = engine::Surroundings::Now;
  // Starts from the defaults, so that fog from the scene before doesn't stay when this row has
  // none.
  now = {};
  if (row->GetBoolOrDefault("EnableFog")) {
    now.FogBegins = static_cast<float>(row->GetOrDefault("FogStart", 25)),
    now.FogEnds = static_cast<float>(row->GetOrDefault("FogEnd", 100));
    const Str color = row->GetStringOrDefault("FogColor", "808080");
    // The bool serves as an offset: "#808080" is cut by 1 and "808080" by 0, and both read the
    // same.
    now.Fog = engine::art::ReadColor(color.view().substr(color.view().starts_with('#')));
  }
  Room().Surfaces.SetLightSetting(RoomSurfaces::LightType::Directional, ReadVector(*row, "LightAngle", kLightIndoor),
                                  static_cast<float>(row->GetOrDefault("ShadowStrength", kShadowIndoor)));
}

// Each bound belongs to the later slot: 5 to 7 is Sunrise, 8 to 16 Day, 17 to 19 Sunset, and 20 to
// 4 Night.
Timeslot TimeslotAt(DateTime local) {
  const int32_t hour = local.Hour();
  return hour < 5 || hour >= 20 ? Timeslot::Night : hour < 8 ? Timeslot::Sunrise : hour < 17 ? Timeslot::Day : Timeslot::Sunset;
}
void RoomCustomizer::UpdateTimeslot() {
  const DateTime now = LocalTime();
  timeslot_ = TimeslotAt(now);
  // Seconds to the next full hour: at 14:20:30 it is 3600 - 1200 - 30 = 2370. Timeslots change
  // only on the hour, so one check an hour is enough.
  nextTimeslotCheck_ = static_cast<float>(3600 - 60 * now.Minute() - now.Second());
}
// Changes the yard's scene out of sight: it asks for the fade, waits .3 seconds, changes the scene
// and fades in again once nothing is loading. The wait has to follow ApplySurfaces, which is what
// starts the loading.
Routine<engine::Wait> RoomCustomizer::ChangeTimeslot(engine::Live<RoomCustomizer> room) {
  FromRoomEvent(FromRoomMessage_FadeOut{});
  auto dark = engine::Wait::Seconds(.3f);
  co_yield dark;
  room->ApplySurfaces();
  auto loading = engine::Wait::While([room] { return room->IsLoading(); });
  co_yield loading;
  FromRoomEvent(FromRoomMessage_FadeIn{});
}
