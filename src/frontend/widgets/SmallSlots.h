// Lines and pictures with a word beside them, for lists of several subjects.
#pragma once

#include "data/IES/IESClass.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Rows.h"

// Something that the player should look at, with the sign of the content that it is about.
struct Slot_Alarm final : Slot {
  Use<Label> label_text;
  Use<Sprite> sprite_Icon;
  FIELDS(label_text, sprite_Icon)

  // By the content's row of "ContentManager".
  void UpdateInfo(const Str& text, const Str& content);
};

// A decoration for photos.
struct Slot_CameraMode final : Slot {
  Use<engine::Texture> texture;
  Use<Sprite> sprite, sprite_select;
  FIELDS(texture, sprite, sprite_select)

  Func<void()> Choose;
  void UpdateSlot(Ptr<IES::IESClass> row);
  void OnClick();
  ACTIONS(OnClick)
};

// A condition, red as long as it isn't met.
struct Slot_Req final : Slot {
  Use<Label> label_req;
  FIELDS(label_req)

  void UpdateSlot(const Str& text, bool isCheck, LabelColorType color = LabelColorType::White);
};

struct UISlot_SpriteLabel final : Slot {
  Use<Sprite> Sprite_Icon;
  Use<Label> Label_Text;
  FIELDS(Sprite_Icon, Label_Text)

  void SetLabel(const Str& text, const Str& icon);
  // Of an item, "Legend", "Normal" or "None".
  void SetEnchantOptionLabel(const Str& text, const Str& optionType);
};
