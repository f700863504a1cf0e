#include "frontend/widgets/Emoticon.h"

#include "data/IES/IESTableManager.h"

Emoticon ParseEmoticon(const Str& text) {
  const std::string_view all = text;
  const size_t colon = all.find(':');
  if (colon == all.npos || all.find(':', colon + 1) != all.npos) return {nullptr, text};
  const auto row = IES::IESTableManager::GetClass("Emoticon", all.substr(0, colon));
  return {row, row ? Str(all.substr(colon + 1)) : text};
}
