/*
 * Puts layouts together at run time and switches, moves and stacks their parts. Kv7UITool is the
 * largest: its forms are read from text on first use, Show remembers what was active before it
 * changes anything, and Reset goes back to that. The others work alone: one makes layouts below
 * their places, one loads and clears textures, one shifts a widget's lower side, and one takes its
 * depth from another panel.
 */
#include "frontend/widgets/Templates.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"

using namespace engine;

namespace {

struct Loaded final : Component {};  // of a layout without a class of its own

// Goes over a copy of the children, so that the loop doesn't depend on a list that Destroy may
// change.
void DestroyChildren(const Live<GameObject>& object) {
  if (!object) return;
  for (const auto& child : std::vector(object->Children())) child->Destroy();
}

}  // namespace

// Runs each time that the view is shown. An entry whose layout is already made is skipped, so that
// showing it again adds no second one.
void Kv7UIPrefabLoad::Init() {
  if (loadPrefabs.empty())
    for (Slots* slots : Object().GetComponentsBelow<Slots>())
      if (!slots->Object().GetComponent<Grid>()) loadPrefabs.push_back({&slots->Object(), slots->Layout});
  for (LoadPrefab& each : loadPrefabs)
    if (each.root && !each.IsComplete()) each.made = &Make<Loaded>(*each.root, each.prefab).Object();
}
void Kv7UIPrefabLoad::Remove() {
  for (LoadPrefab& each : loadPrefabs)
    if (each.made) each.made->Destroy();
}

// Does nothing once uiList has entries, so given forms win over the text. "show=Dot,On hide=Off;
// grid=Grid prefabCount=3" becomes two: form 0 shows Dot and On and hides Off, form 1 has the grid
// and a count of 3.
void Kv7UITool::ReadForms() {
  if (!uiList.empty() || forms.empty()) return;
  const auto part = [this](std::string_view name) {
    const auto found = Object().Find(name);
    if (!found) engine::Log::Error(Format("{0} has no part \"{1}\", which one of its forms names.", Object().Name, name));
    return Live<GameObject>(found.get());
  };
  for (const std::string_view text : Split(forms.view(), ';')) {
    UIClass& form = uiList.emplace_back();
    for (const std::string_view each : Split(text, ' ')) {
      if (each.empty()) continue;
      // "show=Dot" is cut at 4 into "show" and "Dot". A word without "=" becomes the name as a
      // whole, and both limits keep substr within the text, so that its value is empty.
      const size_t end = std::min(each.find('='), each.size());
      const std::string_view name = each.substr(0, end), value = each.substr(std::min(end + 1, each.size()));
      if (name == "grid" || name == "prefab") {
        (name == "grid" ? form.grid : form.prefab) = part(value);
      } else if (name == "show" || name == "hide") {
        for (const std::string_view object : Split(value, ',')) (name == "show" ? form.showList : form.hideList).push_back(part(object));
      } else if (name == "desc") {
        // Ends at the first blank, since blanks part the words of a form.
        form.desc = value;
      } else if (name != "prefabCount" || !engine::ReadValue(form.prefabCount, value)) {
        engine::Log::Error(Format("{0}: \"{1}\" isn't part of a form.", Object().Name, each));
      }
    }
  }
}
// The pointer leads into uiList, so it holds only until that list grows or is replaced.
Ptr<Kv7UITool::UIClass> Kv7UITool::At(int32_t index) {
  ReadForms();
  if (index >= 0 && static_cast<size_t>(index) < uiList.size()) return &uiList[static_cast<size_t>(index)];
  engine::Log::Message("Index Out of Range");
  return nullptr;
}
void Kv7UITool::Show(int32_t index) {
  // Must come before the first change, or Reset would bring back a form instead of the layout's
  // first state.
  if (states_.empty()) UpdateObjectActiveInfo();
  const auto form = At(index);
  if (!form) return;
  DestroyChildren(form->grid);
  if (form->grid && form->prefab)
    for (int32_t i = 0; i < form->prefabCount; ++i) Layouts::Copy(*form->prefab, *form->grid).Active(true);
  if (const auto grid = form->grid ? form->grid->GetComponent<Grid>() : nullptr) grid->Reposition();
  // Hides first and shows afterwards, so an object that stands in both lists ends up shown.
  for (const auto& object : form->hideList) SetActive(Ptr<GameObject>(object.get()), false);
  for (const auto& object : form->showList) SetActive(Ptr<GameObject>(object.get()), true);
}
// Switches off both lists, also what Show had hidden; it doesn't bring back the earlier state.
void Kv7UITool::Hide(int32_t index) {
  const auto form = At(index);
  if (!form) return;
  for (const auto* list : {&form->showList, &form->hideList})
    for (const auto& object : *list) SetActive(Ptr<GameObject>(object.get()), false);
}
void Kv7UITool::DeleteChild(int32_t index) {
  if (const auto form = At(index)) DestroyChildren(form->grid);
}
void Kv7UITool::Reset() {
  for (const UIClass& form : uiList) DestroyChildren(form.grid);
  // Objects that are gone by now are skipped. Without an earlier Show or UpdateObjectActiveInfo
  // there are no states, and only the grids are emptied.
  for (const auto& [object, isActive] : states_)
    if (object) object->Active(isActive);
}
void Kv7UITool::UpdateObjectActiveInfo() {
  states_.clear();
  // The lambda gets itself as an argument so that it can call itself. It also goes into children
  // that are switched off.
  const auto add = [this](const auto& self, GameObject& object) -> void {
    states_.push_back({&object, object.Active()});
    for (const auto& child : object.Children()) self(self, *child);
  };
  add(add, Object());
}

void Kv7TextureLoad::LoadTexture() {
  for (Texture* texture : Object().GetComponentsBelow<Texture>()) texture->Reload();
}
// Pictures that were set without a path stay, since LoadTexture would have no file to bring them
// back from.
void Kv7TextureLoad::ClearTexture() {
  for (Texture* texture : Object().GetComponentsBelow<Texture>())
    if (!texture->mainTexturePath.empty()) texture->Picture(nullptr);
}

namespace {
// The order is fixed: ChanageBottonValue takes the first as the bottom, and Awake and Revert pair
// the sides with offsets_ by position. Empty if the widget isn't anchored.
std::vector<Anchor*> SidesOf(const GameObject& object) {
  const auto widget = object.GetComponent<Widget>();
  if (!widget || !widget->Anchored) return {};
  Anchors& anchors = *widget->Anchored;
  return {&anchors.Bottom, &anchors.Left, &anchors.Right, &anchors.Top};
}
}  // namespace

void WidgetMover::Awake() {
  size_t i = 0;
  for (const Anchor* side : SidesOf(Object())) offsets_[i++] = side->Offset;
}
// Adds up with each call: an absoluteBottom of 20 moves the side by 40 after two. Revert goes back
// to the offsets of Awake, however many calls there were.
void WidgetMover::ChanageBottonValue() {
  if (const auto sides = SidesOf(Object()); !sides.empty()) sides[0]->Offset += static_cast<float>(absoluteBottom);
}
void WidgetMover::Revert() {
  size_t i = 0;
  for (Anchor* side : SidesOf(Object())) side->Offset = offsets_[i++];
}

// The depth is taken once: a parent at 10 and a DependAmount of 5 give 15, and later changes of
// the parent aren't followed.
void DependedPanel::Awake() {
  if (!UIPanel_Parent) return Logger::Log::Warn("DependedPanel", "DependedPanel Must Need ParentPanel! Check Object :: {0}", Object().Name);
  if (const auto panel = Object().GetComponent<Panel>())
    panel->Depth = UIPanel_Parent->Depth + DependAmount;
  else
    Object().AddComponent<Panel>();
}

// Layouts name them.
LAYOUT_CLASS(Kv7UIPrefabLoad);
LAYOUT_CLASS(Kv7UITool);
LAYOUT_CLASS(Kv7TextureLoad);
LAYOUT_CLASS(WidgetMover);
LAYOUT_CLASS(DependedPanel);
