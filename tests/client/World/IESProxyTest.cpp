#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/World/IESProxy.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {
namespace {

TEST(IESProxyTest, OwnValuesBeforeTheRow) {
  const Tests::Tables tables{R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore of {Place}" Place="Hill" Size="2"
                             Flag="maybe" List="{a;b}" Pair="k:v"/></idspace>)"};
  const auto row = IES::IESTableManager::GetClass("Item", 1);
  IESProxy ore(row, 7);
  std::string events;
  ore.PropertyValueChanged().SubscribeForever([&](Sym name, const IESProperty& old, const IESProperty& now) {
    events += Format("{0}: {1} -> {2}, ", name, old.GetString(), now.GetString());
  });
  EXPECT_TRUE(ore.InstanceProperties().IsNull());
  EXPECT_EQ(ore.GetEnumerator().size(), 6u);
  EXPECT_EQ(ore.Name(), "Ore of Hill");

  ore.Set("Size", 3);
  ore.Set("Size", 3);
  ore.Set("Place", "Dale");
  EXPECT_EQ(events, "Size:  -> 3, Size: 3 -> 3, Place:  -> Dale, ");
  EXPECT_EQ(ore.GetInt("Size"), 3);
  EXPECT_EQ(ore.Name(), "Ore of Dale");
  EXPECT_EQ(ore.GetEnumerator().size(), 8u);

  EXPECT_TRUE(ore.GetBoolOrDefault("Flag", true));
  EXPECT_FALSE(ore.GetBoolOrDefault("", true));
  EXPECT_THROW(ore.GetBool("Flag"), FormatError);
  EXPECT_THROW(ore.GetProperty("Nothing"), NullError);
  EXPECT_EQ(ore.GetStringArray("List").size(), 2u);
  EXPECT_EQ(row->GetPropertyOrEmpty("List").Type(), IES::ValueType::StringArray);  // for all that share the row
  EXPECT_EQ(ore.GetStringArray("Size").size(), 0u);
  EXPECT_EQ(ore.GetStringStringOrDefault("Pair", "", "").second, "v");
  EXPECT_EQ(ore.GetStringStringOrDefault("None", "a", "b").second, "b");
}

TEST(IESProxyTest, TakesOverWhatTheZoneReports) {
  LogLines log;
  IESProxy thing(nullptr, 7);
  Seq<Packet::Message::PKS_ZC_PROPERTY> list;
  for (int i = 0; i < 3; ++i) list.Add({});
  list.At(0).propId = GameCommon::EPropId::None;
  list.At(1).propId = GameCommon::EPropId{9999};
  list.At(2).propId = GameCommon::EPropId::Level;
  list.At(2).value = 5;
  thing.LoadProperties(list);
  EXPECT_EQ(log.Take(), "E IESProxy: LoadProperties - invalid propId .None\nE IESProxy: LoadProperties - invalid propId .9999\n");
  EXPECT_EQ(thing.GetInt("Level"), 5);
}

}  // namespace
}  // namespace ClientLib
