#include "frontend/rules/Names.h"

#include "base/Text.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Ui/Controls.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"

namespace {

constexpr char kLastPlaySlot[] = "LastPlaySlot";

// The sum of what each UTF-16 unit counts.
template <class F>
int32_t Measure(std::string_view text, F countsOne) {
  int32_t length = 0;
  for (const char16_t unit : ToUtf16(text)) length += countsOne(unit) ? 1 : 2;
  return length;
}

}  // namespace

Str ParseToChatPrefix(EChatType type) {
  using enum EChatType;
  return TextOf(type, {{None, 0}, {World, 1356}, {Zone, 1357}, {Guild, 709}, {Channel, 791}, {Direct, 1358}, {Room, 2123}, {System, 605}},
                0);
}

Str NewName(engine::Input& input) {
  constexpr int32_t kShortest = 4, kLongest = 16;
  const int32_t length = GetTextLength(input.Value);
  if (length >= kShortest && length <= kLongest) return input.Value;
  input.Focus(true);
  if (length > 0) Warn(Text(length < kShortest ? TextId(1533) : TextId(1534)), 4);
  return "";
}
Str ParseToCreateNameCheck(ServiceCommon::TextChecker::EErrorCode code) {
  using enum ServiceCommon::TextChecker::EErrorCode;
  return TextOf(code, {{Duplicate, 458}, {UnavailableStr, 1127}, {UnavailableChar, 1127}, {Invalid, 1126}}, 1961);
}

Str ParseToGuildGrade(GuildGrade grade) {
  const auto* name = client().FamilyData->Guild.GuildMemberGradeStrs.Find(static_cast<int32_t>(grade));
  return name ? *name : "";
}
Str ParseToGuildGradeOrDefault(GuildGrade grade) {
  using enum GuildGrade;
  const Str own = ParseToGuildGrade(grade);
  return own.empty() ? TextOf(grade, {{Master, 1426}, {Manager, 1427}, {Member1, 1428}, {Member2, 1429}}, 1430) : own;
}

Str GetGuildEmblem(int32_t index) { return Format("UI/Icon/Guild/icon_guild_{0}", index); }
Str GetTeamLevelIcon(int32_t level) { return Format("ui/iconfame/icon_fame_{0}", level > 20 || level <= 5 ? 0 : (level - 1) / 5); }
Str GetTitleTexturePath(std::string_view titleGroup) {
  const int32_t number = titleGroup == "Battle" ? 2 : titleGroup == "Collect" ? 3 : 1;
  return Format("ui/charactertitle/img_CharacterTitle_0{0}", number);
}

int32_t LastPlayCharcaterSlot() {
  const auto& characters = client().FamilyData->Chars->All();
  if (characters.empty()) return -1;
  const int32_t slot = ClientLib::Globals::Stowlet().GetInt(Stowlet::EKeyType::Account, kLastPlaySlot);
  return characters.Find(slot) ? slot : characters.begin()->first;
}
void LastPlayCharcaterSlot(int32_t slot) { ClientLib::Globals::Stowlet().Set(Stowlet::EKeyType::Account, kLastPlaySlot, slot); }

int32_t GetTextLength(std::string_view text) {
  return Measure(text, [](char16_t unit) { return unit < 0x80; });
}
int32_t GetStringByteCount(std::string_view text) {
  return Measure(text, [](char16_t unit) { return unit < 0x80 && std::isalnum(static_cast<unsigned char>(unit)); });
}
void LimitTextLength(engine::Input& input, int32_t maxLength) { input.Limit = maxLength, input.LengthOf = GetTextLength; }
Str MaxTextLength(std::string_view text, int32_t maxLength, int32_t (*count)(std::string_view)) {
  size_t end = 0;
  for (int32_t length = 0; end < text.size();) {
    size_t next = end + 1;
    while (next < text.size() && (text[next] & 0xc0) == 0x80) ++next;
    length += count(text.substr(end, next - end));
    if (length > maxLength) break;
    end = next;
  }
  return text.substr(0, end);
}
