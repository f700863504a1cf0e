#include "frontend/tools/TableFaults.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/ReportLog.h"
#include "engine/Scene.h"
#include "engine/Ui/Panel.h"

using namespace engine;

namespace {

// In one line; the log has all of it.
Str Shorten(std::string_view fault) {
  constexpr size_t kMost = 150;
  std::string text(fault);
  std::ranges::replace_if(
      text, [](char c) { return c == '\r' || c == '\n' || c == '\t'; }, ' ');
  size_t end = std::min(text.size(), kMost);
  while (end < text.size() && (text[end] & 0xC0) == 0x80) --end;  // not within a letter
  return end < text.size() ? Format("{0}...", text.substr(0, end)) : Str(text);
}

struct TableFaults final : Component {
  Ptr<const IES::ReportLog> Log;

 private:
  void Update() override {
    constexpr size_t kShown = 8;
    const auto& faults = Log->Faults();
    if (faults.size() == seen_) return;
    DevPanel::Area({8, 160});
    if (DevPanel::Button(Format("{0} faults in the tables: hide", faults.size() - seen_), 12)) return void(seen_ = faults.size());
    for (size_t i = std::max(seen_, faults.size() - std::min(faults.size(), kShown)); i < faults.size(); ++i)
      DevPanel::Label(Shorten(faults[i]), 12, {1, 0.6f, 0.4f, 1});
  }

  size_t seen_ = 0;
};

}  // namespace

void ShowTableFaults(const IES::ReportLog& log) {
  GameObject& object = GameObject::Create("TableFaults");
  object.SurvivesSceneChange = true;
  object.AddComponent<TableFaults>().Log = &log;
}
