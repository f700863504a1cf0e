// What clients see of an object. The component keeps the object's info packet current,
// tells those who see the object of its changes, and, if the object is a player, keeps
// account of what that player's client has been shown.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Sym.h"
#include "data/IES/IESProperty.h"
#include "foundation/Util/Easing.h"
#include "zone/Objects/FOComponent.h"

namespace Packet::Message {
struct PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO;
struct PKS_ZC_FIELDOBJECT_IES;
struct PKS_ZC_FIELDOBJECT_INFO;
struct PKS_ZC_SKILLOBJECT_DESPAWNED;
struct PKS_ZC_SKILLOBJECT_SPAWNED;
}  // namespace Packet::Message

namespace ZoneServerLib::Components::Basic {

class FocSynchronize : public FOComponent {
 public:
  // Whether an object is there for the player, and whether its quests have a say in it.
  struct Visibility {
    bool isVisible, isQuestRelated;
  };

  // Cleared by whoever changed what the packets say; a cleared one is sent with the next late update.
  bool IsPosInSync = true, IsStateInSync = true, IsDirPksUpdated = true, IsDirInSync = true;
  // Between two packets that only tell of a new position.
  int64_t MsMoveSyncInterval = 500;

  FocSynchronize();
  ~FocSynchronize();

  // The object is complete: from here on there is an info packet.
  void FOCreated();
  Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> CreatePacketInfo();
  // Null before that. Its parts are packets, too; whoever changes one sends that very part.
  Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO> PacketInfo();
  void PacketInfo(const Ref<Packet::Message::PKS_ZC_FIELDOBJECT_INFO>& value);
  // "PC", "Npc" or "CollectingResource": whose properties are sent.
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

  // Sight. Sectors are null for none.
  void OnSectorChanged(Ptr<Sector> oldSector, Ptr<Sector> newSector);
  void OnSectorChanged_Clients();
  Visibility GetVisibleStateByQuest(FieldObject& fo);
  void RefreshVisibleListByCurrQuest();
  void OnSectorRefreshByQuest(std::string_view questName);
  bool TryAddFieldObjectViewSet(int32_t handle);
  void ClearFieldObjectViewSet();
  // An operator's switch.
  bool ShowNpcAll() const { return showNpcAll_; }
  void ShowNpcAll(bool value);

  // Movement and actions. Update changes the info packet, Sync also sends the part.
  void UpdateMovePacketInfo();
  void SyncMoveInfo();
  void SyncDestMoveInfo();
  void ResetSyncMoveInfo();
  void UpdateMoveTimestamp(double timestamp);
  void UpdateLookPacket(float lookX, float lookY);
  void SyncLook();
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

  // Properties. The object passes every change on.
  void PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to);
  void ForceUpdateIESPacketInfo();
  void SyncPlayerProperties(bool excludeZero);

 private:
  bool showNpcAll_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
