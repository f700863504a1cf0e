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

// Forms of a layout: what each shows and hides, and how many samples it puts into a grid. A layout names the parts below it, and buttons
// call the first eight by number: forms="show=Dot,On hide=Off; grid=Grid prefab=Slot_Item prefabCount=3", click="Show1".
struct Kv7UITool final : View {
  struct UIClass {
    Str desc;  // for the layout's author
    engine::Live<GameObject> grid, prefab;
    int32_t prefabCount = 4;
    std::vector<engine::Live<GameObject>> showList, hideList;
  };
  std::vector<UIClass> uiList;  // those that `forms` describes, unless they are given
  Str forms = "";
  FIELDS(forms)

  void Show(int32_t index);
  void Hide(int32_t index);
  void DeleteChild(int32_t index);
  // All as it was when it was first used, or when this was called last.
  void Reset();
  void UpdateObjectActiveInfo();

  template <class V>
  void actions(V& v) {
    constexpr const char* kNames[][3] = {{"Show0", "Hide0", "DeleteChild0"}, {"Show1", "Hide1", "DeleteChild1"},
                                         {"Show2", "Hide2", "DeleteChild2"}, {"Show3", "Hide3", "DeleteChild3"},
                                         {"Show4", "Hide4", "DeleteChild4"}, {"Show5", "Hide5", "DeleteChild5"},
                                         {"Show6", "Hide6", "DeleteChild6"}, {"Show7", "Hide7", "DeleteChild7"}};
    int32_t index = 0;
    for (const auto& [show, hide, remove] : kNames) {
      v.Action(show, [this, index] { Show(index); });
      v.Action(hide, [this, index] { Hide(index); });
      v.Action(remove, [this, index] { DeleteChild(index); });
      ++index;
    }
    v.Action("Reset", [this] { Reset(); });
    v.Action("UpdateObjectActiveInfo", [this] { UpdateObjectActiveInfo(); });
  }

 private:
  void ReadForms();
  Ptr<UIClass> At(int32_t index);
  std::vector<std::pair<engine::Live<GameObject>, bool>> states_;
};

// The textures below it that are files of the program.
struct Kv7TextureLoad final : View {
  void LoadTexture();
  void ClearTexture();
  ACTIONS(LoadTexture, ClearTexture)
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
