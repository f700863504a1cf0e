// Names and captions of quests, as players read them.
#include <algorithm>

#include "base/Text.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestTypes.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/PureFormula/CraftUtil.h"

using IES::IESClass, IES::IESTableManager::GetClass;

namespace {

// A text for the player's job wins: the column's name is jobColumn with the player's class name
// behind it, "Name_" and so on. Without a player, or if that column is missing or blank, the plain
// column is read.
Str ByJob(const IESClass& quest, const char* column, const char* jobColumn) {
  const auto player = client().Player;
  const Str text = player ? quest.GetStringOrDefault(Sym(Format("{0}{1}", jobColumn, player->ClassName()))) : Str("");
  return IsNullOrWhiteSpace(text) ? quest.GetStringOrDefault(column) : text;
}

// Empty for an unknown class name, which Fill and CraftResultName rely on to choose their
// fallback.
Str NameIn(const char* table, const Str& className) {
  const auto row = GetClass(table, className);
  return row ? IES::GetName(*row) : Str("");
}
Str NamesIn(const char* table, const Seq<Str>& classNames) {
  std::vector<Str> names;
  for (const Str& name : classNames) names.push_back(NameIn(table, name));
  return Join(", ", names);
}

// Puts the name in place of "trigger_job" in the caption, or else of "trigger".
Str Fill(const Str& caption, const Str& name) {
  // The longer word has to be tried first, since "trigger" is a part of it: with the name "Monk",
  // "trigger_job" would otherwise become "Monk_job".
  if (name.empty()) return caption;
  return Replace(caption, Contains(caption, "trigger_job") ? "trigger_job" : "trigger", name);
}

// The quest's type decides in which table the trigger is looked up. Types that aren't named here
// keep their caption as it is.
Str CaptionOf(const IESClass& quest, const Str& caption, const Str& trigger) {
  const Str type = quest.GetStringOrDefault("QuestType");
  const auto is = [&](std::initializer_list<std::string_view> types) { return std::ranges::find(types, type.view()) != types.end(); };
  if (is({"ItemLevelUp", "CraftQuestStart", "Enchant", "CraftQuestHaveItem", "Craft", "Transcendence", "Fusion"}))
    return Fill(caption, NameIn("Item", trigger));
  // Here the column holds the level itself rather than a class name, so it goes into the caption
  // without a lookup.
  if (is({"ItemLevel"})) return Fill(caption, quest.GetStringOrDefault("trigger"));
  if (is({"JobChange"})) return Replace(caption, "trigger_job", NamesIn("Job", Util::StringParserNew::ToStringArraySafe(trigger)));
  if (is({"CraftGroupStart", "CraftGroup", "CraftGroupHaveItem"})) return Replace(caption, "trigger", NameIn("CraftGroup", trigger));
  if (is({"QuestStart"})) {
    // The caption isn't used for this type. The text is made of the quoted titles of the quests
    // that the trigger names, with the type's suffix behind them; names without a row are left
    // out.
    std::vector<std::string> titles;
    for (const Str& name : Util::StringParserNew::ToStringArraySafe(trigger))
      if (const auto row = GetClass("Quest", name)) titles.push_back(Format("'{0}'", GetQuestTitleByJob(*row)));
    return Join(Text(914), titles) + std::string(QuestSuffix(type));
  }
  return caption;
}

// "Short sword craft", "Leaf gather"
QuestTexts CraftTexts(const ClientLib::ProgressChecker& checker) {
  // Craft and trigger are read from the checker, not from the quest's row. Without the craft both
  // texts are empty.
  const auto craft = GetClass("Craft", checker.GetIntOrDefault("CraftId"));
  if (!craft) return {"", ""};
  const Str type = checker.GetStringOrDefault("QuestType");
  const Str target = NameIn("Item", checker.GetStringOrDefault("trigger")), suffix = QuestSuffix(type);
  // Trim takes away the space that would be left at one end if the target or the suffix is empty.
  return {CraftQuestName(*craft), Trim(Format("{0} {1}", target, suffix))};
}

}  // namespace

Str CraftResultName(const IESClass& craft) {
  const Str name = NameIn("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(craft));
  return name.empty() ? Text(1436) : name;
}
Str CraftQuestName(const IESClass& craft) { return Format("{0} {1}", CraftResultName(craft), Text(518)); }

Str QuestSuffix(const Str& questType) {
  const auto row = GetClass("QuestType", questType);
  return row ? row->GetStringOrDefault("SuffixMsg") : Str("");
}

Str GetQuestTitleByJob(const IESClass& quest) { return ByJob(quest, "Name", "Name_"); }
Str GetQuestCaptionByJob(const IESClass& quest) { return ByJob(quest, "caption", "caption_"); }

QuestTexts GetQuestFormattedCaption(const IESClass& quest, Ptr<const ClientLib::ProgressChecker> checker) {
  // Worked out first, as every early way out below that logs an error returns it after the comma.
  const QuestTexts plain{GetQuestTitleByJob(quest), GetQuestCaptionByJob(quest)};
  const auto player = client().Player;
  if (!player) return Logger::Log::Error("SessionUI.Quest", "Player is null"), plain;
  // A craft quest can be described by its checker alone, so without one only the plain texts are
  // left.
  if (quest.Idspace() == "CraftQuest") {
    if (checker) return CraftTexts(*checker);
    return Logger::Log::Error("SessionUI.Quest", "GetQuestFormattedCaption - CraftQuest but, props is null"), plain;
  }
  const Str caption = CaptionOf(quest, plain.Caption, Kv7Quest::PropertyLoader::GetTrigger(quest, player->ClassName()));
  // A caption that came out empty gives way to the plain one, so the quest isn't shown without its
  // text.
  return {plain.Title, caption.empty() ? plain.Caption : caption};
}

Str GetCategoryString(const Str& category) {
  // The order counts: a category that contains both words is a job change.
  return Contains(category, "Quest_Job") ? Str("JobChangeQuest") : Contains(category, "Dungeon") ? Str("DungeonQuest") : category;
}

// Gives one string of the trigger and the names in "Target", each of these with a comma behind it
// and without its count. An empty trigger with the targets Wolf and Bear gives "Wolf,Bear,"; a
// craft type with the trigger Sword and no targets gives "Craft_Sword".
Str GetTargetClassName(const IESClass& quest) {
  const auto player = client().Player;
  if (!player) return Logger::Log::Error("SessionUI", "GetTargetClassName - Player is null"), Str();
  const Str type = quest.GetStringOrDefault("QuestType");
  const bool isCraft = type == "Craft" || type == "CraftQuestStart" || type == "CraftQuestHaveItem";
  std::string target = Format("{0}{1}", isCraft ? "Craft_" : "", Kv7Quest::PropertyLoader::GetTrigger(quest, player->ClassName()));
  if (type != "ProtectNpc")  // there it is a time
    for (const auto& [name, count] : IES::GetStringIntDictionary(quest, "Target")) target += Format("{0},", name);
  return target;
}

// True for the row that stands last in its category, so the order of the table's rows decides.
// Without a table, or with no rows in the category, the answer is false.
bool IsLastQuest(const IESClass& quest) {
  const auto table = IES::IESTableManager::TryGetTable(quest.Idspace());  // a dungeon's own aim has none
  const IES::RowList rows = table ? table->GetByCategory(quest.Category()) : IES::RowList();
  return !rows.empty() && rows[rows.size() - 1]->ClassId() == quest.ClassId();
}
