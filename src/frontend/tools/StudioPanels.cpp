// Buttons over the studios' scenes, for what their tools can do. What a button chooses goes on with each press, and back with the mouse's
// right button.
#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Panel.h"
#include "frontend/tools/EffectStudioTool.h"
#include "frontend/tools/RoomTableEditor.h"
#include "frontend/tools/Studio.h"

using namespace engine;
namespace Tables = IES::IESTableManager;

namespace {

constexpr float kText = 18;
constexpr Vector2 kSize{250, 34};

bool Press(const Str& text) { return DevPanel::Button(text, kText, kSize); }
template <class List>
bool Choose(const Str& text, int32_t& chosen, const List& list) {
  // The index starts at 0 and the label at 1: the first of 12 reads "(1/12)". The count goes along
  // so that the choice stays within the list.
  const auto count = static_cast<int32_t>(list.size());
  return DevPanel::Choose(Format("{0} ({1}/{2})", text, chosen + 1, count), chosen, count, kText, kSize);
}
// A number that goes up and down; never below 0.
bool Turn(const char* name, double& value, double step) {
  const int32_t way = DevPanel::Step(Format("{0}: {1:0.##}", name, value), kText, kSize);
  // The result is held at 0: from 0.05, a step back of 0.1 gives 0 and not -0.05. A press at 0
  // still returns true, though the value stays.
  value = std::max(value + way * step, 0.);
  return way != 0;
}

// Rows of "ActorPresetList", and how they look.
struct ActorPanel final : Component {
  void Update() override {
    // Draws nothing until the table of presets has been read.
    if (!Tables::Contains("ActorPresetList")) return;
    const auto table = Tables::GetTable("ActorPresetList");
    Seq<Str> categories = table->GetCategoryList();
    categories.Add("");  // most are in none: beasts, villagers, things
    DevPanel::Area({20, 20});
    const Str category = categories[static_cast<size_t>(category_)];
    // Gathers each reason to build the actor anew, so that it is built at most once a frame, after
    // all buttons had their turn.
    bool isNew = !ActorStudio::edited.Row();
    // The preset goes back to 0 with a new category, because the old index may lie beyond the end
    // of the new list.
    if (Choose(category.empty() ? Str("Others") : category, category_, categories)) preset_ = 0, isNew = true;
    // Asks by the index again and not by the category above, since the button may just have
    // changed it.
    const auto rows = ActorStudio::PresetsOf(categories[static_cast<size_t>(category_)]);
    // The |= calls Choose in any case. With || the button would be missing in frames where isNew
    // is already set.
    isNew |= Choose(rows[static_cast<size_t>(preset_)]->ClassName(), preset_, rows);
    // Has to come before the numbers below, which show the fields of the row that is now loaded.
    if (isNew) ActorStudio::edited.Load(rows[static_cast<size_t>(preset_)]);
    for (const auto& [column, step] : {std::pair("Scale", .05), {"ShadowSize", .05}, {"Skin", .1}, {"Grayscale", .1}}) {
      double value = ActorStudio::edited.Fields().GetOrDefault(column);
      if (!Turn(column, value, step)) continue;
      // Changes the edited fields only; the table's row waits for "Save".
      ActorStudio::edited.Set(column, value);
      isNew = true;
    }
    if (Press("As it was")) ActorStudio::edited.Revert(), isNew = true;
    if (Press("Save")) ActorStudio::edited.Save();
    if (isNew) ActorStudio::BuildActor();
    const bool isFaced = Press("Face another");
    // Passes on the row's name alone, so changes to the fields aren't handed to the one that faces
    // it.
    if (isFaced) ActorStudio::BuildTarget(ActorStudio::edited.Row()->ClassName());

    for (ActorStudioCaptureScreen* screen : Scene::FindAll<ActorStudioCaptureScreen>()) {
      // Two are seen from the side.
      if (isFaced) screen->Object().Position({12, .75f, 1.5f}), screen->Object().Rotation(Quaternion::Euler(0, 270, 0));
      // A folder that was set before is kept.
      if (screen->basePath.empty()) screen->basePath = Application::SavedPath;
      // Written in every frame, so the panel decides which category is captured, whatever the
      // component had.
      screen->category = category;
      if (Press("Picture")) screen->CaptureActor();
      if (Press(screen->IsRunning() ? "Stop" : "Pictures of all")) screen->IsRunning() ? screen->Stop() : screen->CaptureTargetActors();
    }
  }
  int32_t category_ = 0, preset_ = 0;
};
LAYOUT_CLASS(ActorPanel);

// All effects that there are, and their sounds.
struct EffectPanel final : Component {
  void Awake() override {
    // Takes the four characters of ".xml" off, as the tool is given names without them: "a.xml"
    // becomes "a".
    for (const Str& file : Files::Walk(Format("{0}/art/effects", Application::DataPath)))
      if (file.view().ends_with(".xml")) effects_.push_back(file.view().substr(0, file.view().size() - 4));
  }
  void Update() override {
    const auto tools = Scene::FindAll<EffectStudioTool>();
    // Several tools may be there, but the panel works with the first.
    if (tools.empty() || effects_.empty()) return;
    EffectStudioTool& tool = *tools.front();
    DevPanel::Area({20, 80});
    // Choose stands first, so its button is drawn even when the name is empty. The empty name
    // makes the first effect play without a press.
    if (Choose(effects_[static_cast<size_t>(effect_)], effect_, effects_) || tool.EffectName().empty()) {
      tool.EffectName(effects_[static_cast<size_t>(effect_)]);
      tool.Play();
    }
    // It begins anew once it is over.
    const bool isOver = tool.ElapsedTime() > 0 && std::exchange(seen_, tool.ElapsedTime()) == tool.ElapsedTime();
    // The effect counts as over when its time is above 0 and the same as a frame ago: after 1.9, 2
    // and 2 it starts again. Press comes first here too, so that the button doesn't vanish in that
    // frame.
    if (Press("From the start") || isOver) tool.Play();
    if (Press("Let it fade")) tool.Stop(false);
  }
  std::vector<Str> effects_;
  int32_t effect_ = 0;
  float seen_ = 0;  // how much of it
};
LAYOUT_CLASS(EffectPanel);

// The rows of a room's table.
struct RoomTablePanel final : Component {
  void Update() override {
    // A scene that lacks this kind of tool leaves the loop empty, so the same panel serves the
    // scenes of both tables.
    for (RoomSurfaceSetting* tool : Scene::FindAll<RoomSurfaceSetting>())
      Show(*tool, {"FloorTile", "WallTile", "FloorDecoration", "WallDecoration"});
    for (RoomItemSetting* tool : Scene::FindAll<RoomItemSetting>()) {
      Show(*tool, {"Floor", "Wall"});
      for (const char* column : {"Width", "Height", "Depth", "Layer"}) {
        double value = tool->Fields().GetOrDefault(column);
        // Set only after a press, so that merely showing a row doesn't count as a change to it.
        // The steps are whole, and the cast stores a whole number.
        if (Turn(column, value, 1)) tool->Set(column, static_cast<int32_t>(value));
      }
      if (Press("As its model")) tool->FitSize();
    }
  }
  void Show(RoomTableEditor& tool, const std::vector<Str>& categories) {
    DevPanel::Area({20, 20});
    if (Choose(tool.Category(), category_, categories)) tool.Category(categories[static_cast<size_t>(category_)]);
    // The sign of the step gives the way: the left part of the choice goes on, the right part
    // back.
    if (const int32_t step = DevPanel::Step(tool.CurrentClassName(), kText, kSize)) step > 0 ? tool.SelectNext() : tool.SelectPrevious();
    if (Press("Save")) tool.Save();
  }
  int32_t category_ = 0;
};
LAYOUT_CLASS(RoomTablePanel);

}  // namespace
