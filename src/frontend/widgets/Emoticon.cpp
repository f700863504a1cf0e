#include "frontend/widgets/Emoticon.h"

#include <string>

#include "data/IES/IESTableManager.h"
#include "engine/Ui/Text.h"
#include "frontend/assets/Icons.h"

Emoticon ParseEmoticon(const Str& text) {
  const std::string_view all = text;
  const size_t colon = all.find(':');
  if (colon == all.npos || all.find(':', colon + 1) != all.npos) return {nullptr, text};
  const auto row = IES::IESTableManager::GetClass("Emoticon", all.substr(0, colon));
  return {row, row ? Str(all.substr(colon + 1)) : text};
}

Str Literal(std::string_view words) {
  std::string text;
  for (size_t i = 0; i < words.size(); ++i) {
    if (engine::TextMarks().Read(words.substr(i))) {
      text += "［";
    } else {
      text += words[i];
    }
  }
  return text;
}

engine::Vector2 UISlot_Emoticon::Show(Ptr<IES::IESClass> emoticon) {
  Object().Active(!!emoticon);
  if (!emoticon || !texture) return {};
  const auto edge = static_cast<float>(emoticon->GetIntOrDefault("TextureSize"));
  texture->Size({edge, edge});
  RequestTexture("ui/emoticon/", emoticon->GetStringOrDefault("TextureName"), texture);
  return {edge, edge};
}
