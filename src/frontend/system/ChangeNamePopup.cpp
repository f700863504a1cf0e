// Another name for the family or the hero. Nothing offers it yet, and the service has no such request: what is chosen only goes to the log.
#include "frontend/system/ChangeNamePopup.h"

#include "engine/Log.h"
#include "frontend/kit/Screen.h"

namespace {

struct UIElement_ChangeNamePopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "ChangeNamePopup"};
  Use<Label> label_title;
  Use<Input> input;
  FIELDS(label_title, input)

  void Init(bool isFamily) {
    isFamily_ = isFamily;
    Show();
    input->Value = "";
    SetLabelText(label_title, Text(isFamily ? 1399 : 1400));
  }
  void OnClickYesBtn() {
    const Str name = input->Value == "-" ? Str("") : input->Value;
    engine::Log::Message(Format(isFamily_ ? "change familyName => {0}" : "change characterName => {0}", name));
    Close();
  }
  void Close() { UIElement::Close(); }
  ACTIONS(OnClickYesBtn, Close)

 private:
  bool isFamily_ = false;
};

}  // namespace

void ChangeNamePopup(bool isFamily) { Popup<UIElement_ChangeNamePopup>().Init(isFamily); }
