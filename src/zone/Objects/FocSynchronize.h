// Keeps clients informed of an object. The component keeps the object's info packet current,
// tells the players who see the object of its changes, and, if the object is a player, keeps
// account of what that player's client has been shown.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Sym.h"
#include "data/IES/IESProperty.h"
#include "foundation/Util/Easing.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace Packet {
struct PKS_BASE;
namespace Message {
struct PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO;
struct PKS_ZC_FIELDOBJECT_INFO;
}  // namespace Message
}  // namespace Packet

namespace ZoneServerLib::Components::Basic {

class FocSynchronize : public FOComponent {
 public:
  // Whether the player sees an object, and whether that depends on its quests.
  struct Visibility {
    bool isVisible, isQuestRelated;
  };

  // Set one to false after a change of its values; the next late update then sends them.
  bool IsPosInSync = true, IsStateInSync = true, IsDirPksUpdated = true, IsDirInSync = true;
  // The least time between two packets that only tell of a new position.
  int64_t MsMoveSyncInterval = 500;

  FocSynchronize();
  ~FocSynchronize();

  // The object is complete: creates the info packet.
  void FOCreated();
  // Null before FOCreated. Its parts are packets, too; after a change of one, send that very part.
  Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> PacketInfo();
  // Chooses the properties that are sent: "PC", "Npc" or "CollectingResource".
  void SetPacketPropertyCategory(std::string_view category);

  void OnUpdate(double elapsedTime) override;
  void OnLateUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

  // Players.
  Str Name();
  Str FamilyName();
  Str Customize();
  int32_t Gender();
  void UpdatePcInfo(const PcLoadInfo& charInfo, const FamilyLoadInfo& familyInfo);
  void UpdatePCInfo(const PcLoadInfo& charInfo);
  void UpdateCharInfo(const CharLoadInfo& charInfo);
  void UpdateFamilyInfo(const Str& familyName, const Str& guildName, int32_t guildEmblemIdx, const Str& worldName);
  void UpdateGuildInfo(const Str& guildName, int32_t guildEmblemIdx, bool sync);
  void UpdateEquipmentsInfo(FocItemInventory& items);
  void SyncEquipmentsInfo(FocItemInventory& items);
  void UpdateEquipmentCompanion(FocFamilyCompanions& companions);
  void SyncEquipmentCompanion(FocFamilyCompanions& companions);
  void UpdateCustomizeInfo(const Str& customize);

  // Sight. Sectors may be null.
  void OnSectorChanged(Ptr<Sector> oldSector, Ptr<Sector> newSector);
  // The object has left the map: players who meet it again, or another one with its handle, must be sent its info anew.
  void ForgetInSector(Sector& sector);
  Visibility GetVisibleStateByQuest(FieldObject& fo);
  void RefreshVisibleListByCurrQuest();
  void OnSectorRefreshByQuest(std::string_view questName);
  // An operator's switch, which shows all NPCs.
  bool ShowNpcAll() const { return showNpcAll_; }
  void ShowNpcAll(bool value);

  // Movement and actions. Update functions change the info packet, Sync functions also send the part.
  void UpdateMovePacketInfo();
  void SyncMoveInfo();
  void ResetSyncMoveInfo();
  void UpdateLookPacket(float lookX, float lookY);
  void SyncLook();
  // Sent with the next late update in which the object is knocked back or moved by its skill.
  void UpdateFixedMoveInfo(Vec3 dist, float duration, Util::EasingType type, Util::EasingFlag flag);
  void UpdateActionPacketInfo();
  void SyncActionFsm();
  void UpdateAttackStart(int32_t skillId, float skillPosX, float skillPosY, int32_t targetHandle);
  void UpdateKillerInfo(int32_t killerHandle);
  void UpdateStancePacketInfo();
  void UpdateStancePacketInfo(int32_t jobClassId, int32_t stanceClassId);
  void SyncStanceInfo();
  void UpdateFactionPacketInfo();
  void SyncFaction();
  void UpdatePartnerPacketInfo();
  void SyncPartnerID();

  // Properties. The object reports every change.
  void PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to);
  void ForceUpdateIESPacketInfo();
  void SyncPlayerProperties(bool excludeZero);

 private:
  using PropertyIds = OrderedMap<Sym, GameCommon::EPropId>;
  using Sectors = std::vector<Sector*>;

  // The values of the last movement packet.
  struct PrevSyncInfo {
    double timestamp = 0;
    float x = 0, y = 0;
    bool moveType = false;
  };

  double Timestamp() const;
  void Broadcast(const Packet::PKS_BASE& packet);
  void CreatePacketInfo();
  bool TryUpdateFaction();
  template <class Info>
  void UpdateCharacter(const Info& info);

  void ShowTo(const Sectors& added, bool isNew);
  void HideFrom(const Sectors& removed);
  void ShowObjects(const Sectors& added);
  void HideObjects(const Sectors& removed);
  bool IsVisibleDependOnCompletedQuest(FieldObject& fo);
  bool TryAddFieldObjectViewSet(int32_t handle);

  void OnPropertyChanged(Sym name, const IESProperty& from, const IESProperty& to);
  void OnLevelChanged(int32_t prev, int32_t next);
  void SendChangedProperties();

  Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> packetInfo_;

  // Movement. Times are the application's seconds.
  double posSyncTime_;
  PrevSyncInfo lastSyncPos_;
  Ref<Packet::Message::PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO> fixedMoveInfo_;

  // Properties of the object's category: those for all players who see it, and those for its own client.
  const PropertyIds *broadcastProperties_ = nullptr, *clientProperties_ = nullptr;
  // Changes since the last update: places in the info packet's list, and values.
  std::vector<uint16_t> broadcastBuffer_;
  OrderedMap<Sym, double> clientBuffer_;

  // Whether no quest hides this object.
  bool isConstVisible_ = true;
  // Only of a player: what its running quests show of the map's NPCs, and what completed ones show, by row.
  bool showNpcAll_ = false;
  OrderedMap<Str, bool> questVisibleState_;
  OrderedMap<const IESClass*, bool> objVisibleState_;
  // Quest-related objects that the client was told of.
  OrderedSet<int32_t> fieldObjectViewSet_;
};

}  // namespace ZoneServerLib::Components::Basic
