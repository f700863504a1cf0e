// The script of player characters: their own stats, effects of their equipment, and the
// stats that are recalculated after a change.
#include <cmath>
#include <vector>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Enums.h"
#include "rules/PureFormula/ItemTypes.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Combat/FieldCharCp.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Items/StorageItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Scripts/Player/PlayerDeath.h"

namespace ZoneServerLib::Scripting::PC {

using namespace GameCommon;
using namespace PureFormula;
using namespace ServiceCommon::IESNames;

namespace {

// Recalculates stats: reading one computes it anew if its inputs have changed, and tells the clients.
void Recalculate(FieldObject& pc, const std::vector<Sym>& stats) {
  for (const Sym stat : stats) pc.IES()->GetOrDefault(stat);
}
std::vector<Sym> Listed(std::string_view names) {
  std::vector<Sym> list;
  for (const auto name : Split(names, ' ')) list.emplace_back(name);
  return list;
}

const auto kStatus = Listed("Strength Agility Constitution Dexterity Intelligence Willpower");
const auto kFight = Listed(
    "Level AttackPower HealPower Defense MoveSpeed AttackSpeed MaxTargetRange MaxHP MaxMP RegenHP RegenSP BoostRegenSP "
    "Accuracy Dodge BlockingIgnore Blocking BlockingDamageRatio CriticalHit CriticalResist CriticalTrueDamage "
    "BoostInstallSkillDuration BoostInstallSkillDamage FireAttributeLevel IceAttributeLevel ElectroAttributeLevel "
    "EarthAttributeLevel HolyAttributeLevel DarkAttributeLevel MulSplashAtkPower EquipItemDropRateBoost MaterialDropBoost "
    "RareItemDropBoost GameMoneyBoost ExpBoost");
const auto kSkills = Listed(
    "AddSkillMaxTargetRange MulSkillMaxTargetRange AddSkillCastingDuration MulSkillCastingDuration "
    "MulSkillChargeIntervalRatio AddSkillConsumeMP MulSkillConsumeMP AddSkillCooldownTime MulSkillCooldownTime "
    "AddSkillSplashCount AddSkillAreaMax AddSkillAreaMin AddSkillAreaOffset AddSkillLoopInterval MulSkillLoopInterval "
    "AddSkillChannelingDurationTime MulSkillChannelingDurationTime AddSkillChannelingLoopCount MulSkillChannelingLoopCount "
    "AddSkillMaxAttachCount MulSkillMaxAttachCount AddSkillBoostSkillSpeed MulSkillBoostSkillSpeed");
const auto kItems = Listed(
    "BoostDamageMeleeType BoostDamageShootType BoostDamageMagicType BoostDamageFireAttribute BoostDamageIceAttribute "
    "BoostDamageElectroAttribute BoostDamageEarthAttribute BoostDamagePoisonAttribute BoostDamageHolyAttribute "
    "BoostDamageDarkAttribute ReduceDamageMeleeType ReduceDamageShootType ReduceDamageMagicType ReduceDamageFireAttribute "
    "ReduceDamageIceAttribute ReduceDamageElectroAttribute ReduceDamageEarthAttribute ReduceDamagePoisonAttribute "
    "ReduceDamageHolyAttribute ReduceDamageDarkAttribute BoostDamageNormalAttack BoostDamageActiveSkill BoostDamagePlantRace "
    "BoostDamageBeastRace BoostDamageMutantRace BoostDamageDemonRace BoostDamageInsectRace ReduceDamagePlantRace "
    "ReduceDamageBeastRace ReduceDamageMutantRace ReduceDamageDemonRace ReduceDamageInsectRace BoostDamageCommonMonster "
    "BoostDamageEliteMonster BoostDamageBossMonster BoostDamageHuman ReduceDamageCommonMonster ReduceDamageEliteMonster "
    "ReduceDamageBossMonster ReduceDamageHuman MulSkillConsumeMP MulSkillCooldownTime AddSkillSplashCount StunAttack "
    "BleedingAttack SlowAttack PoisonAttack CurseAttack ExplosionAttack");

constexpr const char* kSlotGroups[] = {"Weapon", "SubWeapon", "Shirts",   "Pants",    "Gloves",
                                       "Boots",  "Bracelet",  "Bracelet", "Necklace", "Companion"};

void AddBuff(FieldObject& pc, std::string_view name, const Dict<Str, IESProperty>& props = {}) {
  BuffHelper::AddWithApply(&pc, name, {.applyType = "Force", .overrideProps = props});
}

}  // namespace

class Player final : public IPlayerScript {
 public:
  using IPlayerScript::Owner;
  void Owner(Ptr<IMessageTarget> value) override {
    IPlayerScript::Owner(value);
    Self = value ? &dynamic_cast<FieldObject&>(*value) : nullptr;
  }

  void OnInitialize() override {
    FieldCharBase::SetFieldCharCP(*Self);
    SetPcBaseProperty();
    FieldCharBase::SetFieldCharBaseProperty(*Self);
    using namespace Kv7::CP::DependencyGraphs;
    Install(*Self->IES(), PC_inner(), PC_child());
  }

  void OnEnteredMap() override {
    if (const auto items = Self->Items()) {
      items->RemoveAllEquipItemBuff();
      const auto options = IES::IESTableManager::GetTable(TableNames::ItemOption);
      for (int32_t slot = 0; slot <= 8; ++slot) items->AddEquipItemBuff(slot, options);
    }
    ScriptLib::Kv7ScriptHelper::SetRevivedCount(*Self, 0);
    UpdateDisplaySlotBuffs();
  }

  // Replaces the buff for the items that the family has on display.
  void UpdateDisplaySlotBuffs() override {
    OrderedMap<Str, double> sums;
    for (const auto& [slot, item] : Self->StorageDisplaySlots())
      for (const Str& name : item->DisplayItemPropNames())
        if (const double value = item->GetDisplayItemProperty(name); value != 0) sums[name] += value;
    if (Self->HasBuff("DisplayBuff")) BuffHelper::TryRemove(Self, "DisplayBuff");
    Dict<Str, IESProperty> props{empty};
    for (const auto& [name, sum] : sums) props.Set(Format("Add{0}", name), sum);
    if (!props.empty()) AddBuff(*Self, "DisplayBuff", props);
  }

  void OnUpdate(double elapsedTime) override {
    constexpr double kTick = 1;
    const bool isInCombat = Self->IsInCombat();
    if (isInCombat || idleStartPos.DistanceTo(Self->Position()) > 1) {
      idleStartPos = Self->Position();
      Self->StayDuration(0);
    } else {
      Self->StayDuration(Self->StayDuration() + kTick);
    }
    FieldCharBase::HPUpdate(*Self);
    FieldCharBase::MPUpdate(*Self);
    const auto aggro = Self->AggroTable();
    if (aggro && !isInCombat && Self->ChaseTargetHandle() != 0) aggro->DecayAggro(Self->ChaseTargetHandle(), kTick);
  }

  void OnRecv(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    if (msgId == ServerMsg::jobChanged) Recalculate(*Self, kFight);
    if (msgId == ServerMsg::jobChanged || msgId == ServerMsg::enteredMap) RecalculateOverAll();
  }

  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) override {
    const bool isItem = msgId == ScriptMsg::item_equip_changed || msgId == ScriptMsg::itemupdated;
    const bool isLevel = msgId == ScriptMsg::job_level_up, isStat = msgId == ScriptMsg::recalcStat;
    if (msgId == ScriptMsg::player_dead) StartResurrection(*Self);
    if (isItem || isLevel || isStat) Recalculate(*Self, kFight);
    if (isItem || isLevel) RecalculateOverAll();
    if (isItem || isStat) RecalculateStatus();
    if (isItem || msgId == ScriptMsg::recalcSkillBase) {
      Self->RefreshSkill();
      Recalculate(*Self, kSkills);
    }
    if (isItem || msgId == ScriptMsg::vidaruUpdated) Recalculate(*Self, kItems);
  }

  void OnChangeLevel(double prev, double next) override {
    Self->HP(std::floor(Self->MaxHP()));
    Self->MP(std::floor(Self->MaxMP()));
    Self->ResetState();
    if (const auto achievements = Self->Achievement()) achievements->UpdateCharPropertyAchievement("Level");
    Recalculate(*Self, kFight);
    RecalculateStatus();
    RecalculateOverAll();
  }

  void AfterResurrection() override {
    ScriptLib::Kv7ScriptHelper::SetRegenerateHP(*Self, true);
    ScriptLib::Kv7ScriptHelper::SetRegenerateMP(*Self, true);
    AddBuff(*Self, "InvincibleResurrection_Buff");
  }

  EquipResponse CheckEquip(int32_t slotId, Ptr<ItemInstance> item) override {
    if (item->ItemType() != ItemTypes::PLAYER_EQUIPMENT) return EquipResponse::NOT_FOUND_EQUIP_CHECK;
    constexpr int32_t kWeapon = 0, kSubWeapon = 1;
    const auto items = Self->Items();
    const auto weapon = slotId == kSubWeapon && items ? items->GetEquipItem(kWeapon) : nullptr;
    if (weapon && ItemUtil::IsTHWeapon(*weapon)) return EquipResponse::EQUIPPED_TH_WEAPON;
    const Str group = item->GetString("Group");
    if (slotId >= 0 && static_cast<size_t>(slotId) < std::size(kSlotGroups) && group != kSlotGroups[slotId])
      return EquipResponse::INVALID_SLOT;
    const int32_t gender = item->GetIntOrDefault("AvailableGender");
    if (gender >= 1 && gender != Self->Gender()) return EquipResponse::INVALID_GENDER;
    const auto job = Self->CurrentJob();
    return ItemUtil::IsAbleToEquipItem(job ? job->IES()->GetBaseClass() : nullptr, item->IES()->GetBaseClass())
               ? EquipResponse::SUCCESS
               : EquipResponse::NOT_FOUND_CATEGORY;
  }

 private:
  void SetPcBaseProperty() {
    FieldCharCp::BindPlayer(*Self->IES());
    static const auto zeros = Listed(
        "JobMulStrength JobMulIntelligence JobMulDexterity JobMulConstitution JobMulWillpower JobMulAgility StatusPoint "
        "StatusPoint_Strength StatusPoint_Agility StatusPoint_Constitution StatusPoint_Dexterity StatusPoint_Intelligence "
        "StatusPoint_Willpower MulEquipItemDropRateBoost MulMaterialDropBoost MulRareItemDropBoost MulGameMoneyBoost MulExpBoost "
        "MulFellowExpBoost MulBoostInstallSkillDuration MulInstallSkillDamage Blink DivineProtectConsumeMP PingClassId PingPongCount "
        "SanctumWarResourcePoint SanctumWarKillPoint SanctumWarDeathPoint Exp GameMoney RevivedCount RewardInventorySlot");
    for (const Sym name : zeros) Self->Set(name, 0);
    Self->Set("LastDebuffSpreadTime", Self->Time_Total());
    Self->Set("MaxInventorySlot", 1);
    Self->HP(1);
    Self->Title(0);
    Self->SetPacketPropertyCategory("PC");
    Self->RegenHpInterval(10);
    Self->RegenSpInterval(Self->GetString("MPType") == "Mana" ? 1 : 3);
  }
  void RecalculateStatus() {
    Recalculate(*Self, kStatus);
    Self->RefreshAbilities();
  }
  void RecalculateOverAll() { Self->GetOrDefault("OverAllPoint"); }

  Ptr<FieldObject> Self;
  Vec2 idleStartPos;
};
SCRIPT(Player);

}  // namespace ZoneServerLib::Scripting::PC
