// The actors of "ActorPresetList" side by side, a page of them at a time, with their names. The camera goes to the one that was searched.
#pragma once

#include <vector>

#include "frontend/actors/Actor.h"
#include "frontend/kit/Rows.h"
#include "frontend/widgets/Lists.h"

class ActorPresetByField final : public View {
 public:
  Use<Input> SearchLabel;
  Use<GameObject> obj_list;
  Rows<ListView> grid;
  Use<Label> label_page;
  FIELDS(SearchLabel, obj_list, grid, label_page)

  void Next() { ShowPage(page_ + 1); }
  void Prev() { ShowPage(page_ - 1); }
  void ToggleGrid() { SetActive(obj_list, !obj_list->Active()); }
  void SetCameraDefaultPos();  // all of the page
  ACTIONS(Next, Prev, ToggleGrid, SetCameraDefaultPos)

 private:
  static constexpr int32_t kPage = 50, kRow = 10;
  void OnShown() override;
  void Update() override;
  void ShowPage(int32_t page);  // one that isn't there changes nothing
  void Search();
  void Select(const Str& name);

  struct Shown {
    Str Name;
    engine::Live<Actor> Who;
  };
  std::vector<Shown> shown_;
  int32_t page_ = -1;
};
