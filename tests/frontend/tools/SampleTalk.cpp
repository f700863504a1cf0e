// A villager talks, page by page: UIGlobal::OpenFocusWindow("UIWindow_Dialog", "SampleTalk")
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/DialogText.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_SampleTalk final : UIElement {
  Use<Label> Label_NpcName, Label_Dialog1;
  Use<GameObject> Btn_Next, Btn_Close, Btn_Skip;
  FIELDS(Label_NpcName, Label_Dialog1, Btn_Next, Btn_Close, Btn_Skip)

  void OnShown() override {
    pages_.clear();
    for (const char* said : {"Meadow_Greeting", "Meadow_Slimes"}) {
      const auto row = FindRow("DIALOG", said);
      if (!row) continue;
      SetLabelText(Label_NpcName, row->GetStringOrDefault("Caption"));
      for (const auto& page : ViewModel::ReadDialog(*row)) pages_.push_back(page);
    }
    Show(0);
  }
  void OnClick_Next() { Show(page_ + 1); }
  void OnClick_Skip() { Show(pages_.size() - 1); }
  void OnClick_Close() { UIGlobal::CloseFocusWindow(); }
  ACTIONS(OnClick_Next, OnClick_Skip, OnClick_Close)

 private:
  void Show(size_t page) {
    page_ = page;
    const bool isLast = page + 1 >= pages_.size();
    SetLabelText(Label_Dialog1, page < pages_.size() ? pages_[page].Text : Str(""));
    SetActive(Btn_Next, !isLast);
    SetActive(Btn_Skip, !isLast);
    SetActive(Btn_Close, isLast);
  }

  std::vector<ViewModel::TextData> pages_;
  size_t page_ = 0;
};
SCREEN(UIElement_SampleTalk, "SampleTalk", "UIWindow_Dialog");

}  // namespace
