// A message in a popup of its own.
#include "frontend/kit/Screen.h"
#include "frontend/system/ErrorPopup.h"

struct UIElement_NoticePopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "NoticePopup", .Depth = 2249, .OnBack = Back::Ignore};
  Use<Label> label_desc;
  FIELDS(label_desc)

  void Init(const Str& text) {
    SetLabelText(label_desc, text);
    Show();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)
};

void ShowNotice(const Str& text) { Popup<UIElement_NoticePopup>().Init(text); }
