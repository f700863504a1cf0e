// What people say, as the tables write it: pages, names in it, and how it is said.
//
//   "Hello {PlayerName}, I need [Item,Ore].{np}(30)(Sound:cheer)Hurry!"
#pragma once

#include <vector>

#include "data/IES/IESClass.h"
#include "engine/Ui/Pictures.h"

namespace ViewModel {

struct TextData {
  Str Text;  // with links to what it names
  int32_t FontSize = 20;
  Str Emoticon;  // over the speaker
  bool IsCameraShake = false;
  Str SoundClassName;
};

// The pages of "Text1", "Text2" and so on, without gaps.
std::vector<TextData> ReadDialog(const IES::IESClass& row);
TextData ReadDialogPage(std::string_view text);
// Says it as it is to be said: with its voice and its shake, and letter by letter if the label does that.
void ShowPage(engine::Label& label, const TextData& page, int32_t defaultSize);

}  // namespace ViewModel
