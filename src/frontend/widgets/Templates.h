// What layouts carry to put themselves together, to switch between their forms, and to stand as others do.
#pragma once

#include "frontend/kit/View.h"

// Layouts that are made below their places when the window or screen is first shown.
struct Kv7UIPrefabLoad final : View {
  struct LoadPrefab {
    engine::Live<GameObject> root;
    Str prefab;
    engine::Live<GameObject> made = {};
    bool IsComplete() const { return static_cast<bool>(made); }
  };
  std::vector<LoadPrefab> loadPrefabs;  // those that its children name by `slot`, unless they are given
  void Init();
  void Remove();

 private:
  void OnShown() override { Init(); }
};

// Forms of a layout: what each shows and hides, and how many samples it puts into a grid.
struct Kv7UITool final : View {
  struct UIClass {
    Str desc;  // for the layout's author
    engine::Live<GameObject> grid, prefab;
    int32_t prefabCount = 4;
    std::vector<engine::Live<GameObject>> showList, hideList;
  };
  std::vector<UIClass> uiList;

  void Show(int32_t index);
  void Hide(int32_t index);
  void DeleteChild(int32_t index);
  // All as it was when it was first used, or when this was called last.
  void Reset();
  void UpdateObjectActiveInfo();

 private:
  Ptr<UIClass> At(int32_t index);
  std::vector<std::pair<engine::Live<GameObject>, bool>> states_;
};

// The textures below it that are files of the program.
struct Kv7TextureLoad final : View {
  void LoadTexture();
  void ClearTexture();
};

// Moves the lower side of its object's widget, and back.
struct WidgetMover final : View {
  int32_t absoluteBottom = 0;
  FIELDS(absoluteBottom)
  void ChanageBottonValue();
  void Revert();
  ACTIONS(ChanageBottonValue, Revert)

 private:
  void Awake() override;
  float offsets_[4]{};
};

// Lies so much above another panel.
struct DependedPanel final : View {
  Use<engine::Panel> UIPanel_Parent;
  int32_t DependAmount = 0;
  FIELDS(UIPanel_Parent, DependAmount)

 private:
  void Awake() override;
};
