#include "frontend/house/RoomPanel.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>
#include <sstream>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Device/Screen.h"
#include "engine/Figures/Figure.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Panel.h"
#include "engine/Ui/Widget.h"
#include "frontend/house/RoomCustomizer.h"

using namespace engine;

LAYOUT_CLASS(RoomPanel);

namespace {

constexpr char kBox[] = "None";  // a piece that is in no table
constexpr float kText = Root::kHeight / 20, kButtonHeight = Root::kHeight / 10;

float Width() { return Root::kHeight * Screen::Size().x / Screen::Size().y; }
Vector2 ButtonSize() { return {Width() * .15f, kButtonHeight}; }
bool Press(const Str& text) { return DevPanel::Button(text, kText, ButtonSize()); }
bool Choose(const Str& text, int32_t& chosen, int32_t count) { return DevPanel::Choose(text, chosen, count, kText, ButtonSize()); }
void AreaAtRight(float y) { DevPanel::Area({Width() * .85f, y}); }

bool IsBox(std::string_view preset) { return preset.empty() || preset == "None" || preset == "none"; }
Str FilePath() { return Format("{0}/{1}", Application::SavedPath, RoomPanel::kFile); }

void Write(pugi::xml_node node, const char* name, const Str& text) {
  if (!text.empty()) node.append_attribute(name) = std::string(text.view()).c_str();
}

}  // namespace

// The file.

bool RoomPanel::Save() const {
  if (!room_) return false;
  const RoomSurfaces& surfaces = Room().Surfaces;
  pugi::xml_document document;
  pugi::xml_node root = document.append_child("CustomizeList");
  Write(root, "Background", surfaces.BackgroundName());
  for (const DeployTarget target : {DeployTarget::Floor, DeployTarget::Wall}) {
    const bool hangs = target == DeployTarget::Wall;
    pugi::xml_node category = root.append_child("Category");
    Write(category, "Type", hangs ? "Wall" : "Floor");
    Write(category, "Surface", surfaces.Shown(target).Name);
    for (const auto& item : Room().Items.All()) {
      if (item->target != target || item->isTemporary) continue;
      pugi::xml_node node = category.append_child("Item");
      Write(node, "Preset", item->name);
      const std::pair<const char*, int32_t> numbers[] = {{"X", item->x},
                                                         {"Y", item->y},
                                                         {"RotationIndex", item->rotationIndex},
                                                         {"Wall", hangs ? item->wall : 0},
                                                         {"Width", item->width},
                                                         {"Height", item->height},
                                                         {"Depth", item->depth},
                                                         {"Layer", hangs ? 0 : item->layer},
                                                         {"Turn", hangs ? 0 : static_cast<int32_t>(item->turnMode)}};
      for (const auto& [name, number] : numbers) node.append_attribute(name) = number;
    }
  }
  std::ostringstream text;
  document.save(text, "  ");
  return Files::Write(FilePath(), text.str());
}

bool RoomPanel::Load() {
  if (!room_) return false;
  pugi::xml_document document;
  if (const Str file = FilePath(); Files::Exists(file)) {
    const Str text = Files::Read(file);
    const auto result = document.load_buffer(text.view().data(), text.view().size());
    if (!result || !document.child("CustomizeList")) {
      Log::Error(Format("{0} can't be read: {1}", file, result.description()));
      return false;
    }
  }
  Clear();
  // Things with names go by RoomProxy's messages, which need the tables.
  const bool hasTables = HasTables();
  const pugi::xml_node root = document.child("CustomizeList");
  const auto cover = [&](const char* name) {
    if (hasTables && *name) RoomProxy::AddRoomMessage(ToRoomMessage_ChangeSurface{name});
  };
  cover(root.attribute("Background").value());
  Room().Items.isLoading = true;
  for (const auto& category : root.children("Category")) {
    const bool isFloor = std::string_view(category.attribute("Type").value()) == "Floor";
    cover(category.attribute("Surface").value());
    for (const auto& item : category.children("Item")) {
      const auto number = [&](const char* name) { return item.attribute(name).as_int(); };
      const auto size = [&](const char* name) { return std::clamp(number(name), 1, Room().Grid.tileCount); };
      const Str preset = item.attribute("Preset").value();
      const int32_t wall = isFloor ? -1 : std::clamp(number("Wall"), 0, 1);
      if (hasTables && !IsBox(preset))
        RoomProxy::AddRoomMessage(
            ToRoomMessage_AddItem{.ItemName = preset, .X = number("X"), .Y = number("Y"), .Wall = wall, .Rotate = number("RotationIndex")});
      else
        AddBox({.target = isFloor ? DeployTarget::Floor : DeployTarget::Wall,
                .turnMode = static_cast<TurnMode>(std::clamp(number("Turn"), 0, 2)),
                .layer = number("Layer"),
                .width = size("Width"),
                .height = size("Height"),
                .depth = size("Depth"),
                .x = number("X"),
                .y = number("Y"),
                .wall = wall,
                .rotationIndex = number("RotationIndex")},
               false);
    }
  }
  Room().Items.isLoading = false;
  Room().Items.UpdateFloorTilesState();
  return true;
}

void RoomPanel::Clear() {
  Room().Surfaces.ChangeBackground(nullptr);
  Room().Items.ClearItems();
}

// The buttons.

void RoomPanel::Update() {
  if (!room_)
    if (const auto rooms = Scene::FindAll<RoomManager>(); !rooms.empty()) room_ = rooms.front();
  if (!room_) return;
  ShowFrame();
  if (!enableGUI) return;
  const RoomGrid& grid = Room().Grid;
  const auto item = Room().Items.Current();
  DevPanel::Area({0, 0});
  DevPanel::Label(
      Format("{0}x{1}x{2} ({3}, {4})", grid.tileCountX, grid.heightCount, grid.tileCountY, item ? item->x : 0, item ? item->y : 0), kText);
  if (!item && !Room().Items.IsDeploying()) deployType_ == DeployType::Box ? ShowNewItem() : ShowTable();
  if (item && !Room().Items.IsDragged()) ShowItem(*item);
  if (!Room().Items.IsDeploying()) ShowRoom();
}

void RoomPanel::ShowNewItem() {
  const bool hangs = new_.target == DeployTarget::Wall;
  if (HasTables() && Press("박스")) deployType_ = DeployType::Item;
  if (Press(hangs ? "벽면" : "바닥")) {
    new_.target = hangs ? DeployTarget::Floor : DeployTarget::Wall;
    if (!hangs) new_.height = std::min(new_.height, 6), new_.depth = std::min(new_.depth, 3);
  }
  const auto choose = [](const char* name, int32_t& size, int32_t most) {
    int32_t chosen = size - 1;
    Choose(Format("{0} {1}", name, size), chosen, most);
    size = chosen + 1;
  };
  choose("너비", new_.width, 10);
  choose("높이", new_.height, hangs ? 6 : 7);
  choose("깊이", new_.depth, hangs ? 3 : 10);
  if (!Press("추가")) return;
  Placement place = new_;
  place.x = place.y = -1, place.wall = 1;
  new_ = {.target = new_.target};
  AddBox(place, true);
}

// The rows of the tables, some at a time.
void RoomPanel::ShowTable() {
  constexpr int32_t kRows = 4;
  const bool isItem = deployType_ == DeployType::Item;
  if (Press(isItem ? "아이템" : "텍스쳐")) {
    deployType_ = isItem ? DeployType::Texture : DeployType::Box;
    tablePage_ = 0;
    return;
  }
  const char* table = isItem ? "CustomizeRoomItem" : "CustomizeRoomSurface";
  const IES::RowList rows = IES::IESTableManager::Contains(table) ? IES::IESTableManager::GetTable(table)->Rows() : IES::RowList{empty};
  if (rows.empty()) return;
  const auto count = static_cast<int32_t>(rows.size()), pages = (count + kRows - 1) / kRows;
  tablePage_ = std::min(tablePage_, pages - 1);
  Choose(Format("목록 {0}/{1}", tablePage_ + 1, pages), tablePage_, pages);
  for (int32_t i = tablePage_ * kRows; i < std::min(count, (tablePage_ + 1) * kRows); ++i) {
    const Str& name = rows[i]->ClassName();
    if (!Press(name)) continue;
    if (isItem)
      RoomProxy::AddRoomMessage(ToRoomMessage_AddItem{.ItemName = name, .IsTemporary = true});
    else
      RoomProxy::AddRoomMessage(ToRoomMessage_ChangeSurface{name});
  }
}

void RoomPanel::ShowItem(const RoomItem& item) {
  RoomItems& items = Room().Items;
  const bool isDeploying = items.IsDeploying();
  const int32_t handle = item.handle;
  const bool stands = item.target == DeployTarget::Floor;
  AreaAtRight(kButtonHeight);
  if (Press(isDeploying ? "취소" : "편집")) return isDeploying ? items.CancelDeployment() : items.Deploying(true);
  if (!isDeploying) {
    if (Press("삭제")) items.RemoveItem(handle);
    return;
  }
  if (stands && Press("회전")) items.RotateItem();
  if (items.GetDeployInfo(handle).deployable && Press("완료")) items.DeployItem();
}

void RoomPanel::ShowRoom() {
  AreaAtRight(Root::kHeight - 5 * kButtonHeight);
  RoomActors& actors = Room().Actors;
  if (!actors.FindActor(actor_)) {
    if (Press("액터 추가")) {
      GameObject& figure = GameObject::Create(kBox);
      PutModel(figure, "crate");
      actor_ = actors.AddActor(figure, -1, -1, 1);
    }
  } else if (Press("액터 삭제")) {
    actors.RemoveActor(actor_);
  }
  AreaAtRight(Root::kHeight - 3 * kButtonHeight);
  if (Press("저장하기")) Save();
  if (Press("불러오기")) Load();
  DevPanel::Area({0, Root::kHeight - 2 * kButtonHeight});
  if (Press("초기화")) Clear();
}

bool RoomPanel::HasTables() const { return static_cast<bool>(Room().Object().GetComponent<RoomCustomizer>()); }
void RoomPanel::AddBox(const Placement& place, bool isTemporary) {
  const int32_t handle = Room().Items.AddItem(kBox, place, isTemporary);
  if (const auto item = Room().Items.FindItem(handle)) Room().Items.ChangeItem(*item, nullptr, {});
}

void RoomPanel::ShowFrame() {
  if (!frame_) {
    frame_ = &GameObject::Create("Frame", &Object()).AddComponent<Line>();
    frame_->IsInWorld = true;
    frame_->Width = frame_->EndWidth = .02f;
    frame_->Color = frame_->EndColor = {0, 1, 0, .75f};
  }
  frame_->Points.clear();
  const auto item = Room().Items.Current();
  if (!item || !item->child) return;
  Vector3 low{INFINITY, INFINITY, INFINITY}, high = low * -1;
  for (const MeshRenderer* mesh : item->child->GetComponentsBelow<MeshRenderer>()) {
    Vector3 from, to;
    mesh->Bounds(from, to);
    low = {std::min(low.x, from.x), std::min(low.y, from.y), std::min(low.z, from.z)};
    high = {std::max(high.x, to.x), std::max(high.y, to.y), std::max(high.z, to.z)};
  }
  if (low.x > high.x) return;
  // All edges in one line: the bits say which sides of the box a corner lies on.
  for (const int corner : {0, 1, 5, 4, 0, 2, 3, 1, 3, 7, 5, 7, 6, 4, 6, 2})
    frame_->Points.push_back({corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z});
}
