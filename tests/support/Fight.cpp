#include "tests/support/Fight.h"

#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace Tests {

// What a monster has from its script. Who grows with his level has a wolf's round numbers here, however the game's are weighed.
static void SetStats(FieldObject& fo) {
  if (!fo.HasTag(EFOTag::FieldChar)) return;
  if (fo.ContainsKey("MaxHPFix") && fo.GetInt("BaseMaxHP") == 0)
    for (const auto& [name, value] : {std::pair("BaseMaxHP", 100), {"MaxHPFix", 1}, {"BaseAttackPower", 20}, {"BaseDefense", 5}})
      fo.Set(name, value);
  if (!fo.ScriptClass()) {
    using namespace Kv7::CP::DependencyGraphs;
    Scripting::FieldCharBase::SetFieldCharCP(fo);
    Install(*fo.IES(), Npc_inner(), Npc_child());
    Scripting::FieldCharBase::SetFieldCharBaseProperty(fo);
  }
  fo.HP(fo.MaxHP());
}

Fight::Fight(double roll)
    : Stage("test_field", {std::make_shared<Scripting::InterfacedScriptProvider>()}),
      Client((OnMade = SetStats, AddPlayer())),
      Player(Client.Player()),
      Wolf(Add("Npc", "Wolf", {2, 0})),
      dice_(roll) {}

}  // namespace Tests
