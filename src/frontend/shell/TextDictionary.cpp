#include "frontend/shell/TextDictionary.h"

#include <algorithm>

#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/shell/ProjectEnvironments.h"

using IES::IESTableManager::GetClass;

namespace {

Str TextLength(int32_t textId, int32_t full, int32_t half) {
  return Format(TextDictionary::Get(textId), std::max(full, 1), std::max(half, 1));
}

}  // namespace

Str TextDictionary::Get(int32_t id) {
  if (const auto row = GetClass("TextDictionary", id)) return row->GetStringOrDefault("Text");
  Logger::Log::Error("TextDictionary", "Not found classId : {0}", id);
  return "";
}

Str TextDictionary::TextLengthMax(int32_t full, int32_t half) { return TextLength(2, full, half); }
Str TextDictionary::TextLengthMin(int32_t full, int32_t half) { return TextLength(1, full, half); }

Str BuiltinTextDictionary::Get(int32_t id) {
  const auto row = IES::IESTableManager::Contains("BuiltinText") ? GetClass("BuiltinText", id) : nullptr;
  return row ? GetStringWithLangCode(*row, "Text") : Str("");
}

Str GetStringWithLangCode(const IES::IESClass& row, std::string_view propName) {
  const Str language =
      ClientLib::Globals::Stowlet().GetStringByGlobal(Stowlet::DefinitionWord::Device::Language, ProjectEnvironments::DefaultLanguage);
  const Str translated = Format("{0}_{1}", propName, language);
  return row.GetStringOrDefault(row.ContainsKey(translated) ? translated.view() : propName);
}
