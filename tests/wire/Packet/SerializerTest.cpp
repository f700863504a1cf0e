#include <gtest/gtest.h>

#include "base/MsgPack.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/PacketParser.h"
#include "wire/Packet/Serializer.h"

using namespace Packet;
using namespace Packet::Message;

namespace {

// A body before it is scrambled, as hexadecimal digits.
template <class T>
std::string Plain(const T& packet) {
  MsgPack::Writer writer;
  MsgPack::Encode(writer, *PacketList::Find(typeid(T))->Fields, &packet);
  std::string text;
  for (const char byte : writer.view()) text += Format("{0:X2}", static_cast<uint8_t>(byte));
  return text;
}

template <class T>
T FromPlain(std::string_view bytes) {
  T packet;
  MsgPack::Reader reader(bytes);
  MsgPack::Decode(reader, *PacketList::Find(typeid(T))->Fields, &packet);
  return packet;
}

template <class T>
T With(auto fill) {
  T packet;
  fill(packet);
  return packet;
}

}  // namespace

TEST(Serializer, BytesOfPackets) {
  auto zone = [](int32_t id) { return With<PKS_CZ_ONLOAD_ZONE>([&](auto& p) { p.zone_id = id; }); };
  EXPECT_EQ(Plain(zone(5)), "9105");
  EXPECT_EQ(Plain(zone(-1)), "91FF");
  EXPECT_EQ(Plain(zone(300)), "91CD012C");
  EXPECT_EQ(Plain(zone(70000)), "91CE00011170");

  // No fields; what constructors set; values that can be absent; the reserved place.
  EXPECT_EQ(Plain(PKS_CZ_PING()), "90");
  EXPECT_EQ(Plain(PKS_CZ_ITEM_ENCHANT()), "9400C08080");
  EXPECT_EQ(Plain(PKS_CZ_ITEM_CRAFT()), "920001");
  EXPECT_EQ(Plain(PKS_ZC_REWARD()), "94009080C2");
  EXPECT_EQ(Plain(With<PKS_CZ_ENTER_WORLD>([](auto& p) { p.lookX = 0.f, p.AccessToken = "a"; })), "95A161CA00000000C000C2");
  EXPECT_EQ(Plain(PKS_ZC_ENTER_ZONE()), "970000C0CB0000000000000000C0CA00000000CA00000000");
  EXPECT_EQ(Plain(With<PKS_ZC_PLAY_WIKI_UPDATE>([](auto& p) {
              p.typePageValues.Set(PKS_ZC_PLAY_WIKI_UPDATE::CATEGORY::ITEM, Dict<int32_t, int32_t>{{3, -1}});
            })),
            "9181028103FF");
}

TEST(Serializer, MissingFieldsAreZeroAndSurplusOnesSkipped) {
  EXPECT_EQ(FromPlain<PKS_CZ_ITEM_CRAFT>("\x91\x07").Count, 0);
  const auto reward = FromPlain<PKS_ZC_REWARD>("\x91\x07");
  EXPECT_EQ(reward.targetHandle, 7);
  EXPECT_TRUE(reward.rewardProperties.IsNull() && reward.rewardItems.IsNull());
  // The reserved place holds a record here, and a ninth field follows.
  const auto zone = FromPlain<PKS_ZC_ENTER_ZONE>(std::string_view("\x98\x01\x02\xC0\x03\x92\x01\x90\x04\x05\x06", 11));
  EXPECT_EQ(zone.zoneID, 2);
  EXPECT_EQ(zone.LookX, 4);
  EXPECT_EQ(zone.LookY, 5);
}

TEST(Serializer, ScramblesWithAKeyOf37Bytes) {
  PKS_ZC_SERVER_EXIT packet;
  packet.reason = std::string(300, 'x');
  const SocketLib::SocketData data = Serializer::Serialize(packet);
  EXPECT_EQ(data.Msg(), 194);
  ASSERT_EQ(data.size(), 304u);  // 91 DA 01 2C
  std::string key;
  for (size_t i = 4; i < data.size(); ++i) key += static_cast<char>(data.data()[i] ^ 'x');
  EXPECT_NE(key.substr(0, 37), std::string(37, key[0]));
  for (size_t i = 37; i < key.size(); ++i) ASSERT_EQ(key[i], key[i - 37]) << i;

  // The body can be read again, by every holder.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Serializer::Parse<PKS_ZC_SERVER_EXIT>(data.view()).reason, packet.reason);
}

TEST(PacketParser, DropsWhatItCannotRead) {
  LogLines log;
  for (const uint16_t id : {0, 60000}) {
    EXPECT_FALSE(PacketParser::Parse(SocketLib::SocketData(id)));
    EXPECT_EQ(log.Take(), Format("E PacketHandler: Packet Parsing for {0} Requested, but no matching parser found.(PacketListCount:{1})\n",
                                 id, PacketList::Count()));
  }
  EXPECT_FALSE(PacketParser::Parse(SocketLib::SocketData(131, 3)));
  EXPECT_TRUE(log.Take().starts_with("E PacketHandler: Packet Parsing error. id:131, - len:3, e: "));

  PKS_ZC_PING ping;
  ping.timestamp = 1.5;
  const Ref<PKS_BASE> packet = PacketParser::Parse(Serializer::Serialize(ping));
  ASSERT_TRUE(packet);
  EXPECT_EQ(dynamic_cast<PKS_ZC_PING&>(*packet).timestamp, 1.5);
}

TEST(PacketList, KeepsTheFirstClassOfAnId) {
  const int32_t count = MessagePack::PacketListInitializer::Init();
  EXPECT_EQ(PacketList::Get<PKS_ZC_GET_REST_POINT_REWARD>(), 296);
  EXPECT_EQ(PacketList::Get<PKS_ZC_ITEM_CRAFT_RESULT::CraftItem>(), 0);
  LogLines log;
  PacketList::Add(8, *PacketList::Get(9));
  EXPECT_EQ(log.Take(), "E Packet: id 8 already exists - previous : PKS_CZ_PING, incoming : PKS_CZ_ENTER_DUNGEON\n");
  EXPECT_EQ(PacketList::Get<PKS_CZ_PING>(), 8);
  EXPECT_EQ(PacketList::Count(), count);
}
