#include "services/LocalServices/GameData.h"

#include <algorithm>
#include <filesystem>

#include "base/Func.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "data/IES/Xml/XmlParser_2.h"

namespace LocalServices {

std::string_view GameData::Row::Text(std::string_view column) const {
  const auto found = Columns.find(column);
  return found == Columns.end() ? std::string_view() : found->second;
}

int32_t GameData::Row::Int(std::string_view column, int32_t defaultValue) const {
  int32_t value;
  return TryParse(Text(column), value) ? value : defaultValue;
}

// Its own columns, and those of all rows that it inherits from.
static void Collect(const IES::IESClass& from, GameData::Row& row) {
  for (const auto& parent : from.ExtendParents()) Collect(*parent, row);
  from.Foreach([&](Sym column, const IES::IESProperty& value) {
    row.Columns.insert_or_assign(std::string(column.view()), std::string(value.ToString()));
  });
}

GameData::GameData(const std::string& dataRoot) {
  static constexpr const char* kTables[] = {"Achievement",
                                            "AchievementReward",
                                            "CardExp",
                                            "CardFusionCost",
                                            "CardFusionExp",
                                            "CharacterTitle",
                                            "Craft",
                                            "CraftCategory",
                                            "CraftResult",
                                            "CustomizeDefault",
                                            "CustomizeHairColor",
                                            "CustomizeShop",
                                            "DailyEvents",
                                            "DailyEventsRewards",
                                            "DailyQuest",
                                            "DailyQuestReward",
                                            "Dungeon",
                                            "DungeonCategory",
                                            "DungeonRewards",
                                            "DungeonRewardsCategory",
                                            "EnchantCost_GameMoney",
                                            "EnchantCost_Material",
                                            "EquipmentOptionType_Drop",
                                            "Exp",
                                            "FamilyBuff",
                                            "FamilyItem",
                                            "Fellow",
                                            "FellowRankUp",
                                            "FieldAchievement",
                                            "Furniture",
                                            "Furniture_Level",
                                            "Furniture_Shop",
                                            "LocalFurniture",
                                            "LocalHouse",
                                            "FusionCost",
                                            "Guild",
                                            "GuildShop",
                                            "Item",
                                            "ItemBoxGroupChoice",
                                            "ItemEXPTable",
                                            "ItemLevelUpReward",
                                            "ItemOption",
                                            "ItemReinforceCost",
                                            "ItemSubExtend",
                                            "Ability",
                                            "Job",
                                            "MasterAchievement",
                                            "MasterAchievementReward",
                                            "MasterAchievementSeason",
                                            "MaxBarrackSlot",
                                            "MaxCharSlot",
                                            "PC",
                                            "Package",
                                            "Quest",
                                            "Ranking",
                                            "RankingCategory",
                                            "RankingRewards",
                                            "RestPointReward",
                                            "Task",
                                            "TaskReward",
                                            "StaticNpc",
                                            "TranscendenceCost",
                                            "Vidaru",
                                            "VidaruRankUp",
                                            "Warp",
                                            "Zone",
                                            "FellowBox",
                                            "GachaDropTable",
                                            "GachaScheduling",
                                            "LootBox",
                                            "PickUpGroupCategory",
                                            "VidaruBox",
                                            "boxes/FamilyItem"};
  for (const char* name : kTables) {
    // What the family does in a day or a season lies with the client's tables.
    std::string file = dataRoot + "/shared_client_zone/load_when_boot/ies/" + name + ".xml";
    if (!std::filesystem::exists(file)) file = dataRoot + "/clientlib/load_when_boot/ies/dots/" + name + ".xml";
    if (!std::filesystem::exists(file)) file = dataRoot + "/clientlib/load_when_boot/ies/" + name + ".xml";
    const auto table = std::filesystem::exists(file) ? IES::Xml::XmlParser_2().ParseFromFile(file.c_str()) : nullptr;
    if (!table) continue;
    for (const auto& from : table->Rows()) {
      Row& row = tables_[name].emplace_back(from->ClassId(), std::string(from->ClassName()), std::string(from->Category()),
                                            std::string(from->SubCategory()));
      Collect(*from, row);
    }
  }
}

template <class Fits>
const GameData::Row* GameData::FindIf(std::string_view table, Fits fits) const {
  const auto rows = tables_.find(table);
  if (rows == tables_.end()) return nullptr;
  const auto row = std::ranges::find_if(rows->second, fits);
  return row == rows->second.end() ? nullptr : &*row;
}

const GameData::Row* GameData::Find(std::string_view table, int32_t classId) const {
  return FindIf(table, [&](const Row& row) { return row.ClassId == classId; });
}
const GameData::Row* GameData::Find(std::string_view table, std::string_view className) const {
  return FindIf(table, [&](const Row& row) { return row.ClassName == className; });
}

std::vector<const GameData::Row*> GameData::All(std::string_view table) const {
  std::vector<const Row*> rows;
  if (const auto all = tables_.find(table); all != tables_.end())
    for (const Row& row : all->second) rows.push_back(&row);
  return rows;
}
std::vector<const GameData::Row*> GameData::OfCategory(std::string_view table, std::string_view category) const {
  std::vector<const Row*> rows;
  const auto all = tables_.find(table);
  if (all == tables_.end()) return rows;
  for (const Row& row : all->second)
    if (row.Category == category) rows.push_back(&row);
  return rows;
}

}  // namespace LocalServices
