/*
 * Puts the faults of a log over the window until they are hidden. The component reads the log in
 * every frame and remembers how many faults were there when the button was pressed, so later ones
 * bring the list back without the old ones.
 */
#include "frontend/tools/TableFaults.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/ReportLog.h"
#include "engine/Scene.h"
#include "engine/Ui/Panel.h"

using namespace engine;

namespace {

// In one line, and first of all where it is: "Item.xml:12 ...". The log has all of it.
Str Shorten(std::string_view fault) {
  constexpr size_t kMost = 170;
  // Moves the place to the front: "Bad row (data/Item.xml:12)" becomes "Item.xml:12 Bad row". A
  // fault that doesn't end in such a bracket with a path stays as it is.
  const size_t place = fault.rfind(" ("), name = fault.rfind('/');
  const bool hasPlace = fault.ends_with(')') && name != fault.npos && place < name;
  std::string text(hasPlace ? Format("{0} {1}", fault.substr(name + 1, fault.size() - name - 2), fault.substr(0, place)) : Str(fault));
  std::ranges::replace_if(
      text, [](char c) { return c == '\r' || c == '\n' || c == '\t'; }, ' ');
  // Counts bytes of UTF-8, not letters. The cut moves back while it would fall on a byte that
  // continues a letter.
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
    // With 10 faults of which 7 were hidden, it says 3.
    if (DevPanel::Button(Format("{0} faults in the tables: hide", faults.size() - seen_), 12)) return void(seen_ = faults.size());
    // The first one may have brought about the others.
    for (size_t i = seen_; i < std::min(faults.size(), seen_ + kShown); ++i) DevPanel::Label(Shorten(faults[i]), 12, {1, 0.6f, 0.4f, 1});
  }

  size_t seen_ = 0;
};

}  // namespace

void ShowTableFaults(const IES::ReportLog& log) {
  GameObject& object = GameObject::Create("TableFaults");
  object.SurvivesSceneChange = true;
  object.AddComponent<TableFaults>().Log = &log;
}
