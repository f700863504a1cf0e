// Holy ground, goddesses, smoke and plagues: areas that heal, help or harm the characters in them.
#include <algorithm>

#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(PlagueVapor) {};

SKILL_OBJECT(Heal) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) override {
    const SkillData& skill = SkillInfo();
    const Str name = skill.SkillClassName();
    double power = skill.HealPower();
    const auto user = User();
    if (user) {
      if (power == 0) power = user->GetIntOrDefault("HealPower") * skill.MulHealPower();
      // The more characters it heals, the less each gets; the user gets twice as much.
      const int32_t count = HitCount();
      if (name == "Heal") power *= Is("Self", *target) ? 2 : count <= 3 ? 1 : std::max(0.5, 1 - 0.01 * (10 * count - 30));
    }
    FieldBattleMessage::HpHeal(user ? user : target, target, power, name);
    return true;
  }
};

// Adds the skill's buff to the characters that it is for.
struct BuffArea : CommonSkillObject {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) final {
    if (!User() || !IsFor(*target)) return false;
    const auto buff = Ref<AddBuffMessage>::New();
    AddProperties(buff->overrideProps);
    SetSkillAddBuffMsgBody(*User(), *target, *buff);
    msg = buff;
    return true;
  }
  virtual bool IsFor(FieldObject& target) { return true; }
  virtual void AddProperties(Dict<Str, IESProperty>& properties) {}
};
SKILL_OBJECT(HealingFactor, BuffArea) {
  void AddProperties(Dict<Str, IESProperty>& properties) override {
    properties.Set("CasterHealPower", User()->GetOrDefault("HealPower"));
    properties.Set("MulHealPower", SkillInfo().MulHealPower());
  }
};
SKILL_OBJECT(Harpeia, BuffArea) {
  bool IsFor(FieldObject& target) override { return Is("PartyMate", target); }
};
SKILL_OBJECT(VidaruActiveBuff, BuffArea) {
  bool IsFor(FieldObject& target) override { return target.Handle() == User()->Handle(); }
  void AddProperties(Dict<Str, IESProperty>& properties) override {
    properties.Set(Self->GetString("OverridePropName"), Self->GetOrDefault("BaseOverridePropValue"));
  }
};

// Goddesses bless the party and curse its enemies.

SKILL_OBJECT(Gabija, NoHit) {
  void OnCollisionEnter(Ptr<FieldObject> target) override {
    const int32_t level = Self->ClassName() == "Gabija_UR" ? 2 : 1;
    if (IsEnemy(*target)) {
      AddBuff(*target, "GabijaDebuff",
              {.buffLevel = level, .applyType = "Force", .overrideProps = {{"CasterAttackPower", User()->GetIntOrDefault("AttackPower")}}});
    } else if (Is("PartyMate", *target)) {
      AddBuff(*target, "GabijaBuff", {.buffLevel = level, .applyType = "Force"});
    }
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override {
    if (IsEnemy(*target)) {
      BuffHelper::TryRemove(target, "GabijaDebuff");
    } else if (Is("PartyMate", *target)) {
      BuffHelper::TryRemove(target, "GabijaBuff");
    }
  }
};
SKILL_OBJECT(Vakarine, NoHit) {
  void OnCollisionEnter(Ptr<FieldObject> target) override {
    if (Is("PartyMate", *target))
      AddBuff(*target, "VakarineBuff", {.buffLevel = Self->ClassName() == "Vakarine_UR" ? 2 : 1, .applyType = "Force"});
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override {
    if (Is("PartyMate", *target)) BuffHelper::TryRemove(target, "VakarineBuff");
  }
};
// Doesn't hit Laima's own wheels.
SKILL_OBJECT(Laima) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    const Str name = target->ClassName();
    return name != "LaimaWheelUR" && name != "LaimaWheelSR" && CommonSkillObject::CreateCustomMessage(target, msg);
  }
};
SKILL_OBJECT(Lecifer) {
  void ChangeHit(HitMessage&, FieldObject& target) override {
    AddBuff(target, "DarkLightningCurse", {.overrideProps = {{"CasterAttackPower", User()->GetIntOrDefault("AttackPower")}}});
  }
};

// Hits a limited number of enemies, and protects the party.
struct HolyGround : CommonSkillObject {
  int32_t attackCount = 0;

  bool Strike(Ptr<FieldObject> target, Ref<MessageBase>& msg, int32_t limit, std::string_view partyBuff = {}) {
    if (IsEnemy(*target)) return attackCount < limit && ++attackCount && CommonSkillObject::CreateCustomMessage(target, msg);
    if (partyBuff.empty() || !Is("PartyMate", *target)) return false;
    if (!target->HasBuff(partyBuff)) AddBuff(*target, partyBuff, {.applyType = "Force"});
    msg = Ref<AddBuffMessage>::New();
    return true;
  }
};
SKILL_OBJECT(Martyrium, HolyGround) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    return Strike(target, msg, 7, "Martyrium_Invulnerable");
  }
};
SKILL_OBJECT(Sanctuary, HolyGround) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override { return Strike(target, msg, 5, "Sanctuary"); }
  void OnUpdate(double) override { attackCount = 0; }
};
SKILL_OBJECT(Fellow_Sanctuary, HolyGround) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override { return Strike(target, msg, 5); }
  void OnUpdate(double) override { attackCount = 0; }
};

// Each character that it touches brings one more strike on the main target.
SKILL_OBJECT(HolyLight, NoHit) {
  void InsteadOfHit(FieldObject&) override {
    if (const auto target = MainTarget())
      Spawn("HolyLightHit", {.StartPos = target->Position(),
                             .At = target,
                             .StartDir = (target->Position() - User()->Position()).Normalize(),
                             .CreateIndex = CreateIndex()});
  }
};
SKILL_OBJECT(HolyLightHit) {
  FromAbility holyLightStigmata{this, "HolyLight_Stigmata"}, holyLightLightburn{this, "HolyLight_Lightburn"};

  ON_CHARACTER(Attack)(FieldObject& victim) {
    if (holyLightStigmata > 0 && (victim.HasTag("Demon") || victim.HasTag("Mutant")))
      AddBuff(victim, "HolyLight_Stigmata", {.buffLevel = static_cast<int32_t>(holyLightStigmata)});
    if (holyLightLightburn >= 1) AddBuff(victim, "Burning", {.applyChance = 30 * holyLightLightburn + 10});
  }
};

// Costs its user MP as long as it exists.
SKILL_OBJECT(PatronSaint) {
  FromAbility consumeMPFix{this, "PatronSaint_Pray"}, patronSaintReinforce{this, "PatronSaint_Reinforce"};

  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    ScriptLib::Kv7ScriptHelper::HoldBackMP(*User(), 1);
  }
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    if (const auto user = User()) ScriptLib::Kv7ScriptHelper::HoldBackMP(*user, -1);
  }
  void OnUpdate(double) override {
    const auto user = User();
    if (!user) return;
    const double cost = 13 - consumeMPFix, mp = user->GetInt("MP");
    if (mp < cost) Remove();
    FieldBattleMessage::MPReduce(user, user, std::min(mp, cost), false);
  }
  void OnCollisionEnter(Ptr<FieldObject> target) override {
    if (target->HasBuff("PatronSaint")) return;
    const double healPower = User()->GetOrDefault("HealPower") * (1 + (patronSaintReinforce + 20) * 0.01);
    AddBuff(*target, "PatronSaint",
            {.applyType = "Force", .overrideProps = {{"PatronSaint_Reinforce", double(patronSaintReinforce)}, {"HealPower", healPower}}});
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override {
    if (target->HasBuff("PatronSaint")) BuffHelper::TryRemove(target, "PatronSaint");
  }
};

// At each event of a hit, passes the plagues of the user's enemies on to three others, with their remaining time.
SKILL_OBJECT(Pandemic) {
  FromAbility pandemicReinforce{this, "Pandemic_Reinforce", FromAbility::ActivateValue}, pandemicHell{this, "Pandemic_Hell"};

  ON(Attack)() { Spread(); }
  ON(Attack_NoDamage)() { Spread(); }
  ON(Attack_AfterCalc)() { Spread(); }
  ON(Attack_BeforeKill)() { Spread(); }
  void Spread() {
    const auto enemies = User()->EnumerateFieldCharByRelation(Self->GetOrDefault("AreaMax"), "Enemy");
    // Looks for both before either spreads.
    const std::optional<double> plague = FindDuration(enemies, "Plague"), incineration = FindDuration(enemies, "Incineration");
    if (plague) Infect(enemies, "Plague", *plague);
    if (incineration) Infect(enemies, "Incineration", *incineration);
  }
  // The remaining time of the last enemy in the list that has the buff.
  static std::optional<double> FindDuration(const Seq<Ptr<FieldObject>>& enemies, std::string_view group) {
    std::optional<double> duration;
    for (const auto enemy : enemies) {
      if (!enemy->HasBuffGroup(group)) continue;
      for (const auto buff : enemy->BuffList()) {
        if (buff->BuffGroup() != group) continue;
        duration = buff->DurationTime();
        break;
      }
    }
    return duration;
  }
  void Infect(const Seq<Ptr<FieldObject>>& enemies, std::string_view group, double duration) const {
    int32_t count = 0;
    for (const auto enemy : enemies) {
      if (count == 3) return;
      if (enemy->HasBuffGroup(group)) continue;
      AddBuff(*enemy, group,
              {.applyType = "Force", .overrideProps = {{"LifeTime", duration}, {"Pandemic_Reinforce", double(pandemicReinforce)}}});
      ++count;
    }
  }

  void OnUpdate(double) override {
    if (!User() || pandemicHell <= 0 || CreateIndex() != 0) return;
    SkillUseInfo use;
    use.CreateIndex = 1;  // of this object, too: it casts itself once
    UseSkillGroundPos(Self->Position(), "Pandemic", "Pandemic", {.Use = &use});
  }
};

// Hides its user and blinds enemies.

struct Smoke : CommonSkillObject {
  FromAbility smokeBombPoisonousGas{this, "SmokeBomb_PoisonousGas"}, smokeBombDisappear{this, "SmokeBomb_Disappear"};

  void OnInitialize() override { Self->Set("ElapsedTime", 0); }
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName == "SmokeBomb_Maintenance") AddLifeTime(msg.AbilityLevel);
  }
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) final {
    const auto user = User();
    const auto aggro = user && smokeBombDisappear > 0 ? target->AggroTable() : nullptr;
    if (const double value = aggro ? aggro->GetAggro(user->Handle()) : 0; value > 0)
      aggro->SetAggro(user->Handle(), value * (1 - (0.1 + 0.03 * smokeBombDisappear)));
    return false;
  }
  void SmokeBombAddBuff(FieldObject& target) const {
    if (!target.IsAlive()) return;
    const bool isUser = target.Handle() == User()->Handle(), isEnemy = IsEnemy(target);
    if (isUser && !target.HasBuff("SmokeBomb_Buff")) {
      AddBuffToUser("SmokeBomb_Buff");
    } else if (isEnemy && !target.HasBuff("SmokeBomb_Debuff")) {
      AddBuff(target, "SmokeBomb_Debuff", {.applyType = "Force"});
    }
    if (smokeBombPoisonousGas > 0 && isEnemy && !target.HasBuffTag("Stumble"))
      AddBuff(target, "Stumble", {.applyChance = 10 + 5 * smokeBombPoisonousGas});
  }
  void OnCollisionEnter(Ptr<FieldObject> target) override { SmokeBombAddBuff(*target); }
  void OnCollisionStay(const Seq<Ptr<FieldObject>>& targets) override {
    for (const auto target : targets) SmokeBombAddBuff(*target);
  }
};

SKILL_OBJECT(SmokeBomb, Smoke) {
  int32_t smokeBomb_Poison = 0;
  double smokeBomb_PoisonDuration = 0;

  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    Smoke::OnInitialize();
  }
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    Smoke::OnRecv_apply_ability(msg);
    if (msg.AbilityName == "SmokeBomb_Poison") smokeBomb_Poison = 4 - msg.AbilityLevel;
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override { SmokeBombRemoveBuff(*target); }
  void SmokeBombRemoveBuff(FieldObject& target) const {
    if (!target.IsAlive()) return;
    if (target.HasBuff("SmokeBomb_Buff")) {
      BuffHelper::TryRemove(&target, "SmokeBomb_Buff");
    } else if (target.HasBuff("SmokeBomb_Debuff")) {
      BuffHelper::TryRemove(&target, "SmokeBomb_Debuff");
    }
  }
  void OnUpdate(double) override {
    if (smokeBomb_Poison <= 0 || !User()) return;
    smokeBomb_PoisonDuration += 0.5;
    if (smokeBomb_Poison > smokeBomb_PoisonDuration) return;
    SkillPropertyInfo numbers;
    numbers.MulAttackPower = 1;
    numbers.SplashCount = 5;
    UseSkillGroundPos(Self->Position(), "CommonGroundSkill", "SmokeBomb_Poison_Attack", {.Numbers = &numbers});
    smokeBomb_PoisonDuration = 0;
  }
};

SKILL_OBJECT(SmokeBomb_JobDungeon, Smoke) {
  void OnCollisionStay(const Seq<Ptr<FieldObject>>& targets) override {
    Smoke::OnCollisionStay(targets);
    for (const auto target : targets)
      if (IsEnemy(*target) && !target->HasBuffTag("Bleeding")) AddBuff(*target, "Bleeding", {.applyType = "Force"});
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override { SmokeBombRemoveBuff(*target); }
  void SmokeBombRemoveBuff(FieldObject& target) const {
    if (!target.IsAlive()) return;
    if (target.Handle() == User()->Handle()) {
      if (target.HasBuff("SmokeBomb_Buff")) BuffHelper::TryRemove(&target, "SmokeBomb_Buff");
    } else if (IsEnemy(target) && target.HasBuff("SmokeBomb_Debuff")) {
      BuffHelper::TryRemove(&target, "SmokeBomb_Debuff");
    }
  }
};

SKILL_OBJECT(StormCalling, NoHit) {
  void OnInitialize() override { Self->Set("ElapsedTime", 0); }
  void OnCollisionEnter(Ptr<FieldObject> target) override { StormCallingAddBuff(*target); }
  void OnCollisionStay(const Seq<Ptr<FieldObject>>& targets) override {
    for (const auto target : targets) StormCallingAddBuff(*target);
  }
  void OnCollisionLeave(Ptr<FieldObject> target) override { StormCallingRemoveBuff(*target); }
  void StormCallingAddBuff(FieldObject& target) const {
    if (target.IsAlive() && IsEnemy(target) && !target.HasBuff("StormCalling_Debuff"))
      AddBuff(target, "StormCalling_Debuff", {.applyType = "Force"});
  }
  void StormCallingRemoveBuff(FieldObject& target) const {
    if (target.IsAlive() && IsEnemy(target)) BuffHelper::TryRemove(&target, "StormCalling_Debuff");
  }
};

// The longer it exists, the harder it hits.
SKILL_OBJECT(Zesty) {
  int32_t updateCount = 0;

  void OnUpdate(double) override { ++updateCount; }
  ON(Attack)(HitMessage& m) {
    if (std::string_view(m.SkillName).find("Zesty") != std::string_view::npos) m.DamageBoost_Skill += 0.05 * updateCount;
  }
};

// Remove buffs.

SKILL_OBJECT(RemoveBuff) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>&) override {
    if (Self->ContainsKey("RemoveBuffName")) BuffHelper::TryRemove(target, Self->GetString("RemoveBuffName"));
    return true;
  }
};
SKILL_OBJECT(SurpriseAttackUnhide) {
  void OnInitialize() override {
    if (User()->HasBuff("Hiding_Buff")) BuffHelper::TryRemove(User(), "Hiding_Buff");
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject
