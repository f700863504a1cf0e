// Cards that keep state: a cooldown, a count, or a buff that lasts while a condition holds.
#include "foundation/Logger/Log.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripts/Card/CardBase.h"
#include "zone/Scripts/TrueDamage.h"

// Cards declared with this inherit the countdown in OnUpdate. A card that overrides OnUpdate must
// call SetCoolDownCount itself, or it never becomes ready again.
#define COOLDOWN_CARD(Name) SCRIPT_CLASS(CooldownCard, Name)

namespace ZoneServerLib::Scripting::Cards {
namespace {

using GameCommon::EDamageType, GameCommon::ESkillAttribute, GameCommon::ESkillType, GameCommon::HitType;

// Cooldowns.

COOLDOWN_CARD(Archon_FieldBoss) {
  ON_CHARACTER(Attack)(FieldObject& target) {
    if (!IsReady()) return;
    Seq<std::string_view> groups{empty};
    for (const std::string_view group : {"Bleeding", "Slow"})
      if (target.HasBuffGroup(group)) groups.Add(group);
    // The map is checked here because EnemiesAround finds nobody without one, and the cooldown
    // would be spent for nothing.
    if (groups.empty() || !UpTo(4 * lvl() + 30) || !User()->CurrentMap()) return;
    // Picks one of the groups found on the target. The list can't be empty here, and the index
    // relies on RangeInt leaving out its upper bound.
    const std::string_view buff = groups[Util::RAND::RangeInt(0, static_cast<int32_t>(groups.size()))];
    for (const auto enemy : EnemiesAround(4, 3)) ForceBuff(*enemy, buff);
    StartCooldown();
  }
};
COOLDOWN_CARD(Bramble_RankDungeon) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& skill) {
    if (!IsReady() || !User()->IsAlive() || !User()->IsInCombat() || skill.SkillType != "ActiveBuff") return;
    BuffUser("SpikeArmor", lvl());
    StartCooldown();
  }
};
COOLDOWN_CARD(Helgasercle_RankDungeon) {
  ON(Attack)(HitMessage& hit) {
    if (!IsReady() || !User()->IsAlive() || hit.SkillType != ESkillType::ActiveSkillAttack) return;
    BuffUser("HelgasercleFury", lvl());
    StartCooldown();
  }
};
COOLDOWN_CARD(Neop_RankDungeon) {
  ON(TakeDamage_AfterCalc)() {
    // With 1000 MaxHP the wearer must be at 50 HP or less.
    if (!IsReady() || !User()->IsInCombat() || User()->HP() > User()->MaxHP() * 0.05) return;
    BuffUser("NaturalHealing", lvl());
    StartCooldown();
  }
};
// Every fourth hit on the same target.
COOLDOWN_CARD(Sparnas_UniqueRaidDungeon) {
  // HitCount is the number of hits still needed on the target whose handle is stored. Hits during
  // the cooldown don't change either field.
  int32_t HitCount = 0, TargetHandle = 0;

  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    if (!IsReady()) return;
    if (target.Handle() != TargetHandle) {
      TargetHandle = target.Handle();
      // The hit that picks a new target counts as the first, so three remain. The next two lower
      // the count to 2 and 1, and the fourth brings it to 0 and strikes.
      HitCount = 3;
      return;
    }
    if (--HitCount > 0) return;
    const double damage = hit.damage * (4 * lvl() + 30) * 0.01;
    const auto strike = [&](FieldObject& fo) {
      SendTrueDamage(*User(), fo, damage, EDamageType::Magic, HitType::ELECTRO, ESkillAttribute::Electro);
    };
    strike(target);
    for (const auto enemy : EnemiesAround(3.5, 2, &target)) strike(*enemy);
    // The target stays the same, so no hit of the next round has been counted yet and all four are
    // needed.
    HitCount = 4;
    StartCooldown();
  }
};
COOLDOWN_CARD(Taumas_FieldBoss) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    if (!IsReady() || !buff.IsDebuff || !buff.buffSuccess) return;
    BuffUser("Card_Taumas_FieldBoss");
    StartCooldown();
  }
};
// After ten seconds of combat without a break.
COOLDOWN_CARD(Taumas_RankDungeon) {
  double ActiveCount = 10;

  void OnUpdate(double dt) override {
    // While the card rests only the cooldown runs. The ten seconds start to count once it is over.
    if (!IsReady()) return SetCoolDownCount(dt);
    if (!User()) return;
    if (!User()->IsInCombat()) {
      ActiveCount = 10;
    } else if (ActiveCount > std::numeric_limits<double>::min()) {
      // The buff comes on the update after the count has run out: with steps of one second, ten
      // updates reach 0 and the eleventh gives it.
      ActiveCount -= dt;
    } else {
      BuffUser("card_BeastInstinct", lvl());
      StartCooldown();
      ActiveCount = 10;
    }
  }
};
COOLDOWN_CARD(WoodSpirit) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    if (!IsReady() || buff.buffGroup != "Fear" || !buff.buffSuccess || !UpTo(4 * lvl() + 40) || User()->HasBuff("Card_WoodSpirit")) return;
    BuffUser("Card_WoodSpirit", lvl());
    // Only the marker buff gets level 1. The length of the cooldown comes from the row either way.
    StartCooldown(1);
  }
};

// With each kill the buff gets stronger, as long as it lasts.
CARD(SwordBallista_FieldBoss) {
  static constexpr const char* CardBuffStack = "CardbuffStack";
  static constexpr std::string_view kBuff = "SoulAbsorption";

  ON(Attack_Kill)() {
    // The count is stored with the card's properties and holds the buff level for the next kill.
    // Starting from 0, the first kill gives level 1 and stores 2, the second gives level 2 and
    // stores 3. The level is capped at twice the card's level.
    double stack = IES().GetOrDefault(CardBuffStack);
    const bool isKept = User()->HasBuff(kBuff);
    if (isKept) stack = std::min<double>(stack, 2 * lvl());
    BuffUser(kBuff, isKept ? static_cast<int32_t>(stack) : 1);
    IES().Set(CardBuffStack, stack + (isKept ? 1 : 2));
  }
  void OnUpdate(double) override {
    // Once the buff is gone the count starts over. The test for 0 avoids writing the property on
    // each update.
    if (User() && IES().GetOrDefault(CardBuffStack) != 0 && !User()->HasBuff(kBuff)) IES().Set(CardBuffStack, 0);
  }
};

// Buffs that last while a condition holds.

CARD(Bearkaras_FieldBoss) {
  static constexpr std::string_view kBuff = "Card_MulMoveSpeed";

  void OnUpdate(double) override {
    // Goes on only if the two answers are equal: in combat with the buff, which is then removed,
    // or out of combat without it, which is then given.
    if (!User() || User()->IsInCombat() != User()->HasBuff(kBuff)) return;
    if (User()->IsInCombat())
      BuffHelper::TryRemove(User(), kBuff);
    else
      BuffUser(kBuff, lvl());
  }
  void OnUnequip() override {
    CardBase::OnUnequip();
    // The base method takes back only stat values, so the buff has to be removed here.
    if (User() && User()->HasBuff(kBuff)) BuffHelper::TryRemove(User(), kBuff);
  }
};

CARD(BubeWarrior_Red) {
  static constexpr std::string_view kBuff = "Card_BubeWarrior";

  void OnUpdate(double) override {
    const auto player = User() && User()->HasTag(EFOTag::PC) ? User() : nullptr;
    if (player && !player->HasBuff(kBuff) && player->FellowHandle()) BuffUser(kBuff, lvl());
  }
  void OnUnequip() override {
    CardBase::OnUnequip();
    if (User() && User()->HasBuff(kBuff)) BuffHelper::TryRemove(User(), kBuff);
  }
};

// Buffs for the wearer's fellow.
struct FellowCard : CardBase {
  void OnUpdate(double) override {
    if (!User() || !User()->IsAlive()) return;
    const auto fellow = Fellow();
    if (fellow && !fellow->HasBuff(Buff())) ForceBuff(*fellow, Buff(), lvl(), Props());
  }
  void OnUnequip() override {
    CardBase::OnUnequip();
    const auto fellow = User() ? Fellow() : nullptr;
    if (fellow && fellow->HasBuff(Buff())) BuffHelper::TryRemove(fellow, Buff());
  }

 protected:
  virtual std::string_view Buff() const = 0;
  virtual Dict<Str, IESProperty> Props() const { return {}; }
  virtual int32_t FellowHandle() { return User()->HasTag(EFOTag::PC) ? User()->FellowHandle() : 0; }

 private:
  // Both callers check first that there is a wearer. A handle of 0 means no fellow, and an object
  // that isn't a field character is treated the same way.
  Ptr<FieldObject> Fellow() {
    const auto map = User()->CurrentMap();
    const int32_t handle = map ? FellowHandle() : 0;
    const auto fellow = handle ? map->GetFieldObject(handle) : nullptr;
    return fellow && fellow->HasTag(EFOTag::FieldChar) ? fellow : nullptr;
  }
};

CARD(Lithorex_UniqueRaidDungeon, FellowCard) {
  std::string_view Buff() const override { return "card_MulMaxHP_Shock"; }
};
CARD(MalletWyvern_FieldBoss, FellowCard) {
  std::string_view Buff() const override { return "card_MulBloking"; }
  int32_t FellowHandle() override {
    const auto fellows = User()->FellowInventory();
    return fellows && fellows->Equipped() ? fellows->EquipFellowHandle() : 0;
  }
};
CARD(TombLord_FieldBoss, FellowCard) {
  void OnUpdate(double dt) override {
    // Below level 5 the buff isn't given, but the inherited OnUnequip still removes one that is
    // there.
    if (lvl() >= 5) FellowCard::OnUpdate(dt);
  }
  std::string_view Buff() const override { return "Card_TombLord_FieldBoss"; }
  // HealPower is read when the buff is given, which happens only while the fellow lacks it.
  Dict<Str, IESProperty> Props() const override { return {{"CasterHealPower", User()->GetOrDefault("HealPower")}}; }
};

// An example of everything that a card can do.
CARD(BossCardSample) {
  double _dt = 0;

  // Replaces the base method, so the row's value lists stay empty and GetValue would give 0.
  void OnEquip() override { IES().Set("MulMaxHP", 10); }
  void OnUnequip() override { IES().Set("MulMaxHP", 0); }
  void OnUpdate(double dt) override {
    _dt += dt;
    if (_dt < 0.2) return;
    // Time beyond the 0.2 is dropped, not carried over to the next round.
    _dt = 0;
    Logger::Log::Debug("TEST", "{0} Updated", Self()->Guid());
  }
  ON(Attack_IsCritical)(FieldObject& target) { SendTrueDamage(*User(), target, 10 * lvl(), EDamageType::Melee, HitType::FIRE); }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Cards
