#include <gtest/gtest.h>

#include <map>

#include "client/World/FieldObject.h"
#include "frontend/terminal/Story.h"
#include "tests/support/Play.h"
#include "wire/Packet/Message/Combat.h"

namespace {

TEST(Story, TellsOfEveryBlow) {
  Tests::Play::Populate(10, true);  // a single wolf: others would fight on
  Tests::Play play;
  std::map<std::string, int32_t> told, dealt;  // the damage by the attacker's name
  const Terminal::Story story(play->Client, [&](const Str& line) {
    const auto blow = line.view().find(" strikes "), amount = line.view().rfind(" for ");
    const auto name = line.view().substr(0, std::min(blow, line.view().find(" hits hard, and strikes ")));
    if (blow != std::string_view::npos) told[std::string(name)] += std::atoi(line.c_str() + amount + 5);
  });
  const auto listening = play->Client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* blow = dynamic_cast<const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    const auto attacker = blow ? play->Client.GetFieldObject(blow->attackerHandle) : nullptr;
    if (attacker && blow->damage > 0 && blow->attackerHandle != blow->mainTargetHandle) dealt[attacker->Name.c_str()] += blow->damage;
  });
  play.Enter();
  ASSERT_TRUE(play->Fight(play->FindMonster("Wolf")));
  play->Run(1);
  for (auto* blows : {&told, &dealt}) blows->erase("Boar");  // which fights on, and is told of later
  EXPECT_GT(dealt.size(), 1u);
  EXPECT_EQ(told, dealt);
}

}  // namespace
