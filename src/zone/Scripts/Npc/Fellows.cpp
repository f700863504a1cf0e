// Fellows that fight at a player's side, and NPCs that only follow a player.
#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Items/FocFellow.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/Npc/Talkers.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Npc {

// Fills in just what is missing, so ranges that the NPC already has take precedence. Out of combat
// the default is 5; the caller chooses the one for combat.
static void StayNear(FieldObject& npc, double rangeInCombat) {
  if (!npc.ContainsKey("SummonerChaseRange")) npc.Set("SummonerChaseRange", 5);
  if (!npc.ContainsKey("SummonerChaseRangeWhenCombat")) npc.Set("SummonerChaseRangeWhenCombat", rangeInCombat);
}

// Gives the behaviour tree the handle of the fellow's employer.
static void TellEmployer(FieldObject& npc, int32_t handle, Ptr<IESObject> dataTable, const char* logger) {
  // The handle is passed on only if its object can be found. Otherwise "HandleOfEmployer" is not
  // written and the tree keeps what it had.
  if (const auto employer = Neighbour(npc, handle))
    dataTable->Set("HandleOfEmployer", employer->Handle());
  else
    Logger::Log::Error(logger, "summoner is null : {0}", handle);
}

// Fellows don't disappear when they die.
NPC(Fellow_Base, TalkableNpc) {
  void OnInitialize() override {
    TalkableNpc::OnInitialize();
    StayNear(*Self, 10);
    // An NPC without a posture is treated like those with any posture other than "Assist" and gets
    // 1.
    Self->Set("TargetOffset", Self->GetStringOrDefault("Posture") == "Assist" ? -1 : 1);
    Self->Set("OffsetAngle", 45);
  }
  // The base's work on death is left out, and the result is the fellow's own cooldown in place of
  // a fixed number: a property of 30 gives 30.0. The revival itself is left to OnPostDead.
  float OnDead(Ptr<FieldObject>) override { return static_cast<float>(Self->GetIntOrDefault("BaseResurrectionCoolDown")); }
  bool OnPostDead() override {
    if (const auto fellow = Self->Fellow()) fellow->Resurrect();
    // The false is what keeps the object from being removed, and it is returned even when there is
    // no fellow to resurrect.
    return false;
  }
};

NPC(Fellow_Common, Fellow_Base) {
  void OnInitialize() override {
    Fellow_Base::OnInitialize();
    // An id without a row in the table is no error; the fellow just goes without the attributes
    // below.
    const auto fellow = IES::IESTableManager::GetClass("Fellow", Self->GetIntOrDefault("FellowId"));
    const Str attribute = fellow ? fellow->GetStringOrDefault("Attribute") : Str();
    const auto* weapon = EnumInfoOf<GameCommon::EWeaponAttribute>().Find(attribute);
    // The member with the value 0 counts as no attribute, so a name that is found isn't enough.
    if (weapon && weapon->Value != 0) {
      Self->Set("FellowAttribute", attribute);
      // The key is built from the name: an attribute called "Fire" would set "FireAttributeLevel"
      // to 1.
      Self->Set(Format("{0}AttributeLevel", attribute), 1);
    }
    // Checked apart from the weapon attribute because it is another enum; a name may be known to
    // one and not to the other.
    if (BattleFunc::GetDefenderAttributeToString(attribute) != GameCommon::EdefenderAttribute::None)
      Self->Set("DefenderAttribute", attribute);
  }
  void OnUpdate(double elapsedTime) override {
    Fellow_Base::OnUpdate(elapsedTime);
    const auto fellow = Self->Fellow();
    // Removes the NPC when its owner can't be found near it any more. Without a fellow behind it
    // there is no owner to ask for, and it stays.
    if (fellow && !Neighbour(*Self, fellow->OwnerHandle())) Self->Suicide();
  }
  void OnRegisterBTEnvironmentVariables(Ptr<IESObject> dataTable) override {
    if (!dataTable) return Logger::Log::Error("Fellow_Common", "dataTable is null");
    // The owner comes from the fellow itself and not from a property of the NPC. Without a fellow
    // nothing is written or logged.
    if (const auto fellow = Self->Fellow()) TellEmployer(*Self, fellow->OwnerHandle(), dataTable, "Fellow_Common");
  }

 protected:
  void ReCalcCP() override {
    Fellow_Base::ReCalcCP();
    // The values read are not used, so any effect of this loop lies in the reads themselves.
    for (const char* stat : {"RegenHP", "RegenSP"}) Self->IES()->GetOrDefault(stat);
  }
  void ReCalcSkills() override {
    // Static, so the symbols are made on the first call and then shared by all fellows of this
    // kind.
    static const Sym stats[] = {Sym("AddSkillMaxTargetRange"),
                                Sym("MulSkillMaxTargetRange"),
                                Sym("AddSkillCastingDuration"),
                                Sym("MulSkillCastingDuration"),
                                Sym("MulSkillChargeIntervalRatio"),
                                Sym("AddSkillConsumeMP"),
                                Sym("MulSkillConsumeMP"),
                                Sym("AddSkillCooldownTime"),
                                Sym("MulSkillCooldownTime"),
                                Sym("AddSkillSplashCount"),
                                Sym("AddSkillAreaMax"),
                                Sym("AddSkillAreaMin"),
                                Sym("AddSkillAreaOffset"),
                                Sym("AddSkillLoopInterval"),
                                Sym("MulSkillLoopInterval"),
                                Sym("AddSkillChannelingDurationTime"),
                                Sym("MulSkillChannelingDurationTime"),
                                Sym("AddSkillChannelingLoopCount"),
                                Sym("MulSkillChannelingLoopCount"),
                                Sym("AddSkillMaxAttachCount"),
                                Sym("MulSkillMaxAttachCount"),
                                Sym("AddSkillBoostSkillSpeed"),
                                Sym("MulSkillBoostSkillSpeed")};
    for (const Sym stat : stats) Self->IES()->GetOrDefault(stat);
    // Comes last, after the base's recalculation and the reads of the stats above.
    Self->RefreshSkill();
  }
};

struct BornWithBuff : Fellow_Common {
  // Keeps the pointer and doesn't copy the text, so the name must outlive the NPC. The string
  // literals that the subclasses pass do.
  explicit BornWithBuff(const char* buff) : buff_(buff) {}
  void OnInitialize() override {
    Fellow_Common::OnInitialize();
    // Given after the base's initialization, so the attributes and their levels are already set
    // when the buff arrives.
    GiveBuff(Self, Self, buff_);
  }

 private:
  const char* const buff_;
};
NPC(Fellow_ElementalistMaster, BornWithBuff) {
  Fellow_ElementalistMaster() : BornWithBuff("Fellow_ElementalistCommon") {}
};
NPC(Fellow_RagerMaster, BornWithBuff) {
  Fellow_RagerMaster() : BornWithBuff("Fellow_RangerCommon") {}
};

// Starts the fight of a job's dungeon.
NPC(Fellow_JobDungeon, Fellow_Base) {
  static constexpr const char* _logger = "Fellow_JobDungeon";

  void OnEnteredMap() override {
    const auto map = Self->CurrentMap();
    // In the open world this fellow enters without an action.
    if (!map || !map->IsInstanceZone()) return;
    const Str type = Self->GetStringOrDefault("EnterActiveType"), name = Self->GetStringOrDefault("EnterObjectName");
    if (type == "Skill" && Self->ContainsKey("EnterObjectName")) {
      using IES::IESTableManager::GetClass;
      // A skill needs a row in both tables. If one is missing, this is logged and the skill isn't
      // used at all.
      if (!GetClass("Skill", name)) return Logger::Log::Error(_logger, "OnEnterMap Not Found Skill ClassName : {0}", name);
      if (!GetClass("SkillObject", name)) return Logger::Log::Error(_logger, "OnEnterMap Not Found SkillObject ClassName : {0}", name);
      AddHarmlessSkill(*Self, name);
    } else if (type == "Buff" && Self->ContainsKey("EnterObjectName")) {
      // Reaches the enemies that are within 20 at the moment of entering; those that come later
      // don't get the buff.
      for (const auto& enemy : Self->EnumerateFieldCharByRelation(20, "Enemy")) GiveBuff(Self, enemy, name);
    }
  }
  void OnRegisterBTEnvironmentVariables(Ptr<IESObject> dataTable) override {
    if (!dataTable) return Logger::Log::Error(_logger, "dataTable is null");
    // Takes the handle from the NPC's own property, unlike Fellow_Common, which asks the fellow
    // for its owner. The fellow is merely a condition here.
    if (Self->Fellow()) TellEmployer(*Self, Self->GetIntOrDefault("HandleOfEmployer"), dataTable, _logger);
  }
};

NPC(FollowNpc, TalkableNpc) {
  void OnInitialize() override {
    TalkableNpc::OnInitialize();
    // The same 5 as out of combat, so by default a fight doesn't let it stray further from its
    // player. Not being a Fellow_Base, it has no resurrection either.
    StayNear(*Self, 5);
  }
};
NPC(HoldObject, TalkableNpc) {};

}  // namespace ZoneServerLib::Scripting::Npc
