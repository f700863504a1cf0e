/*
 * Decides whether an event counts for a quest step, and prepares a step when it starts. OnNext
 * finds the row of kConditions that matches both the quest type and the trigger type, wraps the
 * event in an Occasion and runs the row's check, which With and Call give the message in its own
 * type. OnStart either stores a deadline in the step or sends the player a message about the
 * present state, so that what is already true can count without a new event. OnReceiveMsg hands
 * out quest items for kills; the checks themselves just answer yes or no.
 */
#include "zone/Scripting/ProgressCheckerBase.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/ProgressCheckerCommon.h"
#include "zone/Scripting/QuestUtil.h"

namespace ZoneServerLib::Scripting {

using namespace ServiceCommon::IESNames;
using namespace PropNames;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using Logger::Log::Error;

namespace {

// An event, with the step that may count it.
struct Occasion {
  // The references and the body are borrowed, so an Occasion must not outlive the OnNext call that
  // builds it.
  FieldObject& pc;
  const IESClass& quest;
  const Str trigger;  // the quest's, for this player
  const Ptr<MessageBase> body;
  Util::Random& generator;

  // An empty trigger matches nothing, not even an event whose own name is empty.
  bool IsTrigger(const Str& name) const { return !trigger.empty() && trigger == name; }
  // Reads the trigger as a list of names; an entry has to match as a whole.
  bool IsAmongTriggers(const Str& name) const {
    const auto names = Util::StringParserNew::ToStringArraySafe(trigger);
    return std::find(names.begin(), names.end(), name) != names.end();
  }
};

// In units of 1/10000, from the quest's "Target". The default is for a name without a number.
bool Draw(const IESClass& quest, const Str& name, int32_t defaultChance, Util::Random& generator) {
  // A name that is not listed in "Target" fails without using up a random number. A listed chance
  // of 2500 succeeds for draws of 0 to 2499, about one in four.
  const auto chances = GetStringIntDictionary(quest, Target, defaultChance);
  const int32_t* chance = chances.Find(name);
  return chance && generator.Next(10000) < *chance;
}

// In the player's own zone only the kills of NPCs count that this zone spawns.
bool CountsHere(const NotifyNpcKillMessage& kill) { return !kill.isLocal || QuestUtil::IsLocalNpc(kill.ClassNameOfTarget); }

bool Kill_Npc(const Occasion& now, const NotifyNpcKillMessage& kill) { return CountsHere(kill) && now.IsTrigger(kill.ClassNameOfTarget); }
// The quest's trigger plays no part here. A kill with no zone name, or with one that has no row,
// does not count, since it can't be shown to lie outside a dungeon.
bool Kill_Any(const Occasion&, const NotifyNpcKillMessage& kill) {
  const auto zone = kill.ZoneName.empty() ? nullptr : GetClass(TableNames::Zone, kill.ZoneName);
  return zone && zone->Category() != "Dungeon" && CountsHere(kill);
}
// The trigger names a zone here, not an NPC.
bool Kill_ZoneCheck(const Occasion& now, const NotifyNpcKillMessage& kill) {
  return CountsHere(kill) && !QuestUtil::ExcludeKillZone(kill.ClassNameOfTarget) && now.IsTrigger(kill.ZoneName);
}
bool Kill_GroupCheck(const Occasion& now, const NotifyNpcKillMessage& kill) {
  return CountsHere(kill) && now.IsAmongTriggers(kill.ClassNameOfTarget);
}
// "Target" decides both which NPCs count and how often, so the trigger is not consulted. Each kill
// is a fresh draw.
bool Gather_Stack(const Occasion& now, const NotifyNpcKillMessage& kill) {
  return CountsHere(kill) && Draw(now.quest, kill.ClassNameOfTarget, 1, now.generator);
}
bool Collect_Stack(const Occasion& now, const NotifyProgressMessage& progress) {
  return Draw(now.quest, progress.ClassNameOfTarget, 1, now.generator);
}

// An NPC of either kind.
Ptr<IESClass> FindNpc(const Str& name) {
  // A name found in both tables gives the Npc row.
  const auto npc = GetClass(TableNames::Npc, name);
  return npc ? npc : GetClass(TableNames::StaticNpc, name);
}
bool Trigger_Npc(const Occasion& now, const NotifyTriggerNpcMessage& click) {
  if (click.QuestName != now.quest.ClassName()) return false;
  if (now.IsTrigger(click.NpcName)) return true;
  // Another NPC also counts if it shares its dialogue extension with the one the quest names: with
  // trigger A of extension E, a click on B of extension E is accepted. The empty extension is
  // ruled out first, or two NPCs without one would match each other.
  const auto npc = click.NpcDialogExtend.empty() ? nullptr : FindNpc(now.trigger);
  return npc && npc->GetStringOrDefault(DialogExtend) == click.NpcDialogExtend;
}

// Items.
bool Have_Item(const Occasion& now, const ItemCountUpdateMessage& change) {
  // AddCount is not looked at, so a loss passes too; Gather_Item adds that condition. An empty
  // trigger accepts every item.
  return now.trigger.empty() || now.IsTrigger(change.ClassNameOfTarget);
}
bool Gather_Item(const Occasion& now, const ItemCountUpdateMessage& change) { return change.AddCount > 0 && Have_Item(now, change); }
bool Gather_EquipItem(const Occasion&, const ItemCountUpdateMessage& change) {
  const auto item = change.AddCount > 0 ? GetClass(TableNames::Item, change.ClassNameOfTarget) : nullptr;
  if (!item) return false;
  // The test is on the rows that the item extends, not on the item's own category.
  const auto& parents = item->ExtendParents();
  return std::any_of(parents.begin(), parents.end(), [](const auto& parent) { return parent->Category() == "Category_Equip"; });
}
int32_t Count(const Occasion& now, const Str& item) { return now.pc.ItemCount(item); }
// Looks at what the player holds now; the message contributes nothing but its type. Unlike in
// Have_Item, an empty trigger fails.
bool HaveTriggerItem(const Occasion& now, const NotifyProgressMessage&) { return !now.trigger.empty() && Count(now, now.trigger) >= 1; }
bool Equip_Item(const Occasion& now, const NotifyItemEquippedMessage& equipped) { return now.IsTrigger(equipped.ClassNameOfTarget); }
bool Use_Item(const Occasion& now, const NotifyProgressMessage& used) {
  if (now.trigger.empty()) Error("Use_Item", "Trigger value is empty");
  return now.IsAmongTriggers(used.ClassNameOfTarget);
}
bool Reinforce_Item(const Occasion&, const NotifyItemLevelUpMessage&) { return true; }
// The trigger is read as a number. For 10, reaching level 10 or 12 counts and 9 does not; a
// trigger that yields 0 is never met.
bool Reinforce_Level(const Occasion& now, const NotifyItemLevelUpMessage& levelUp) {
  const int32_t level = Kv7Quest::PropertyLoader::GetTriggerInt(now.quest, now.pc.ClassName(), 0);
  return level > 0 && levelUp.level >= level;
}

// Crafts.

// The first craft that can give the item, or null. Each item is looked for once, until the tables change.
Ptr<IESClass> FindCraftOf(const Str& item) {
  // The cache is shared by all calls and kept for the life of the process. A different table
  // object or a different row count marks it as outdated.
  static Ref<IESTable> crafts, results;
  static int32_t craftCount, resultCount;
  static OrderedMap<Str, Ptr<IESClass>> found;
  const auto table = GetTable(TableNames::Craft), resultTable = GetTable(TableNames::CraftResult);
  if (!table || !resultTable) return nullptr;
  if (crafts != table || results != resultTable || craftCount != table->Count() || resultCount != resultTable->Count()) {
    crafts = table, craftCount = table->Count();
    results = resultTable, resultCount = resultTable->Count();
    found.clear();
  }
  // The entry may itself hold null, which records that no craft gives the item, so that the search
  // is not repeated for it.
  if (const auto* known = found.Find(item)) return *known;
  const auto rows = table->Rows();
  const auto row =
      std::find_if(rows.begin(), rows.end(), [&](const auto& craft) { return PureFormula::CraftUtil::HasCraftResultItem(*craft, item); });
  return found[item] = row == rows.end() ? nullptr : *row;
}

// Each material must be there in its full amount: for 3 of one and 2 of another, holding 3 and 1
// fails. A craft with no materials passes.
bool HasMaterials(const Occasion& now, const IESClass& craft) {
  const auto materials = PureFormula::CraftUtil::GetMaterialItem(*craft.Table(), craft.ClassId());
  return std::all_of(materials.begin(), materials.end(),
                     [&](const auto& material) { return Count(now, material.first) >= material.second; });
}
bool Craft_Item(const Occasion& now, const NotifyItemCraftedMessage& crafted) { return now.IsTrigger(crafted.ClassNameOfTarget); }
bool Craft_Group(const Occasion& now, const NotifyItemCraftedMessage& crafted) {
  constexpr char kLogger[] = "QuestHelpFuncs";
  if (now.trigger.empty()) return Error(kLogger, "CraftGroup:empty trigger column"), false;
  // The message names the item made, not the craft, so the craft is searched for backwards. If
  // several crafts give the item, the group of the first one in the table decides.
  const auto craft = FindCraftOf(crafted.ClassNameOfTarget);
  if (!craft) Error(kLogger, "There is no recipe with resultItem:{0}", crafted.ClassNameOfTarget);
  return craft && craft->Group() == now.trigger;
}
// Here the message names the craft and the trigger names the item, the reverse of Craft_Group's
// search. OnStart sends the craft's class name to suit this.
bool Craft_QuestStart(const Occasion& now, const NotifyProgressMessage& started) {
  const auto craft = GetClass(TableNames::Craft, started.ClassNameOfTarget);
  return craft && PureFormula::CraftUtil::HasCraftResultItem(*craft, now.trigger);
}
// One craft of the group with all its materials is enough; materials spread over several crafts do
// not add up.
bool Craft_GroupHaveItem(const Occasion& now) {
  const auto table = GetTable(TableNames::Craft);
  if (!table || !table->ContainsByGroup(now.trigger)) return false;
  const auto crafts = table->GetByGroup(now.trigger);
  return std::any_of(crafts.begin(), crafts.end(), [&](const auto& craft) { return HasMaterials(now, *craft); });
}
bool Craft_QuestHaveItem(const Occasion& now) {
  // Weighs the first craft that gives the item, even if a later one could be made.
  const auto craft = FindCraftOf(now.trigger);
  return craft && HasMaterials(now, *craft);
}

// Places: circles with x, y and radius.
bool IsInside(Vec2 position, const Vec3& circle) { return position.SqrDistanceTo({circle.X, circle.Y}) < circle.Z * circle.Z; }
// One circle is enough, and its edge lies outside. For the circle (100, 200, 50) the point (130,
// 200) is in, as 900 < 2500, while (150, 200) is out, as 2500 is not less than 2500.
bool Enter_RegionCheck(const Occasion& now, const NotifyRegionMessage& region) {
  const auto circles = GetVec3Array(now.quest, EventPosition);
  return std::any_of(circles.begin(), circles.end(), [&](const Vec3& circle) { return IsInside(region.CharacterPosition, circle); });
}
bool Escort_NpcCheck(const Occasion& now, const NotifyEscortNpcMessage& escort) {
  const auto circles = GetVec3Array(now.quest, EventPosition);
  // Player and NPC must stand in the same circle; one in each of two circles doesn't count.
  const auto areBothInside = [&](const Vec3& circle) {
    return IsInside(escort.CharacterPosition, circle) && IsInside(escort.NpcPosition, circle);
  };
  // Without an index every circle is tried. With one, just that circle counts, numbered from 1:
  // for three circles, 1 to 3 are valid, and 0 or 4 fails.
  if (!escort.CheckIndex) return std::any_of(circles.begin(), circles.end(), areBothInside);
  const int32_t index = *escort.CheckIndex;
  return index >= 1 && index <= static_cast<int32_t>(circles.size()) && areBothInside(circles[static_cast<size_t>(index - 1)]);
}

// The player and its quests.
bool LevelChanged_Myself(const Occasion&, const NotifyLevelUpMessage& levelUp) { return levelUp.Level > 0; }
// JobList may hold more than the new job: NotifyJobs fills it with the whole job inventory. A job
// held since before the step began therefore counts as well.
bool Job_ChangeCheck(const Occasion& now, const NotifyJobChangedMessage& jobs) {
  return std::any_of(jobs.JobList.begin(), jobs.JobList.end(), [&](const Str& job) { return now.IsAmongTriggers(job); });
}
bool Dungeon_ClearCheck(const Occasion& now, const NotifyDungeonMessage& dungeon) { return now.IsTrigger(dungeon.DungeonClassName); }
bool Quest_ClearCheck(const Occasion& now, const ChangedQuestStateMessage& quest) { return now.IsTrigger(quest.questName); }
// Takes a list of quests, whereas Quest_ClearCheck compares with a single name.
bool Quest_StartCheck(const Occasion& now, const ChangedQuestStateMessage& quest) { return now.IsAmongTriggers(quest.questName); }
// These messages carry the quest's own name, since for such quests the trigger has another use:
// OnStart reads it as seconds for "WaitTime" and as the NPC for "ProtectNpc".
bool IsOwnTime(const Occasion& now, const NotifyProgressMessage& progress) { return progress.ClassNameOfTarget == now.quest.ClassName(); }
// An empty name means that nothing is equipped; OnStart sends one in that case.
bool Equip_VidaruCheck(const Occasion&, const NotifyProgressMessage& vidaru) { return !vidaru.ClassNameOfTarget.empty(); }
bool OpenUI_Check(const Occasion&) { return true; }
bool IsOnBoard(const Occasion& now, const NotifyUnlockQuestMessage& unlocked) {
  // The trigger names the board. The board lists quests by class name and the message by id, so
  // each name is resolved to its row before comparing.
  const auto offered = BoardQuestStart_Check::GetQuestBoardQuests(now.trigger);
  return std::any_of(offered.begin(), offered.end(), [&](const Str& name) {
    const auto quest = GetClass(TableNames::Quest, name);
    return quest && std::find(unlocked.quests.begin(), unlocked.quests.end(), quest->ClassId()) != unlocked.quests.end();
  });
}
// The skill, item, group, zone or dialogue that the quest names.
bool IsTarget(const Occasion& now, const NotifyProgressMessage& progress) { return now.IsTrigger(progress.ClassNameOfTarget); }

// As gives null if the message is of another type, so a row of kConditions paired with the wrong
// message is simply not met.
template <class Body>
bool Call(bool (*check)(const Occasion&, const Body&), const Occasion& now) {
  const auto body = As<Body>(now.body);
  return body && check(now, *body);
}
// For checks that read nothing from the message. There must still be one.
bool Call(bool (*check)(const Occasion&), const Occasion& now) { return now.body && check(now); }
// Gives checks with different message types one plain signature, so that a single table can hold
// them. The check's own signature selects the overload of Call.
template <auto check>
bool With(const Occasion& now) {
  return Call(check, now);
}

// Neither type is a key by itself; the pair is.
struct Condition {
  std::string_view questType, triggerType;
  bool (*isMet)(const Occasion&);
};
// "HaveItem" and its relatives stand here twice, to react both to a change of the inventory and to
// the question that OnStart asks. "EnterRegion" and "WarpRegion" each accept both region triggers.
// A new kind of quest needs a row here, or OnNext answers false for it.
constexpr Condition kConditions[] = {
    {"Kill", "Kill_Npc", With<Kill_Npc>},
    {"KillAny", "Kill_Npc", With<Kill_Any>},
    {"KillZone", "Kill_Npc", With<Kill_ZoneCheck>},
    {"KillGroup", "Kill_Npc", With<Kill_GroupCheck>},
    {"GatherStack", "Kill_Npc", With<Gather_Stack>},
    {"CollectStack", "Collect_Stack", With<Collect_Stack>},
    {"Trigger", "Trigger_Npc", With<Trigger_Npc>},
    {"GatherItem", "Gather_Item", With<Gather_Item>},
    {"GatherQuestItem", "Gather_Item", With<Gather_Item>},
    {"GatherEquipItem", "Gather_Item", With<Gather_EquipItem>},
    {"HaveItem", "Gather_Item", With<Have_Item>},
    {"HaveItemCraft", "Gather_Item", With<Have_Item>},
    {"HaveItemShop", "Gather_Item", With<Have_Item>},
    {"HaveItem", "Have_Item", With<HaveTriggerItem>},
    {"HaveItemCraft", "Have_Item", With<HaveTriggerItem>},
    {"HaveItemShop", "Have_Item", With<HaveTriggerItem>},
    {"EquipItem", "Equip_Item", With<Equip_Item>},
    {"UseItem", "Use_Item", With<Use_Item>},
    {"UseSkill", "Use_Skill", With<IsTarget>},
    {"Fusion", "Fusion_Item", With<IsTarget>},
    {"Transcendence", "Transcendence_Item", With<IsTarget>},
    {"Enchant", "Enchant_Item", With<IsTarget>},
    {"ItemLevelUp", "Reinforce_Item", With<Reinforce_Item>},
    {"ItemLevel", "Reinforce_Item", With<Reinforce_Level>},
    {"Craft", "Craft_Item", With<Craft_Item>},
    {"CraftGroup", "Craft_Item", With<Craft_Group>},
    {"CraftQuestStart", "Craft_Quest_Start", With<Craft_QuestStart>},
    {"CraftGroupStart", "Craft_Group_Start", With<IsTarget>},
    {"CraftGroupHaveItem", "Have_Item", With<Craft_GroupHaveItem>},
    {"CraftGroupHaveItem", "Gather_Item", With<Craft_GroupHaveItem>},
    {"CraftQuestHaveItem", "Have_Item", With<Craft_QuestHaveItem>},
    {"CraftQuestHaveItem", "Gather_Item", With<Craft_QuestHaveItem>},
    {"LevelChanged", "LevelChanged_Myself", With<LevelChanged_Myself>},
    {"EnterZone", "Enter_Zone", With<IsTarget>},
    {"EnterRegion", "Enter_Region", With<Enter_RegionCheck>},
    {"EnterRegion", "Warp_Region", With<Enter_RegionCheck>},
    {"WarpRegion", "Enter_Region", With<Enter_RegionCheck>},
    {"WarpRegion", "Warp_Region", With<Enter_RegionCheck>},
    {"EscortNpc", "Escort_Npc", With<Escort_NpcCheck>},
    {"JobChange", "Job_Change", With<Job_ChangeCheck>},
    {"DungeonClear", "Dungeon_Clear", With<Dungeon_ClearCheck>},
    {"QuestClear", "Quest_Clear", With<Quest_ClearCheck>},
    {"QuestStart", "Quest_Start", With<Quest_StartCheck>},
    {"WaitTime", "Time_Wait", With<IsOwnTime>},
    {"ProtectNpc", "Time_Wait", With<IsOwnTime>},
    {"EquipVidaru", "Equip_Vidaru", With<Equip_VidaruCheck>},
    {"DialogShow", "Dialog_Show", With<IsTarget>},
    {"OpenUI", "Open_UI", With<OpenUI_Check>},
    {"BoardQuestStart", "Quest_Unlock", With<IsOnBoard>},
};

}  // namespace

// Kinds come in the order of the table, and one with several rows, such as "HaveItem", is listed
// once.
Seq<Str> KindsOfQuests() {
  Seq<Str> kinds;
  for (const Condition& condition : kConditions)
    if (!kinds.Contains(condition.questType)) kinds.Add(condition.questType);
  return kinds;
}

// `pc` must not be null. The first row that matches both names decides, even if its check fails; a
// pair without a row gives false.
bool ProgressCheckerBase::OnNext(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType, Ptr<MessageBase> msgBody) {
  if (!questClass) return false;
  const Str questType = questClass->GetStringOrDefault(QuestType);
  for (const Condition& condition : kConditions)
    if (condition.questType == questType && condition.triggerType == triggerType)
      return condition.isMet({*pc, *questClass, Kv7Quest::PropertyLoader::GetTrigger(*questClass, pc->ClassName()), msgBody, generator});
  return false;
}

void ProgressCheckerBase::OnReceiveMsg(Ptr<FieldObject> pc, Ptr<IESClass> questClass, std::string_view triggerType,
                                       Ptr<MessageBase> msgBody) {
  const auto kill = As<NotifyNpcKillMessage>(msgBody);
  // For "GatherQuestItem" the kill itself is not what counts. It may yield the item, and the table
  // counts that quest by "Gather_Item".
  if (!kill || triggerType != "Kill_Npc" || !questClass || questClass->GetStringOrDefault(QuestType) != "GatherQuestItem") return;
  const Str item = questClass->GetStringOrDefault(trigger);
  // The default chance of 0 means that an NPC listed without a number yields nothing. The item is
  // tested first, so no number is drawn for a quest that names none.
  if (!item.empty() && Draw(*questClass, kill->ClassNameOfTarget, 0, generator)) pc->CreateItemByHuntAndCollect(item);
}

// Sends the player a quest message as if the event had just happened. The target may stay empty
// for checks that look at the player instead.
static void Notify(FieldObject& pc, MsgId id, const Str& target = {}) {
  NotifyProgressMessage message;
  message.ClassNameOfTarget = target;
  pc.OnReceiveQuestMsg(&pc, id, &message);
}

static void NotifyJobs(FieldObject& pc) {
  NotifyJobChangedMessage message;
  // No change has taken place, so the current job stands as both the new and the previous one.
  // Job_ChangeCheck reads the list filled below.
  if (const auto job = pc.CurrentJob()) message.NewJobName = message.prevJobName = job->ClassName();
  if (const auto jobs = pc.JobInventory())
    for (const auto& job : jobs->Jobs()) message.JobList.Add(job->ClassName());
  pc.OnReceiveQuestMsg(&pc, QuestMsg::NotifyJobChanged, &message);
}

static void NotifyBoard(FieldObject& pc, const Str& board) {
  const auto quests = pc.QuestSub();
  if (!quests) return;
  for (const Str& name : BoardQuestStart_Check::GetQuestBoardQuests(board)) {
    const auto quest = GetClass(TableNames::Quest, name);
    // Unknown and locked quests are passed over. The first unlocked one ends the search, because
    // IsOnBoard needs no more than one match.
    if (!quest || !quests->IsUnlockedQuest(quest->ClassId())) continue;
    NotifyUnlockQuestMessage message;
    message.quests = Seq<int32_t>{quest->ClassId()};
    return pc.OnReceiveQuestMsg(&pc, QuestMsg::NotifyQuestUnlocked, &message);
  }
}

bool ProgressCheckerBase::OnStart(Ptr<FieldObject> pc, Ptr<ProgressCheckerCommon> progressChecker) {
  ProgressCheckerCommon& step = *progressChecker;
  const auto quest = step.IES()->GetBaseClass();
  const Str questType = step.GetStringOrDefault(QuestType);
  // `seconds` is the name of a step property that holds a duration. The result is a fixed point in
  // UTC, in ticks, so it does not depend on when it is read.
  const auto after = [&](Sym seconds) { return (DateTime::UtcNow() + TimeSpan::FromSeconds(step.GetOrDefault(seconds))).Ticks(); };
  const auto triggerOfQuest = [&] { return Kv7Quest::PropertyLoader::GetTrigger(*quest, pc->ClassName()); };

  if (questType == "ProtectNpc") {
    // The duration comes from Target here, as the trigger is taken by the NPC's name; "WaitTime"
    // below keeps its duration in the trigger.
    step.Set("ProtectNpc", triggerOfQuest());
    step.Set("ProtectTime", after(Target));
  } else if (questType == "WaitTime") {
    step.Set(WaitTime, after(trigger));
  } else if (questType == "JobChange") {
    NotifyJobs(*pc);
  } else if (questType == "HaveItem" || questType == "HaveItemCraft" || questType == "HaveItemShop") {
    // Lets items that the player already holds count at once, without waiting for the next change
    // of the inventory.
    Notify(*pc, QuestMsg::NotifyHaveItemCheck);
  } else if (questType == "EquipVidaru") {
    const auto vidaru = pc->VidaruInventory() ? pc->VidaruInventory()->EquipVidaru() : nullptr;
    Notify(*pc, QuestMsg::NotifyVidaruEquiped, vidaru ? vidaru->ClassName() : "");
  } else if (const bool isGroup = questType == "CraftGroupStart"; isGroup || questType == "CraftQuestStart") {
    const int32_t id = pc->CurrCraftQuestId();
    // An id of 0 means that there is no current craft, which is not an error; the step then waits
    // for a later event. An id without a row is logged below.
    if (id == 0) return true;
    const auto craft = GetClass(TableNames::Craft, id);
    if (!craft) {
      Error("ProgressCheckerBase", "SetQuestInitData - not found craft : {0}, type: {1}", id, questType);
    } else if (isGroup) {
      // The group's name goes out here because IsTarget compares it directly with the trigger.
      Notify(*pc, QuestMsg::NotifyCraftGroupStarted, craft->Group());
    } else {
      Notify(*pc, QuestMsg::NotifyCraftQuestStarted, craft->ClassName());
    }
  } else if (questType == "BoardQuestStart") {
    NotifyBoard(*pc, triggerOfQuest());
  }
  return true;
}

Seq<Str> BoardQuestStart_Check::GetQuestBoardQuests(const Str& questBoardName) {
  Seq<Str> quests(empty);
  // The name must belong to a static NPC, as the row is used without a test. If that NPC has a
  // dialogue extension, the extension's row supplies the click dialogues in its place.
  auto board = GetClass(TableNames::StaticNpc, questBoardName);
  const Str extend = board->GetStringOrDefault(DialogExtend);
  if (!extend.empty()) board = GetClass(TableNames::DialogExtend, extend);
  const auto dialogs = GetStringArray(*board, ClickDialog);
  if (dialogs.empty()) {
    Error("BoardQuestStart_Check", "Not found dialog names - {0}", questBoardName);
    return quests;
  }
  // Only the first click dialogue is searched for quests. If it has no row, the loop doesn't start
  // and the result is empty.
  const auto dialog = GetClass(TableNames::Dialog, dialogs[0]);
  for (int32_t i = 1; dialog; ++i) {
    const std::string column = Format("SelectDialog{0}", i);
    const Str quest = dialog->GetStringOrDefault(column + "Arg");
    // The choices are read from SelectDialog1 upwards until the first that starts no quest. If 1
    // and 2 start quests and 3 does not, the result has two names, and a quest at 4 is not
    // reached.
    if (dialog->GetStringOrDefault(column + "Type") != "QUEST_START" || quest.empty()) break;
    quests.Add(quest);
  }
  return quests;
}

}  // namespace ZoneServerLib::Scripting
