/*
 * Writes texts, icons and colours into small slots whose parts the layout binds. Each update sets
 * all that depends on its input, so a slot can be used again for another subject.
 */
#include "frontend/widgets/SmallSlots.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"

void Slot_Alarm::UpdateInfo(const Str& text, const Str& content) {
  SetLabelText(label_text, text);
  sprite_Icon->Name = TextIn("ContentManager", content, "Icon");
}

// Needs a row. One with a "TexturePath" shows the texture, any other the sprite by its "Icon"; the
// selection mark goes off either way.
void Slot_CameraMode::UpdateSlot(Ptr<IES::IESClass> row) {
  const Str icon = row->GetStringOrDefault("Icon"), path = row->GetStringOrDefault("TexturePath");
  SetActive(sprite_select, false);
  SetActive(sprite, path.empty());
  SetActive(texture, !path.empty());
  if (path.empty()) {
    sprite->Name = icon;
  } else {
    RequestTexture(*row, texture);
  }
}
void Slot_CameraMode::OnClick() {
  if (Choose) Choose();
}

// The given colour only counts for a condition that is met; an unmet one is LightRed whatever the
// caller passes.
void Slot_Req::UpdateSlot(const Str& text, bool isCheck, LabelColorType color) {
  SetLabelText(label_req, Format("{0}{1}", GetColorTag(isCheck ? color : LabelColorType::LightRed), text));
}

void UISlot_SpriteLabel::SetLabel(const Str& text, const Str& icon) {
  SetLabelText(Label_Text, text);
  Sprite_Icon->Name = icon;
  SetActive(Sprite_Icon, !icon.empty());
}
// Other types, "None" among them, get an empty icon, with which SetLabel hides the sprite.
void UISlot_SpriteLabel::SetEnchantOptionLabel(const Str& text, const Str& optionType) {
  if (optionType == "Legend") return SetLabel(AppendColor(text, LabelColorType::SSR), "icon_item_OptionSlot_2");
  if (optionType == "Normal") return SetLabel(AppendColor(text, LabelColorType::Khaki), "icon_item_OptionSlot_1");
  SetLabel(AppendColor(text, LabelColorType::LightGray), "");
}
