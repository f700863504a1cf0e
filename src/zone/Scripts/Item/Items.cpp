// Scripts of items: potions and others that are used, those that work while a player
// has them, and those that lie on the ground until a player takes them.
#include <cmath>

#include "base/DateTime.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/Item/ItemBase.h"

namespace ZoneServerLib::Scripting::Item {

using enum GameCommon::ItemUseResponse;
using namespace ServiceCommon::IESNames;

namespace {

// A player's fellow on the same map, if it is out.
Ptr<FieldObject> FellowOf(Ptr<FieldObject> user) {
  const auto player = user;
  const auto map = user->CurrentMap();
  // Handle 0 means no fellow is out. The result is also null when the user is on no map, so
  // callers must test it.
  return player && map && player->FellowHandle() != 0 ? map->GetFieldObject(player->FellowHandle()) : nullptr;
}

void Heal(Ptr<FieldObject> sender, Ptr<FieldObject> target, double amount) {
  FieldBattleMessage::HpHealByItem(sender, target, amount, "", 0, true);
}

// Both potions call this before they heal. The format gets the class name as {0} and the count as
// {1}.
void CheckStack(ItemInstance& item, std::string_view format) {
  const int32_t count = item.GetIntOrDefault(PropNames::StackCount);
  if (count < 1) Logger::Log::Fatal("HealingPotion", format, item.ClassName(), count);
}

}  // namespace

// Items that are used.

ITEM(HealingPotion) {
  ItemUseResponse OnUse() override {
    ItemInstance& item = *Self();
    CheckStack(item, "Invalid StackCount [{0}] [{1}]");
    // A character without HP is refused, too.
    if (!(BattleFunc::GetHPRatio(*User()) < 1)) return FAILED_INVALID_STATE;
    // The message goes to the user's equipment by address before the heal is made from it, so what
    // is changed there counts. Swapping the two calls would lose that.
    ItemHealMessage heal;
    heal.healpower = item.Get("HPHealPower");
    heal.ItemGrade = item.GetIntOrDefault(PropNames::Grade);
    heal.ItemSubCategory = item.GetStringOrDefault("SubCategory");
    BattleMsg::ApplyAttackEquipment(User(), User(), ApplyMsg::UseHealingItem, &heal);
    FieldBattleMessage::HpHealByItem(User(), User(), heal);
    return SUCCESS;
  }
};

ITEM(MPPotion) {
  ItemUseResponse OnUse() override {
    ItemInstance& item = *Self();
    // An item without "UsablePC" is open to any character. With it, the user's class name must be
    // in the list.
    if (item.ContainsKey("UsablePC") && !IES::GetStringArray(item, "UsablePC").Contains(User()->ClassName())) return FAILED_INVALID_STATE;
    CheckStack(item, "Invalid StackCount [ItemClassName _ {0}] [StackCount _ {1}]");
    if (!(BattleFunc::GetMPRatio(*User()) < 1)) return FAILED_INVALID_STATE;
    // A share of the user's maximum plus a fixed part: with 200 MaxMP, SPMulValue 10 and
    // SPAddValue 5 it is 200 * 10 * 0.01 + 5 = 25.
    FieldBattleMessage::MpHeal(User(), User(), User()->MaxMP() * item.Get("SPMulValue") * 0.01 + item.Get("SPAddValue"), false);
    return SUCCESS;
  }
};

struct GivesBuff : ItemBase {
 protected:
  // The row's buff.
  Str BuffName() const {
    // "Arg1String" must name a row of the Buff table. If it doesn't, the name comes back empty,
    // and GiveBuff refuses that.
    const auto row = IES::IESTableManager::GetClass("Buff", Self()->GetStringOrDefault("Arg1String"));
    return row ? row->ClassName() : Str();
  }
  ItemUseResponse GiveBuff(const Str& buffName) const {
    if (buffName.empty()) return FAILED_INVALID_STATE;
    // A user who has the buff already is refused before anything is added, so the item isn't spent
    // on it.
    if (User()->HasBuff(buffName)) return FAILED_NOTFOUND_ITEM;
    // The buff's level is "Arg1", raised to 1 if the row has less.
    BuffHelper::AddWithApply(User(), buffName, {.buffLevel = std::max(Self()->GetIntOrDefault("Arg1"), 1), .applyType = "Force"});
    // The buff isn't added if the user has a stronger one of its group.
    return User()->HasBuff(buffName) ? SUCCESS : FAILED_INVALID_STATE;
  }
};

ITEM(AddBuff, GivesBuff) {
  ItemUseResponse OnUse() override { return UseItemLevelCheck() ? GiveBuff(BuffName()) : ABOVE_USAGE_LEVEL; }
};

ITEM(DeleteBuffGroup) {
  ItemUseResponse OnUse() override {
    if (!UseItemLevelCheck()) return ABOVE_USAGE_LEVEL;
    const Str group = Self()->GetStringOrDefault("DeleteBuffGroup");
    // Without a buff of the group there is nothing to remove, and the refusal keeps the item from
    // being used up.
    if (!User()->HasBuffGroup(group)) return FAILED_INVALID_STATE;
    BuffHelper::TryRemoveBuffGroup(User(), group);
    return SUCCESS;
  }
};

// Items that a player has: the buff stays until the item is gone or expires.
ITEM(ExpireItemSample, GivesBuff) {
  // The name is looked up once and kept, so the later events give, test and remove the same buff.
  // This has to run before them.
  void OnPostInit() override {
    buffName_ = BuffName();
    Log("OnPostInit - {0}, buff: {1}");
  }
  // Entering a map, loading and being added may each find the buff in place already. Renew gives
  // it only if it is missing, so it doesn't matter how many of them come.
  void OnEnteredMap(bool) override { Renew("OnEnteredMap - {0}, buff: {1}"); }
  void OnLoaded() override { Renew("OnLoaded - {0}, buff: {1}"); }
  void OnAdded(bool) override { Renew("OnAdded - {0}, buff: {1}"); }
  ItemUseResponse OnUse() override {
    Log("OnUse - {0}, buff: {1}");
    if (!UseItemLevelCheck()) return ABOVE_USAGE_LEVEL;
    // The events above come through here too, so an expired item doesn't give its buff again when
    // its owner enters a map.
    if (Self()->IsExpired()) return FAILED_TIME_EXPIRED;
    const auto result = GiveBuff(buffName_);
    // SUCCESS means that GiveBuff has just seen the buff on the user, so FindBuff has something to
    // find. Made infinite, the buff lasts until End removes it.
    if (result == SUCCESS) User()->FindBuff(buffName_)->IsInfinite(true);
    return result;
  }
  void OnTimeExpired() override { End("OnTimeExpired - {0}, buff: {1}"); }
  void OnRemoved() override { End("OnRemoved - {0}, buff: {1}"); }

 private:
  void Log(std::string_view format) const { Logger::Log::Info("ExpireItemSample", format, Self()->ClassName(), buffName_); }
  void Renew(std::string_view format) {
    Log(format);
    // The result is dropped: if the level or the expiry forbids the buff, the user simply stays
    // without it.
    if (!User()->HasBuff(buffName_)) OnUse();
  }
  void End(std::string_view format) {
    Log(format);
    // The name is empty if the row names no known buff. Then nothing was given, and there is
    // nothing to remove.
    if (!buffName_.empty()) BuffHelper::TryRemove(User(), buffName_);
  }

  Str buffName_;
};

// Burns the enemies around the item's owner.
ITEM(FeatherOfChick) {
  void OnUpdate(Ptr<FieldObject>, double dt) override {
    constexpr double trueDamage = 500, splash_time = 3, kRange = 4;
    // Time adds up to three seconds between burns. What goes beyond is dropped: with updates of
    // 0.4 the eighth one burns at 3.2, and the next count starts from 0.
    if ((et += dt) < splash_time) return;
    // Reset before the user and map are checked, so an item without them waits a full interval
    // before it looks again.
    et = 0;
    const auto user = User();
    const auto map = user ? user->CurrentMap() : nullptr;
    if (!map) return;
    for (const auto target : map->EnumerateFC(user->Position(), kRange))
      if (target->IsAlive() && user->IsEffectiveByRelation(target, "Enemy"))
        DOTHelper::SendMessage(target, trueDamage, user->Handle(), GameCommon::EDamageType::Melee, GameCommon::HitType::FIRE,
                               GameCommon::ESkillAttribute::None);
  }

 private:
  double et = 0;
};

// Items on the ground.

ITEM(InstantHealing, FieldItemBase) {
  bool OnTake(Ptr<FieldObject> receiver) override {
    constexpr double kFellowShare = 0.3;
    // "Arg1" chooses what is healed. "Arg2" is a percentage of the maximum for HP, but the plain
    // amount for MP. Another kind does nothing.
    const Str kind = Self()->GetStringOrDefault("Arg1");
    const int32_t amount = Self()->GetIntOrDefault("Arg2");
    if (kind == "HP") {
      // Widened to 64 bits before multiplying: 50,000,000 MaxHP times 100 is 5,000,000,000, too
      // much for 32 bits.
      Heal(receiver, receiver, static_cast<double>(int64_t{receiver->GetIntOrDefault(PropNames::MaxHP)} * amount) * 0.01);
      // The fellow's share comes from its own MaxHP and ignores "Arg2": 1,234 gives 370.2, cut to
      // 370.
      if (const auto fellow = FellowOf(receiver)) Heal(receiver, fellow, std::trunc(fellow->GetIntOrDefault(PropNames::MaxHP) * kFellowShare));
    } else if (kind == "MP") {
      FieldBattleMessage::MpHeal(receiver, amount, false);
    }
    return false;
  }
};

ITEM(InstantAddBuff, FieldItemBase) {
  bool OnTake(Ptr<FieldObject> receiver) override {
    const Str name = Self()->GetStringOrDefault("Arg1");
    const BuffHelper::BuffOptions options{.buffLevel = Self()->GetIntOrDefault("Arg2"), .applyType = "Force"};
    if (!receiver->HasBuff(name)) BuffHelper::AddWithApply(receiver, name, options);
    const auto fellow = FellowOf(receiver);
    // Checked apart from the receiver, so the fellow can get the buff even when the receiver has
    // it already. The receiver is passed along with the fellow here.
    if (fellow && !fellow->HasBuff(name)) BuffHelper::AddWithApply(receiver, fellow, name, options);
    return false;
  }
};

ITEM(TreeOfCore) {
  void OnUpdate(Ptr<FieldObject> owner, double dt) override {
    m_elapsedTime += dt;
    // The lifetime is the owner's property, not the item's as in FieldItemBase, and is read anew
    // with each update. The owner goes only once the time is past it.
    if (owner->GetOrDefault(PropNames::LifeTime) < m_elapsedTime) owner->Suicide();
  }
  bool OnTake(Ptr<FieldObject> receiver) override {
    const int32_t level = Self()->GetIntOrDefault(PropNames::Level, 1);
    // The level is the percentage: level 7 of 1,234 is 86.38, rounded to 86. An item without a
    // level counts as level 1.
    const auto share = [level](double whole) { return std::nearbyint(whole * 0.01 * level); };
    const double heal = share(receiver->MaxHP());
    Heal(receiver, receiver, heal);
    // The fellow gets the same number as the receiver, worked out from the receiver's MaxHP and
    // not its own.
    if (const auto fellow = FellowOf(receiver)) Heal(receiver, fellow, heal);
    FieldBattleMessage::MpHeal(receiver, share(receiver->GetOrDefault(PropNames::MaxMP)), false);
    return true;
  }

 private:
  double m_elapsedTime = 0;
};

}  // namespace ZoneServerLib::Scripting::Item
