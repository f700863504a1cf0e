// The room's front door: does what the screens tell it (RoomMessages.h), and reads from the tables what the room is made of.
#pragma once

#include <deque>

#include "base/DateTime.h"
#include "data/IES/Fwd.h"
#include "frontend/house/RoomManager.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/house/RoomResources.h"

// Outside, the light changes over the day.
ENUM(Timeslot, int32_t, None, Sunrise, Day, Sunset, Night);
Timeslot TimeslotAt(DateTime local);

class RoomCustomizer final
    : public engine::Component,
      public HearsAll<ToRoomMessage_Init, ToRoomMessage_Visit, ToRoomMessage_EnableTouch, ToRoomMessage_HomeMode, ToRoomMessage_AddActor,
                      ToRoomMessage_RemoveActor, ToRoomMessage_SelectActor, ToRoomMessage_StopAllActors, ToRoomMessage_RotateActor,
                      ToRoomMessage_LockActor, ToRoomMessage_ClearActor, ToRoomMessage_Load, ToRoomMessage_AddItem,
                      ToRoomMessage_RemoveItem, ToRoomMessage_ClearItem, ToRoomMessage_RotateItem, ToRoomMessage_InteractItem,
                      ToRoomMessage_BeginDeployment, ToRoomMessage_TryDeployment, ToRoomMessage_CompleteDeployment,
                      ToRoomMessage_CancelDeployment, ToRoomMessage_AttachObjectToItem, ToRoomMessage_DetachObjectFromItem,
                      ToRoomMessage_ChangeItemBillboardTexture, ToRoomMessage_PlayAnimationItem, ToRoomMessage_ChangeSurface,
                      ToRoomMessage_RevertSurface, ToRoomMessage_TiltCamera> {
 public:
  RoomCustomizer() = default;
  Func<DateTime()> LocalTime = &DateTime::Now;

 private:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

  void On(const ToRoomMessage_Init&) override;
  void On(const ToRoomMessage_Visit&) override;
  void On(const ToRoomMessage_EnableTouch& message) override { Room().enableTouch = message.Touch; }
  void On(const ToRoomMessage_HomeMode&) override;
  void On(const ToRoomMessage_AddActor&) override;
  void On(const ToRoomMessage_RemoveActor& message) override { Room().Actors.RemoveActor(message.ActorHandle); }
  void On(const ToRoomMessage_SelectActor&) override;
  void On(const ToRoomMessage_StopAllActors&) override;
  void On(const ToRoomMessage_RotateActor&) override;
  void On(const ToRoomMessage_LockActor& message) override { Room().Actors.LockActor(message.Handle, message.IsLock); }
  void On(const ToRoomMessage_ClearActor&) override { Room().Actors.ClearActors(); }
  void On(const ToRoomMessage_Load&) override;
  void On(const ToRoomMessage_AddItem&) override;
  void On(const ToRoomMessage_RemoveItem&) override;
  void On(const ToRoomMessage_ClearItem&) override { Room().Items.ClearItems(); }
  void On(const ToRoomMessage_RotateItem&) override { Room().Items.RotateItem(); }
  void On(const ToRoomMessage_InteractItem&) override;
  void On(const ToRoomMessage_BeginDeployment&) override { Room().Items.Deploying(true); }
  void On(const ToRoomMessage_TryDeployment&) override;
  void On(const ToRoomMessage_CompleteDeployment&) override { Room().Items.DeployItem(); }
  void On(const ToRoomMessage_CancelDeployment&) override { Room().Items.CancelDeployment(); }
  void On(const ToRoomMessage_AttachObjectToItem& message) override { hung_.push_back({message}); }
  void On(const ToRoomMessage_DetachObjectFromItem&) override;
  void On(const ToRoomMessage_ChangeItemBillboardTexture&) override;
  void On(const ToRoomMessage_PlayAnimationItem& message) override { Room().Items.PlayItemAnimation(message.Handle, message.AnimName); }
  void On(const ToRoomMessage_ChangeSurface&) override;
  void On(const ToRoomMessage_RevertSurface&) override;
  void On(const ToRoomMessage_TiltCamera& message) override { Room().Camera.Tilt(message.Tilt); }

  RoomManager& Room() const { return *Object().GetComponent<RoomManager>(); }
  bool IsLoading() const;

  // Furniture.
  int32_t AddItem(const Str& name, int32_t x, int32_t y, int32_t wall, int32_t rotate, bool isTemporary);
  void LoadItems();
  void LoadAttachments();
  void ApplyItemInteraction(RoomItem& item);

  // Surfaces: one choice of each kind.
  void ChangeSurface(const Str& name, bool isTemporary);
  void ChangeSurfaceMesh(const Str& name, bool isTemporary);
  void ApplySurfaces();
  void LoadSurfaces();
  void LoadTiles();
  void ShowScene(const Str& name);
  void SelectItemsAgain();

  void UpdateTimeslot();
  static base::Routine<engine::Wait> ChangeTimeslot(engine::Live<RoomCustomizer> room);

  // Something that is being loaded, and for how long already.
  struct Waiting {
    float Seconds = 0;
    // Null, as long as `isOver` isn't set, and if there is none or it takes too long.
    Ref<engine::Asset> Get(Loads& loads, const Str& name, bool& isOver);
  };
  struct ItemLoad : Waiting {
    int32_t Handle = -1;
    Str Prefab;
    RoomItems::Model How;
  };
  struct Hung : Waiting {
    ToRoomMessage_AttachObjectToItem Message;
    Hung(const ToRoomMessage_AttachObjectToItem& message) : Message(message) {}
  };
  struct SurfaceLoad : Waiting {
    Ptr<const IES::IESClass> Row;
    bool IsTemporary = false;
  };
  RoomResources resources_;
  std::deque<ItemLoad> items_;
  std::deque<Hung> hung_;
  std::deque<SurfaceLoad> surfaces_;
  OrderedMap<Str, SurfaceLoad> tiles_;  // by category: the newest one counts

  OrderedMap<Str, Str> surfaceNames_;     // by category
  std::optional<bool> couldSelectItems_;  // before surfaces were looked at
  int32_t roomId_ = -1;
  Timeslot timeslot_{};
  float nextTimeslotCheck_ = 0;
  Ref<struct LoadAnswer> answer_;  // when all of the room is there
};
