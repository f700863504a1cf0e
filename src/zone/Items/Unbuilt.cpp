/*
 * Gives the family's properties, money, buffs and local rewards bodies that have no effect. Loads,
 * setters and updates drop their arguments and keep no state, so the order of calls doesn't
 * matter. Getters answer with zero, false, null or an empty sequence, except for the reward
 * factor, which is 1, and the promises are already resolved when they are returned.
 */
#include "wire/Packet/Message/DataObject.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocLocalRewards.h"

namespace ZoneServerLib::Components::Family {

// None of the methods below assigns handle_, so they leave it at 0.
FamilyProperty::FamilyProperty() : handle_(0) {}
FamilyProperty::~FamilyProperty() = default;
void FamilyProperty::LoadProperty(const Dict<Str, int32_t>& props, bool init) {}
void FamilyProperty::LoadUnlock(const Seq<int32_t>& unlockList) {}
// The buffs aren't read, so null is accepted here and in SetLevel.
void FamilyProperty::LoadExp(Ptr<FocBuffInventory> buffs, int32_t exp) {}
void FamilyProperty::SetLevel(Ptr<FocBuffInventory> buffs, int32_t exp, bool sendMsg) {}
void FamilyProperty::SetUnlock(const Seq<int32_t>& unlock) {}
void FamilyProperty::ProcessUnlock(const Seq<int32_t>& newUnlocks) {}
void FamilyProperty::LevelUp(int32_t fromLevel, int32_t toLevel) {}
// False for each name, whatever LoadUnlock, SetUnlock or ProcessUnlock were given.
bool FamilyProperty::CheckUnlock(std::string_view name) const { return {}; }
void FamilyProperty::SetFamilyPropertySync(std::string_view key, int32_t value) {}
void FamilyProperty::SetFamilyPropertyAsync(const Str& key, int32_t value) {}
// An empty Ref, so a caller must check it before using the packet.
Ref<PKS_ZC_IESOBJECT> FamilyProperty::GetAddPacket() { return {}; }
void FamilyProperty::OnAdded() {}
void FamilyProperty::OnUpdate(double elapsedTime) {}
void FamilyProperty::OnDispose() {}

void FocFamilyCash::LoadCash(const ServiceCommon::CashSimpleInfo& info) {}
void FocFamilyCash::SetCash(const ServiceCommon::CashSimpleInfo& info) {}
void FocFamilyCash::LoadGameMoney(int32_t money) {}
// Stays 0 after LoadGameMoney(500) or AddGameMoneyByZone(500), because neither keeps the amount.
int32_t FocFamilyCash::GameMoney() { return {}; }
void FocFamilyCash::SetGameMoneyByWeb(int32_t gameMoney) {}
void FocFamilyCash::AddGameMoneyByZone(int32_t addGameMoney) {}
void FocFamilyCash::SendgameMoneyMessageToFocComponent(int32_t gameMoney, bool getMonenyMessage, bool spendMonenyMessage) {}
// Whoever waits for this goes on at once; nothing is pending behind it.
Promise<> FocFamilyCash::SaveGameMoney() { return Promise<>::Resolved(); }
// Resolves for any price, zero and negative ones included, without looking at a balance.
Promise<> FocFamilyCash::StoreFor(int64_t price) { return Promise<>::Resolved(); }
void FocFamilyCash::OnUpdate(double elapsedTime) {}

}  // namespace ZoneServerLib::Components::Family

namespace ZoneServerLib::Components::Basic {

// Has no members and doesn't derive from IFamilyBuffInstance, so Token and GetEnumerator can't
// hand it out.
class FamilyBuffInstance {};
FocFamilyBuffInventory::FocFamilyBuffInventory() = default;
FocFamilyBuffInventory::~FocFamilyBuffInventory() = default;
void FocFamilyBuffInventory::LoadBuffs(const Seq<FamilyBuffData>& buffs) {}
void FocFamilyBuffInventory::AddBuff(const FamilyBuffData& buff) {}
void FocFamilyBuffInventory::AddBuffs(const Seq<FamilyBuffData>& buffs) {}
void FocFamilyBuffInventory::Clear() {}
// Null means no token, also after LoadBuffs or AddBuff.
Ptr<IFamilyBuffInstance> FocFamilyBuffInventory::Token() { return {}; }
// Used as a factor, 1 leaves an amount as it is: 50 stays 50, where the 0 of {} would wipe it out.
int32_t FocFamilyBuffInventory::TokenMulLocalRewardValue() { return 1; }
// Can be looped over, with no rounds.
Seq<Ptr<IFamilyBuffInstance>> FocFamilyBuffInventory::GetEnumerator() { return empty; }
void FocFamilyBuffInventory::OnUpdate(double elapsedTime) {}

void FocLocalRewards::Load(const LocalRewardsInfo& loadInfo) {}
int32_t FocLocalRewards::Exp() const { return {}; }
int32_t FocLocalRewards::JobExp() const { return {}; }
int32_t FocLocalRewards::GameMoney() { return {}; }
int32_t FocLocalRewards::Equip_Item() const { return {}; }
int32_t FocLocalRewards::Material_Normal() const { return {}; }
int32_t FocLocalRewards::Material_Rare() const { return {}; }
// 0 for each type; an unknown one isn't reported.
int32_t FocLocalRewards::GetLeftValue(std::string_view type) { return {}; }
void FocLocalRewards::AddExp(int32_t exp) {}
void FocLocalRewards::AddJobExp(int32_t job_exp) {}
void FocLocalRewards::AddGameMoney(int32_t gamemoney) {}
void FocLocalRewards::AddEquipmentItem() {}
void FocLocalRewards::AddMaterial_Normal(int32_t count) {}
void FocLocalRewards::AddMaterial_Rare(int32_t count) {}
void FocLocalRewards::SyncByWeb(std::string_view propName, const LocalRewardsInfo& webInfo, int32_t originValue) {}
// Ignores each message, so sender and body may be null.
void FocLocalRewards::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocLocalRewards::OnUpdate(double elapsedTime) {}

}  // namespace ZoneServerLib::Components::Basic
