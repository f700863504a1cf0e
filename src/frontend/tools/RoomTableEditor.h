// The tables of what a room is made of, while they are edited: the rows of one category at a time, and how the chosen one looks in the
// room of the scene. Windows for them can be built upon this; the scenes are "RoomSurfaceSetting" and "RoomItemSetting".
#pragma once

#include <span>
#include <vector>

#include "base/OrderedMap.h"
#include "data/IES/IESTable.h"
#include "frontend/house/RoomManager.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/house/RoomResources.h"

class RoomTableEditor : public engine::Component {
 public:
  static constexpr char kNew[] = "ClassName";  // a row that has no name yet; it can't be saved as that

  Str className = "";  // under which the row is saved

  const Str& Category() const { return category_; }
  void Category(const Str& name);
  const std::vector<Str>& AllClassNames() const { return names_; }
  const Str& CurrentClassName() const { return current_; }
  void CurrentClassName(const Str& name);
  void SelectPrevious() { Select(-1); }
  void SelectNext() { Select(1); }

  // The row as it is edited.
  const IES::IESClass& Fields() const { return *fields_; }
  void Set(const Str& column, const IES::IESProperty& value);

  void Create();
  bool Save();  // false, with a line in the log, if the name is taken or the file can't be written
  void Delete();
  // From its file; only in the editor.
  bool LoadTable();

 protected:
  struct Column {
    const char* Name;
    IES::IESProperty New, Missing;  // in a new row, and where a row has none
  };
  RoomTableEditor(const char* table, const char* category) : tableId_(table), category_(category) { StepOrder = 10; }
  void OnEnable() override;
  void Start() override { UpdateAllClassNames(); }
  void Update() override;
  void OnDestroy() override { art_.Clear(); }

  virtual std::vector<Column> Columns() const = 0;
  virtual bool Write(const IES::IESTable& table) const = 0;
  // False as long as something of it is on its way.
  virtual bool Show(RoomManager& room) = 0;
  virtual void Changed() { isShown_ = false; }

  // Null once there is none, or without a name.
  Ref<engine::Asset> Art(Loads& loads, const Str& name, bool& isThere);
  Ptr<RoomManager> Room() const;

  Ref<IES::IESTable> table_;
  RoomResources art_;
  Ref<IES::IESClass> fields_ = Ref<IES::IESClass>::New();

 private:
  void UpdateAllClassNames();
  void Select(int32_t step);

  const char* const tableId_;
  Str category_, current_ = "";
  std::vector<Str> names_;
  OrderedMap<Str, Str> lastSelections_;        // by category
  OrderedMap<Str, IES::IESProperty> newInfo_;  // a new row also has what those before it had
  bool isShown_ = true;
};

// "FloorTile", "WallTile", "FloorDecoration" and "WallDecoration".
class RoomSurfaceSetting final : public RoomTableEditor {
 public:
  RoomSurfaceSetting() : RoomTableEditor("CustomizeRoomSurface", "FloorTile") {}
  std::vector<Str> AllFloorNames() const;  // on which tiles can lie

 private:
  std::vector<Column> Columns() const override;
  bool Write(const IES::IESTable& table) const override { return table.Save(IES::IESTable::SaveSettings{}); }
  bool Show(RoomManager& room) override;
};

// "Floor" and "Wall".
class RoomItemSetting final : public RoomTableEditor {
 public:
  RoomItemSetting() : RoomTableEditor("CustomizeRoomItem", "Floor") {}
  bool EditMode() const { return editMode_; }
  void EditMode(bool isOn);  // the row stands in the room
  void FitSize();            // as many tiles as its model takes

 private:
  void OnEnable() override;
  void OnDisable() override;
  std::vector<Column> Columns() const override;
  bool Write(const IES::IESTable& table) const override;
  bool Show(RoomManager& room) override;
  void Changed() override;

  bool editMode_ = true;
  int32_t handle_ = -1;
};

// A furnished room's floor and walls, for the tools.
class RoomStudio final : public engine::Component, public HearsAll<FromRoomMessage_Load> {
 public:
  bool IsReady() const { return isReady_; }

 private:
  void Awake() override;
  void On(const FromRoomMessage_Load&) override { isReady_ = true; }

  Subscription listening_;
  bool isReady_ = false;
};
