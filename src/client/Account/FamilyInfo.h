// The account's data: currencies, characters, guild, storage, and all that its characters share.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "services/WebGameService/Family.h"

namespace ClientLib::Family {

class BarrackPartnerContainer;
class BlockList;
class CharacterInventory;
class DailyEvents;
class DailyQuests;
class DungeonFeeInventory;
class FamilyBuffInventory;
class FamilyInventory;
class FamilyStorage;
class FellowInventory;
class FurnitureInventory;

class FamilyInfo {
 public:
  struct VidaruInfo {
    int32_t ClassId = 0, Exp = 0, Grade = 1, Rank = 0;
  };

  FamilyInfo();
  FamilyInfo(const FamilyInfo&) = delete;
  ~FamilyInfo();

  uint64_t Guid = 0;
  Str AccountName, FamilyName;
  uint64_t FamilyPoint = 0;
  int32_t PrevFamilyLevel = 0, FamilyLevel = 0;  // PrevFamilyLevel: before the points last changed
  Ref<WebGameService::Contracts::Models::FamilyAsset> Asset;
  int32_t Tp = 0, BonusTp = 0, GameMoney = 0, MaxCharSlot = 0;
  Ref<WebGameService::Contracts::Models::FamilyRepresentChar> RepresentCharacter;
  WebGameService::Contracts::Models::GuildInfo Guild;
  std::vector<VidaruInfo> FamilyVidarus;
  int32_t EquipVidaruHandle = 0;
  std::vector<Ref<CompanionInstance>> FamilyCompanions;
  OrderedSet<int32_t> Titles;  // class ids
  std::vector<WebGameService::Contracts::Models::BattlePass> BattlePassList;
  OrderedMap<Str, Ref<WebGameService::Contracts::Models::MasterAchievementModel>> MasterAchievementModels;  // by name

  const Ref<CharacterInventory> Chars;
  const Ref<FamilyInventory> FamilyItems;
  const Ref<FurnitureInventory> FurnitureInven;
  const Ref<BarrackPartnerContainer> BarrackPartner;
  const Ref<FellowInventory> Fellows;
  const Ref<DailyQuests> DailyQuestList;
  const Ref<DailyEvents> DailyEventList;
  const Ref<DungeonFeeInventory> DungeonFeeInven;
  const Ref<FamilyBuffInventory> BuffInventory;
  const Ref<FamilyStorage> Storage;
  const Ref<BlockList> Block;

  // A property that the zone has set.
  base::Event<GameCommon::EPropId> OnSetFamilyProperty;

  // Named numbers: limits, unlocked contents (1), tutorials that are done.
  int32_t GetOrDefault(std::string_view key, int32_t def) const {
    const int32_t* value = props_.Find(key);
    return value ? *value : def;
  }
  bool GetBool(std::string_view key) const { return GetOrDefault(key, 0); }
  void Set(std::string_view key, int32_t value) { props_[Str(key)] = value; }
  void Set(GameCommon::EPropId key, int32_t value);
  const OrderedMap<Str, int32_t>& Props() const { return props_; }
  int32_t MaxBarrackSlot() const { return GetOrDefault("MaxBarrackSlot", 1); }
  void MaxBarrackSlot(int32_t value) { Set("MaxBarrackSlot", value); }

  int64_t GuildSymbol() const { return Asset ? Asset->GuildSymbol : 0; }
  // Fields that are absent change nothing.
  void SetCash(const Ref<ServiceCommon::CashSimpleInfo>& cash);
  void AddTitle(const Seq<int32_t>& titles);
  // Whether a pass counts for that character.
  bool ApplyBattlePass(uint64_t charGuid) const;

  // Takes over all data of the login.
  void Init(Client& client, const WebGameService::Contracts::FamilyLoadResponse& familyData);
  // Takes over data that may have changed while a character was in the world.
  void Update(Client& client, const WebGameService::Contracts::FamilyLoadByReturnBarrack::Response& familyData);
  // The lists are empty; the family's name and the like stay until the next login.
  void Reset();

 private:
  // Takes over the fields that both answers have.
  template <class Answer>
  void Load(Client& client, const Answer& answer);
  void LoadStorage(const Seq<WebGameService::Contracts::Models::Persistency::DbItemObject>& items);

  OrderedMap<Str, int32_t> props_;
};

}  // namespace ClientLib::Family
