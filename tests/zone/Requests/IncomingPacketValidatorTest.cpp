/*
 * Checks which client requests the validator lets through, judging by their contents alone: no
 * player or client is set up here. The constructor loads small tables and then initialises the
 * validator, which reads the equipment slots from them at that point. Passes builds a request with
 * default values, lets the test fill it in and returns the verdict, and PASS and REFUSE wrap this
 * into one line per rule. The last test runs over the registered client requests to find those
 * without a rule.
 */
#include <gtest/gtest.h>

#include <limits>

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/GUID.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Requests/IncomingPacketValidator.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using GameCommon::EIdspace;

namespace {

struct IncomingPacketValidatorTest : testing::Test {
  // Boots and Hat together allow the slots 1 to 3 and 5; Ore fits in none. There is deliberately
  // little else, so an id other than those listed has no row. CharacterTitle is missing
  // altogether, which one of the tests relies on.
  Tests::Tables tables{
      R"(<idspace id="Item"><class ClassId="5" ClassName="Boots" EquipSlot="[1-3]"/>
           <class ClassId="6" ClassName="Hat" EquipSlot="[5-5]"/><class ClassId="7" ClassName="Ore"/></idspace>)",
      R"(<idspace id="Quest"><class ClassId="1" ClassName="Start"/></idspace>)",
      R"(<idspace id="QuestType"><class ClassId="1" ClassName="Collect"/></idspace>)",
      R"(<idspace id="Zone"><class ClassId="1" ClassName="Field"/></idspace>)",
      R"(<idspace id="Craft"><class ClassId="1" ClassName="Sword"/></idspace>)",
      R"(<idspace id="Achievement"><class ClassId="1" ClassName="First"/></idspace>)",
      R"(<idspace id="MaxInventorySlot"><class ClassId="1" ClassName="a"/><class ClassId="2" ClassName="b"/></idspace>)",
      R"(<idspace id="Cheer"><class ClassId="1" ClassName="Hurrah"/></idspace>)",
      R"(<idspace id="CustomizeShop"><class ClassId="1" ClassName="Wig"/></idspace>)",
      R"(<idspace id="CustomizeHairColor"><class ClassId="1" ClassName="Red"/></idspace>)"};
  Tests::TableErrors errors;
  GameEngine engine;
  Modules::IncomingPacketValidator validator;

  IncomingPacketValidatorTest() {
    // The tables have to be loaded and the engine attached before the second call, which reads the
    // EquipSlot ranges.
    validator.OnAdded(engine);
    validator.EngineOnAfterInit();
  }
  // Fields that a test leaves alone keep their defaults and are judged as well, so every other
  // required field has to be filled in for a refusal to prove anything about one field.
  template <class Request, class Fill>
  bool Passes(Fill fill) {
    Request request;
    fill(request);
    return validator.IsValidatePacket(request);
  }
};

// The variadic argument lets the filling code contain commas and several statements. Within it p
// is the request, and locals of the test are captured by reference.
#define PASS(Request, ...) EXPECT_TRUE(Passes<Request>([&](auto& p) { __VA_ARGS__; }))
#define REFUSE(Request, ...) EXPECT_FALSE(Passes<Request>([&](auto& p) { __VA_ARGS__; }))

}  // namespace

TEST_F(IncomingPacketValidatorTest, WantsItemsSlotsAndCounts) {
  // The handle that stands for an empty GUID; it is refused just like 0.
  const int32_t nobody = IES::GUIDGroup::ConvertHandle({});
  for (const int32_t slot : {1, 3, 5}) PASS(PKS_CZ_ITEM_UNEQUIP, p.slotId = slot);
  // 4 lies in the gap between [1-3] and [5-5], so the slots are checked one by one and not between
  // a lowest and a highest.
  for (const int32_t slot : {0, 4, 6}) REFUSE(PKS_CZ_ITEM_UNEQUIP, p.slotId = slot);
  // No such item exists here: the validator only wants a usable handle and does not look the item
  // up.
  PASS(PKS_CZ_ITEM_EQUIP, p.itemHandle = 999999; p.equipslot_id = 1);
  REFUSE(PKS_CZ_ITEM_EQUIP, p.itemHandle = 0; p.equipslot_id = 1);
  REFUSE(PKS_CZ_ITEM_EQUIP, p.itemHandle = nobody; p.equipslot_id = 1);

  // Levelling up needs at least one material with a count above zero.
  PASS(PKS_CZ_ITEM_LEVEL_UP, p.itemHandle = 9; p.materialHandleCounts.Set(3, 1));
  REFUSE(PKS_CZ_ITEM_LEVEL_UP, p.itemHandle = 9);
  REFUSE(PKS_CZ_ITEM_LEVEL_UP, p.itemHandle = 9; p.materialHandleCounts.Set(3, 0));
  // Unlike levelling up, this accepts a count of 0 and refuses only negative ones.
  const auto transcend = [](auto& p, int32_t count) {
    p.mainItemHandle = p.targetItemHandle = 9;
    p.materialHandleCounts.Set(3, count);
  };
  PASS(PKS_CZ_ITEM_TRANSCENDENCE, transcend(p, 0));
  REFUSE(PKS_CZ_ITEM_TRANSCENDENCE, transcend(p, -2));
  PASS(PKS_CZ_ITEM_ENCHANT, p.itemHandle = 9);
  // The first set of materials is fine, so the refusal shows that the second is checked too.
  REFUSE(PKS_CZ_ITEM_ENCHANT, p.itemHandle = 9; p.enchantMaterials.Set(3, 5); p.fixedOptionMaterials.Set(4, -2));

  PASS(PKS_CZ_FAMILY_STORAGE_UPDATE, p.Type = PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Extend; p.StackCount = 1);
  // The count that passes above is left at its default here, and that is refused.
  REFUSE(PKS_CZ_FAMILY_STORAGE_UPDATE, p.Type = PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Extend);
  REFUSE(PKS_CZ_FAMILY_STORAGE_UPDATE, p.Type = PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Add; p.StackCount = 1);
  PASS(PKS_CZ_EXTEND_INVEN_SLOTS, p.maxInvSlotId = 1; p.Increase = 1);
  // One step at a time: the same slot kind passes with an increase of 1.
  REFUSE(PKS_CZ_EXTEND_INVEN_SLOTS, p.maxInvSlotId = 1; p.Increase = 2);
  EXPECT_TRUE(errors.Take().empty());
}

TEST_F(IncomingPacketValidatorTest, WantsRowsAndNamedValues) {
  PASS(PKS_CZ_COMPANION_STATUS, p.Handle = 1; p.Status = 4);
  REFUSE(PKS_CZ_COMPANION_STATUS, p.Handle = 1; p.Status = 5);
  REFUSE(PKS_CZ_ACHIEVEMENT_REWARD, p.All = true);
  // Achievement 1 has a row and 2 has none; a single unknown id refuses the whole request.
  REFUSE(PKS_CZ_ACHIEVEMENT_REWARD, p.Achievements = {1, 2});
  // The title is looked up only when Set is true. Then the missing table leads to a refusal and an
  // entry in the errors, not to a crash.
  PASS(PKS_CZ_SET_CHARACTERTITLE, p.Title = 77);
  REFUSE(PKS_CZ_SET_CHARACTERTITLE, p.Title = 77; p.Set = true);
  EXPECT_EQ(errors.Take().at(0), "IESTableManager: GetTable idspace 'CharacterTitle' not found");

  PASS(PKS_CZ_QUEST_EVENT_CHECK, p.idspace = EIdspace::Quest; p.classId = 1);
  REFUSE(PKS_CZ_QUEST_EVENT_CHECK, p.idspace = EIdspace::Item; p.classId = 1);
  REFUSE(PKS_CZ_QUEST_EVENT_CHECK, p.idspace = static_cast<EIdspace>(99); p.classId = 1);
  // Despite the field's name 7 is not looked up as a quest, for the Quest table holds only row 1.
  // The value passes up to 7 and fails at 8, and at least one handle must come with it.
  PASS(PKS_CZ_FIELDOBJECT_TRIGGER, p.targetCurrQuestId = 7; p.targetHandles = {4});
  REFUSE(PKS_CZ_FIELDOBJECT_TRIGGER, p.targetCurrQuestId = 7);
  REFUSE(PKS_CZ_FIELDOBJECT_TRIGGER, p.targetCurrQuestId = 8; p.targetHandles = {4});

  PASS(PKS_CZ_FIELDOBJECT_CHEER_REQUEST, p.CheerClassId = 1; p.TargetHandle = 4);
  REFUSE(PKS_CZ_FIELDOBJECT_CHEER_REQUEST, p.CheerClassId = 5; p.TargetHandle = 4);

  using Look = PKS_CZ_CHANGE_CUSTOMIZE::CustomizeInfo;
  // A request that changes nothing is refused. The cast only keeps the unused parameter from
  // causing a warning.
  REFUSE(PKS_CZ_CHANGE_CUSTOMIZE, static_cast<void>(p));
  PASS(PKS_CZ_CHANGE_CUSTOMIZE, p.Costumes = {5});
  // The rules depend on the type, the first number. Type 1 passes with ids that have no row, while
  // type 0 needs a known colour: {0, 1, 1} passes and {0, 1, 9} does not. Type 2 fails with the
  // unknown shop entry 9, and type 5 fails even with known ids.
  for (auto [look, valid] :
       {std::pair(Look{1, 9, 9}, true), {Look{0, 1, 1}, true}, {Look{0, 1, 9}, false}, {Look{2, 9, 0}, false}, {Look{5, 1, 1}, false}})
    EXPECT_EQ(Passes<PKS_CZ_CHANGE_CUSTOMIZE>([&](auto& p) { p.Customizes = {look}; }), valid) << look.Type << ' ' << look.ShopId;

  using Quest = PKS_CZ_CREATE_CRAFT_QUEST::QUEST;
  PASS(PKS_CZ_CREATE_CRAFT_QUEST, p.craftClassId = 1);
  // A trigger from the Quest table is refused although its row exists. The unknown quest type 9 is
  // refused too, unless a zone is given, as in the last case.
  for (auto [quest, valid] : {std::pair(Quest{.TriggerIdspace = EIdspace::Item, .TriggerId = 5, .QuestTypeId = 1}, true),
                              {Quest{.TriggerIdspace = EIdspace::Quest, .TriggerId = 1, .QuestTypeId = 1}, false},
                              {Quest{.TriggerIdspace = EIdspace::Item, .TriggerId = 5, .QuestTypeId = 9}, false},
                              {Quest{.TriggerIdspace = EIdspace::Item, .TriggerId = 5, .QuestTypeId = 9, .ZoneId = 1}, true}})
    EXPECT_EQ(Passes<PKS_CZ_CREATE_CRAFT_QUEST>([&](auto& p) { p.craftClassId = 1, p.craftQuestList = {quest}; }), valid);
}

TEST_F(IncomingPacketValidatorTest, NamesTheItemWhoseSlotsCantBeRead) {
  // The slots are read during initialisation, so adding the row does nothing until
  // EngineOnAfterInit runs again.
  tables.Add("<idspace id='Item' partial='true'><class ClassId='8' ClassName='Gloves' EquipSlot='[4,x]'/></idspace>");
  try {
    validator.EngineOnAfterInit();
    // Reached only if the unreadable range was accepted without an exception.
    ADD_FAILURE();
  } catch (const FormatError& error) {
    EXPECT_STREQ(error.what(), "The EquipSlot of the item Gloves: fail to parse max value as integer:x");
  }
}

TEST_F(IncomingPacketValidatorTest, WantsFiniteNumbersWhateverTheRequest) {
  constexpr float kNaN = std::numeric_limits<float>::quiet_NaN(), kInfinity = std::numeric_limits<float>::infinity();
  // Close to the lowest value a float can hold: size is no reason for refusal, only NaN and
  // infinity are.
  PASS(PKS_CZ_FIELDOBJECT_MOVEDEST, p.destX = -3e38f);
  REFUSE(PKS_CZ_FIELDOBJECT_MOVEDEST, p.destY = kNaN);
  REFUSE(PKS_CZ_MAPFOG_TRIGGER, p.positionY = kInfinity);
  // Passing with just the token proves that the NaN, and not some other field, causes the refusal
  // that follows.
  PASS(PKS_CZ_ENTER_WORLD, p.AccessToken = "x");
  REFUSE(PKS_CZ_ENTER_WORLD, p.AccessToken = "x"; p.lookX = kNaN);
}

TEST_F(IncomingPacketValidatorTest, KnowsAllRequests) {
  LogLines log;
  // Fills the list of packet types that the loop goes through.
  Packet::MessagePack::PacketListInitializer::Init();
  // Only the log matters here, so the verdict on the empty request is ignored. The name filter
  // leaves out the packets that are not client requests.
  for (const Packet::PacketClass* request : Packet::PacketList::PacketTypes())
    if (request->Name.starts_with("PKS_CZ_")) validator.IsValidatePacket(*request->Make());
  // Whatever these hold does no harm.
  std::string known;
  // The whole log is compared, so these names must stand in the order of the packet list. The test
  // fails when a new request has no rule, and also when one of these four gets one.
  for (const char* name : {"PKS_CZ_MAPFOG_OPENED_GROUP", "PKS_CZ_RESTORE_PURCHASE", "PKS_CZ_VIDEO_END", "PKS_CZ_RESET_DUNGEON_CLEARED"})
    known += Format("W IncomingPacketValidator: PacketValidator not found. {0}\n", name);
  EXPECT_EQ(log.Take(), known) << "a request needs a rule in IncomingPacketValidator.cpp";
}
