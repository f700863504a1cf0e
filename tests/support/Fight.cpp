#include "tests/support/Fight.h"

#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Combat/FieldCharCp.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace Tests {

Util::Random Always(double part) {
  // The state that the generator turns into this number.
  auto x = static_cast<uint64_t>(part * 0x1p53) << 11;
  const auto unshift = [&](int by) {
    for (uint64_t y = x; y >>= by;) x ^= y;
  };
  unshift(31);
  x *= 0x319642B2D24D8EC3;
  unshift(27);
  x *= 0x96DE1B173F119089;
  unshift(30);
  return Util::Random(x, 0);
}

// What the scripts of players and monsters set.
static void SetStats(FieldObject& fo) {
  using namespace Kv7::CP;
  Scripting::FieldCharBase::SetFieldCharCP(fo);
  if (fo.HasTag(EFOTag::PC)) {
    Scripting::FieldCharCp::BindPlayer(*fo.IES());
    for (const char* boost : {"MulEquipItemDropRateBoost", "MulMaterialDropBoost", "MulRareItemDropBoost", "MulGameMoneyBoost",
                              "MulExpBoost", "MulFellowExpBoost"})
      fo.Set(boost, 0);
    fo.Set("Exp", 0);
    fo.Set("JobMoveSpeed", 5000);
    fo.Set("JobAttackSpeed", 1000);
    fo.Set("JobMaxTargetRange", 10);
    DependencyGraphs::Install(*fo.IES(), DependencyGraphs::PC_inner(), DependencyGraphs::PC_child());
  } else {
    DependencyGraphs::Install(*fo.IES(), DependencyGraphs::Npc_inner(), DependencyGraphs::Npc_child());
  }
  Scripting::FieldCharBase::SetFieldCharBaseProperty(fo);
  fo.HP(fo.MaxHP());
}

static void AddCharacterComponents(FieldObject& fo) {
  if (!fo.HasTag(EFOTag::FieldChar)) return;
  fo.AddComp<FocNavigator>();
  fo.AddComp<FocFieldCharMove>();
  fo.AddComp<FocFieldCharBattle>();
  fo.AddComp<FocBuffInventory>();
  fo.AddComp<FocSkillInventory>();
  fo.AddComp<FocSkillCaster>();
  fo.AddComp<FocAggro>();
  fo.AddComp<FocTaskScheduler>();
  if (fo.HasTag(EFOTag::PC)) {
    fo.AddComp<FocJobInventory>();
    fo.AddComp<FocAbilityInventory>();
    fo.AddComp<FocStanceManager>();
  } else {
    fo.AddComp<FocAICombat>();
    fo.AddComp<FocBTHost>();
  }
  SetStats(fo);
}

Fight::Fight(double roll)
    : Stage("test_field", {std::make_shared<Scripting::InterfacedScriptProvider>()}),
      Client((AddComponents = AddCharacterComponents, AddPlayer())),
      Player(Client.Player()),
      Wolf(Add("Npc", "Wolf", {2, 0})),
      before_(std::exchange(Util::RAND::Inst(), Always(roll))) {}

Fight::~Fight() { Util::RAND::Inst() = before_; }

}  // namespace Tests
