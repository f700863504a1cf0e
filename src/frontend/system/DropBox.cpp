// A list that drops down where a screen wants it. It closes with a choice, or by a click beside it.
#include "engine/Device/Screen.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"

namespace {

struct UISlot_DropBox final : Slot {
  Use<Label> Label_Title;
  FIELDS(Label_Title)

  Func<void()> Choose;
  void OnClick() { Choose(); }
  ACTIONS(OnClick)
};

struct UIElement_DropBoxPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "DropBoxPopup", .Depth = 2000};
  static constexpr float kMargin = 22;  // of the texts, from the list's width

  Use<Sprite> Widget_Root;
  Use<engine::ScrollView> ScrollView_Dropbox;
  Rows<UISlot_DropBox> Table_Dropbox;
  FIELDS(Widget_Root, ScrollView_Dropbox, Table_Dropbox)

  void Open(const std::vector<DropLine>& lines, engine::Vector3 place, engine::Vector2 size, Func<void(const Str& key)> chosen) {
    chosen_ = chosen;
    Show();
    GameObject& frame = Widget_Root->Object();
    frame.Position(place);
    Widget_Root->Size(size);
    // Below its place; low in the window above it.
    const bool isLow = frame.LocalPosition.y - size.y < -engine::Screen::InUnits().y / 2;
    frame.LocalPosition.x += size.x / 2;
    frame.LocalPosition.y += isLow ? size.y / 2 : -size.y / 2;
    Table_Dropbox.Fill(lines, [this, size](UISlot_DropBox& slot, const DropLine& line) {
      slot.Label_Title->Size({size.x - kMargin, slot.Label_Title->Size().y});
      SetLabelText(slot.Label_Title, line.Text);
      slot.Choose = [this, key = line.Key] { Choose(key); };
    });
    ScrollView_Dropbox->ToStart();
  }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClick_ClosePopup)

 private:
  void Choose(const Str key) {
    const auto chosen = chosen_;
    Close();
    if (chosen) chosen(key);
  }
  void OnHidden() override { chosen_ = {}; }

  Func<void(const Str& key)> chosen_;
};

}  // namespace

void kit::DropBoxPopup(const std::vector<DropLine>& lines, engine::Vector3 place, engine::Vector2 size, Func<void(const Str& key)> chosen) {
  Popup<UIElement_DropBoxPopup>().Open(lines, place, size, chosen);
}
