// Takes down which columns code reads, while it lives, that the schema of their table doesn't declare: who fills them would be told off.
//
//   "Npc.ClickSound, src/frontend/field/Agent.cpp:413"
#pragma once

#include <map>
#include <string>

#include "base/Calls.h"
#include "data/IES/Columns.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTable.h"
#include "data/IES/MissingValues.h"

namespace Tests {

class UndeclaredColumns {
 public:
  UndeclaredColumns() {
    Reads().clear();
    IES::onMissingValue = Hear;
  }
  ~UndeclaredColumns() { IES::onMissingValue = nullptr; }
  std::string Take() {
    std::string all;
    for (const auto& [column, line] : std::exchange(Reads(), {}))
      if (!line.empty()) all += column + ", " + line + '\n';
    return all;
  }

 private:
  static std::map<std::string, std::string>& Reads() {
    static std::map<std::string, std::string> reads;
    return reads;
  }
  static bool IsFree(const IES::IESTable& table) { return table.PropertyCount() == 0 && IES::Columns::SharedWith(table).empty(); }
  static void Hear(const IES::IESClass& row, Sym name, bool isOfObject) {
    if (isOfObject || !name || !row.Table()) return;
    const auto [read, isNew] = Reads().try_emplace(std::string(row.Idspace()) + '.' + std::string(name.view()));
    // Numbered columns go on as long as there are any, and a table without a schema takes everything.
    const bool isNumbered = name.view().find_first_of("0123456789") != std::string_view::npos;
    if (!isNew || isNumbered || IsFree(*row.Table()) || IES::Columns::Has(*row.Table(), name)) return;
    const std::string line = Calls().Line({"src/data/", "tests/support/"});
    // The client's objects have values of their own; others take rows of any table, or of any job.
    for (const char* free : {"World/IESProxy", "World/FieldObject", "widgets/ActorView", "shop/LootBoxView", "hud/Recommendations",
                             "items/IconFilling", "characters/SkillSlots", "quests/QuestTexts"})
      if (line.find(free) != line.npos) return;
    read->second = line;
  }
};

}  // namespace Tests
