// Buttons over the room, with which developers furnish it by hand, and keep what they made in a file. Their scene is "RoomPanel".
#pragma once

#include "engine/Drawing/Lines.h"
#include "frontend/house/RoomManager.h"

class RoomPanel final : public engine::Component {
 public:
  static constexpr char kFile[] = "RoomCustomize.xml";  // in the folder for what the program stores

  bool enableGUI = true;

  // False, with a line in the log, if the file can't be written or read. Then the room stays as it is.
  bool Save() const;
  bool Load();
  void Clear();

 private:
  void Update() override;
  void ShowNewItem();
  void ShowTable();
  void ShowItem(const RoomItem& item);
  void ShowRoom();
  void ShowFrame();
  void AddBox(const Placement& place, bool isTemporary);
  bool HasTables() const;  // else there are only boxes
  RoomManager& Room() const { return *room_; }

  engine::Live<RoomManager> room_;
  engine::Live<engine::Line> frame_;  // around the selected piece
  Placement new_;                     // what is added next
  enum class DeployType : uint8_t { Box, Item, Texture } deployType_{};
  int32_t tablePage_ = 0;
  int32_t actor_ = -1;
};
