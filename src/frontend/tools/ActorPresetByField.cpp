/*
 * Builds one page of presets as actors in a grid and lets the camera travel between them. ShowPage
 * replaces the actors, then has Search fill the list of names and moves the camera back until the
 * page fits. A chosen name leads through Select to its actor. The actors can go without this
 * window's doing, so each use tests the handle in shown_ first.
 */
#include "frontend/tools/ActorPresetByField.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Lines.h"
#include "frontend/actors/ReusableActorQueue.h"

using engine::Vector3;

namespace {

constexpr float kApart = 3;  // metres

// Without the table the list is empty, and ShowPage then changes nothing.
IES::RowList Presets() {
  return IES::IESTableManager::Contains("ActorPresetList") ? IES::IESTableManager::GetTable("ActorPresetList")->Rows()
                                                           : IES::RowList{empty};
}
void PutCamera(Vector3 place) {
  if (const auto camera = engine::Camera::Main()) camera->Object().Position(place);
}

// It stands in the scene, its window above all others.
struct PresetViewer final : engine::Component {
  void Awake() override { window_ = &engine::Make<ActorPresetByField>(engine::Root::Window()); }
  void OnDestroy() override {
    if (window_) window_->Object().Destroy();
  }
  engine::Live<ActorPresetByField> window_;
};
LAYOUT_CLASS(PresetViewer);

}  // namespace

void ActorPresetByField::OnShown() {
  Listen(SearchLabel->OnChange, [this] { Search(); });
  // Only a window that has no page yet builds one; shown again, it keeps the page it had.
  if (page_ < 0) ShowPage(0);
}
void ActorPresetByField::Update() {
  for (const Shown& each : shown_)
    if (each.Who) each.Who->Update_Animation(engine::Time::deltaTime());
}

void ActorPresetByField::ShowPage(int32_t page) {
  const IES::RowList presets = Presets();
  const auto count = static_cast<int32_t>(presets.size());
  // With 120 presets page 2 is the last, as 3 * 50 is past the end. page_ is set only after this
  // test, so Next on the last page stays there.
  if (page < 0 || page * kPage >= count) return;
  page_ = page;
  for (const Shown& each : std::exchange(shown_, {}))
    if (each.Who) each.Who->Object().Destroy();
  for (int32_t i = 0; i < kPage && page * kPage + i < count; ++i) {
    const IES::IESClass& row = *presets[page * kPage + i];
    GameObject& object = GameObject::Create(row.ClassName());
    // Ten to a row, towards negative x, with later rows higher: the actor with i = 23 stands at x
    // = -9, y = 6.
    object.Position({static_cast<float>(i % kRow) * -kApart, static_cast<float>(i / kRow) * kApart, 0});
    Actor& actor = object.AddComponent<Actor>();
    actor.BuildActorViaPresetName(row.ClassName());
    const auto write = [&object](const char* name, const Str& text, float below) {
      GameObject& plate = GameObject::Create(name, &object);
      plate.LocalPosition = {0, -below, 0};
      plate.AddComponent<engine::SceneText>().Text = text;
    };
    write("Name", row.ClassName(), .25f);
    write("ClassId", Format("{0}", row.ClassId()), .6f);
    shown_.push_back({row.ClassName(), &actor});
  }
  // Rounded up: 120 presets make 169 / 50 = 3 pages.
  SetLabelText(label_page, Format("{0} / {1}", page + 1, (count + kPage - 1) / kPage));
  Actor::OnChangeCamera(engine::Camera::Main());
  Search();
  SetCameraDefaultPos();
}

void ActorPresetByField::Search() {
  std::vector<Str> found;
  for (const Shown& each : shown_)
    if (Contains(each.Name, SearchLabel->Value)) found.push_back(each.Name);
  // Without a hit the list stays as it was.
  if (found.empty()) return;
  grid.Fill(found, [this](ListView& line, const Str& name) { line.UpdateData(name, [this](const Str& chosen) { Select(chosen); }); });
}
void ActorPresetByField::Select(const Str& name) {
  const auto found = std::ranges::find(shown_, name, &Shown::Name);
  // A name that isn't on this page leaves the camera where it is.
  if (found != shown_.end() && found->Who) PutCamera(found->Who->Object().Position() + Vector3{0, .7f, 4});
}
void ActorPresetByField::SetCameraDefaultPos() {
  const auto count = static_cast<int32_t>(shown_.size());
  // The gaps count, not the actors: a full page is 27 wide and 12 high. The width then decides the
  // distance, 5 + 27 * 1.35 = 41.45, and the camera stands at x = -17.645, y = 6.7.
  const float wide = static_cast<float>(std::min(count, kRow) - 1) * kApart, high = static_cast<float>((count - 1) / kRow) * kApart;
  const float far = 5 + std::max(wide * 1.35f, high * 2.2f);
  PutCamera({wide / -2 - far * .1f, high / 2 + .7f, far});  // beside the list
}
