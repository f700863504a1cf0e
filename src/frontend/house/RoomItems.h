// The furniture of the room: placing, turning and putting it away, and how it is seen. What happens is told as messages from the room.
#pragma once

#include "base/Enum.h"
#include "engine/Drawing/Camera.h"
#include "frontend/house/RoomItem.h"

class RoomManager;
struct DeployInfo;
namespace engine {
struct Asset;
class Picture;
}  // namespace engine

ENUM(StretchMode, uint8_t, None, Keep, Full);  // as it is, as large as the box allows, or all of the box
ENUM(AlignMode, uint8_t, None, Top, Center, Bottom);

class RoomItems {
 public:
  explicit RoomItems(RoomManager& room) : room_(room) {}
  bool isLoading = false;  // many are put at once: nothing is told of each
  bool isEditing = false;  // its table: the selected one is seen as its row says, neither lifted nor coloured

  // x or y of -1: in the middle, or where walls begin. With `isTemporary` the piece is selected, and waits to be deployed.
  int32_t AddItem(const Str& name, const Placement& place, bool isTemporary);
  Ptr<RoomItem> FindItem(int32_t handle) const;
  const std::vector<Ref<RoomItem>>& All() const { return all_; }

  // Null: none is.
  void SelectItem(Ptr<RoomItem> item);
  Ptr<RoomItem> Current() const { return current_.get(); }
  int32_t CurrentHandle() const { return current_ ? current_->handle : -1; }

  // While it is, the selected one is lifted, and red where it can't stand.
  bool IsDeploying() const { return isDeploying_; }
  void Deploying(bool isOn, bool recover = false);  // in the end it may go back to where it was
  void MoveItem(int32_t x, int32_t y, int32_t wall);
  void RotateItem();
  void DeployItem();
  void CancelDeployment();
  DeployInfo GetDeployInfo(int32_t handle) const;
  engine::Vector3 GetItemPosition(const RoomItem& item) const;

  void RemoveItem(int32_t handle);
  void ClearItems();
  void UpdateFloorTilesState();
  void UpdateAll();  // after a change of the grid

  struct Model {
    engine::Vector3 Rotation;
    StretchMode Stretch{};
    AlignMode Align{};
    bool ActorScale = false;  // it is as large as the actors are
  };
  // Without a model it is a box.
  void ChangeItem(RoomItem& item, const Ref<engine::Asset>& model, const Model& how);
  // In place of what hangs there; null takes it off.
  void AttachObjectToItem(int32_t handle, const Ref<engine::Asset>& object, const Str& target, float scale = 1, bool invert = false);
  void ChangeItemBillboardTexture(int32_t handle, const Str& billboard, const Ref<engine::Picture>& picture, float scale);
  void PlayItemAnimation(int32_t handle, const Str& state);

  // By the finger.

  Ptr<RoomItem> PickItem(const engine::Ray& ray, float& distance) const;
  // Coloured, the more the longer the finger rests there; null: none is.
  void PressItem(Ptr<RoomItem> item, float share = 0);
  // The selected one goes where the finger is; one that is dragged goes as far as it can.
  void PickTileForItem(const engine::Ray& ray);
  bool IsDragged() const { return isDragged_; }
  void Dragged(bool value);

  void Step(float seconds);

 private:
  bool CheckOverlap(const RoomItem& item) const;
  void UpdateItemPosition(RoomItem& item);
  void Put(RoomItem& item) const;
  void Tint(const RoomItem& item, const engine::Color& color) const;
  engine::Color ColorOf(const RoomItem& item) const;
  void DeleteItem(RoomItem& item);
  void StopUses(RoomItem& item);
  bool IsPickedItemTile(const RoomItem& item, const engine::Ray& ray) const;
  bool IsTileSeen(const RoomItem& item, int32_t wall) const;
  void UpdateItemTiles(RoomItem& item);

  RoomManager& room_;
  int32_t lastHandle_ = 0;
  std::vector<Ref<RoomItem>> all_;
  Ref<RoomItem> current_;
  int32_t selectingHandle_ = -1;
  bool isDeploying_ = false, isDragged_ = false;
  Placement last_;  // where the selected one stood
};
