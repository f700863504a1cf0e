#include "frontend/quests/DialogText.h"

#include <string>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/kit/Client.h"
#include "frontend/sound/SoundManager.h"

namespace ViewModel {

namespace {

// Each part between the brackets is replaced by what `replace` makes of it, or stays if that is absent. What it makes isn't read again.
template <class F>
std::string Replace(std::string_view text, char open, char close, F replace) {
  std::string result;
  while (!text.empty()) {
    const size_t begin = text.find(open), end = begin == text.npos ? begin : text.find(close, begin);
    if (end == text.npos) break;
    const Str made = replace(text.substr(begin + 1, end - begin - 1));
    result += text.substr(0, begin);
    result += made.IsNull() ? text.substr(begin, end + 1 - begin) : std::string_view(made);
    text.remove_prefix(end + 1);
  }
  return result += text;
}

Str NameOf(std::string_view word) {
  const auto player = client().Player;
  if (player && word == "PlayerName") return player->Name;
  if (player && word == "PlayerLevel") return Format("{0}", player->Level());
  return "";
}

// "Item,Ore"; colours of the text aren't any.
Str LinkTo(std::string_view reference) {
  const auto parts = Split(reference, ',');
  const auto row = parts.size() < 2 ? nullptr : IES::IESTableManager::GetClass(parts[0], parts[1]);
  if (!row) return {};
  const std::string_view table = parts[0];
  const bool isMonster = table == "Npc" && std::string_view(row->GetStringOrDefault("ObjectAttribute")).find("mon") != table.npos;
  const char* color = table == "Item"                          ? "378cff"
                      : isMonster                              ? "ff4b1b"
                      : table == "Npc" || table == "StaticNpc" ? "008199"
                      : table == "Zone"                        ? "009040"
                                                               : nullptr;
  const Str name = color ? Format("[c][{0}]{1}[-][/c]", color, IES::GetName(*row)) : Format("[b]{0}[/b]", IES::GetName(*row));
  return Format("[url={0}][u]{1}[/u][/url]", reference, name);
}

}  // namespace

TextData ReadDialogPage(std::string_view text) {
  TextData page;
  const std::string named = Replace(text, '{', '}', NameOf);
  const std::string linked = Replace(named, '[', ']', LinkTo);
  page.Text = Replace(linked, '(', ')', [&page](std::string_view word) -> Str {
    const auto has = [word](std::string_view part) { return word.find(part) != word.npos; };
    if (int32_t size; TryParse(word, size) && size > 0) {
      page.FontSize = size;
    } else if (has("Emoticon")) {
      page.Emoticon = Format("{0}:", word);
    } else if (has("CameraShake")) {
      page.IsCameraShake = true;
    } else if (has("Sound")) {
      if (const auto parts = Split(word, ':'); parts.size() > 1) page.SoundClassName = parts[1];
    } else {
      return {};
    }
    return "";
  });
  return page;
}

std::vector<TextData> ReadDialog(const IES::IESClass& row) {
  std::vector<TextData> pages;
  for (int32_t i = 1; row.ContainsKey(Format("Text{0}", i)); ++i) {
    const Str text = row.GetStringOrDefault(Format("Text{0}", i));
    for (std::string_view page : Split(text, "{np}")) pages.push_back(ReadDialogPage(page));
  }
  return pages;
}

void ShowPage(engine::Label& label, const TextData& page, int32_t defaultSize) {
  label.FontSize = static_cast<float>(page.FontSize > 0 ? page.FontSize : defaultSize);
  label.Text = page.Text;
  label.Object().Active(!page.Text.empty());
  if (const auto writer = label.Object().GetComponent<engine::Typewriter>()) writer->Restart();
  if (page.IsCameraShake) CameraShakeManager::ShakeDialog();
  if (page.SoundClassName.empty()) return;
  SOUND::StopSystemVoice(true);
  SOUND::PlaySystemVoice(page.SoundClassName);
}

}  // namespace ViewModel
