// Data tables and their reports in tests.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "data/IES/IESTableManager.h"

namespace Tests {

// Registers tables for as long as it lives:
//   Tables tables{R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Price="5"/></idspace>)"};
struct Tables {
  Tables() = default;
  Tables(std::initializer_list<std::string_view> xml);
  Tables(const Tables&) = delete;
  ~Tables();
  // A row takes the place of the one that has its name. Throws what the reader reports.
  Ptr<IES::IESTable> Add(std::string_view xml);
};

// Those without which no zone starts, empty.
struct EngineTables : Tables {
  EngineTables() : Tables{"<idspace id='Achievement'/>", "<idspace id='Quest'/>", "<idspace id='Npc'/>", "<idspace id='StaticNpc'/>"} {}
};

// Collects the errors that the tables report while it lives, as "invoker: message".
struct TableErrors {
  TableErrors();
  std::vector<std::string> Texts;
  // The texts so far, which it forgets.
  std::vector<std::string> Take() { return std::exchange(Texts, {}); }

 private:
  Subscription subscription_;
};

}  // namespace Tests
