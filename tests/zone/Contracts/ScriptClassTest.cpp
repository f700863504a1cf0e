#include <gtest/gtest.h>

#include <memory>

#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"

using namespace ZoneServerLib::Scripting;

namespace {

namespace Buff {
struct TestScript : IBuffScript {
  int32_t IsAbleToAddStack(Ptr<IES::MessageBase>) override { return 5; }
};
SCRIPT(TestScript);
}  // namespace Buff

namespace Npc {
// The interface isn't the class's first base, so their addresses differ.
struct Base {
  virtual ~Base() = default;
  int32_t number = 1;
};
struct TestScript : Base, INpcScript {
  float OnDead(Ptr<ZoneServerLib::FieldObject>) override { return 3; }
};
SCRIPT(TestScript);
}  // namespace Npc

struct TestDungeon : IDungeonMapScript {};
SCRIPT(TestDungeon);

const ScriptClass* Find(std::string_view category, std::string_view name) {
  const ScriptClass* each = ScriptClass::First();
  while (each && (each->Category != category || each->Name != name)) each = each->Next;
  return each;
}

}  // namespace

TEST(ScriptClass, IsFoundUnderItsInterfaceAndMakesScripts) {
  ASSERT_TRUE(Find("buff", "TestScript"));
  std::unique_ptr<IBuffScript> buff(Find("buff", "TestScript")->New<IBuffScript>());
  EXPECT_EQ(buff->IsAbleToAddStack({}), 5);

  ASSERT_TRUE(Find("npc", "TestScript"));
  std::unique_ptr<INpcScript> npc(Find("npc", "TestScript")->New<INpcScript>());
  EXPECT_EQ(npc->OnDead({}), 3);
  EXPECT_THROW(Find("npc", "TestScript")->New<IBuffScript>(), InvalidCastError);

  EXPECT_TRUE(Find("fieldmap", "TestDungeon"));
}
