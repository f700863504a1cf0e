// The names of chats and guild grades, checks of new names, and how long a text is.
#pragma once

#include "base/Enum.h"
#include "rules/ServiceCommon/TextChecker.h"
#include "services/WebGameService/GuildInfo.h"

namespace engine {
class Input;
}

ENUM(EChatType, int32_t, None, World, Zone, Guild, Channel, Direct, Room, System);
// "[World]"
Str ParseToChatPrefix(EChatType type);
// What the player wants to call a family or a hero. Empty if it is too short or too long: then the cursor waits in the field.
Str NewName(engine::Input& input);
// The text for the result of checking a new name.
Str ParseToCreateNameCheck(ServiceCommon::TextChecker::EErrorCode code);

using GuildGrade = WebGameService::Contracts::Models::GuildMemberInfo::Grade;
// As the player's guild calls it; empty if it has no name of its own.
Str ParseToGuildGrade(GuildGrade grade);
Str ParseToGuildGradeOrDefault(GuildGrade grade);
Str GetGuildEmblem(int32_t index);
// The fame of a family's level.
Str GetTeamLevelIcon(int32_t level);
Str GetTitleTexturePath(std::string_view titleGroup);

// The slot of the character that this family has last played on the device, or of its first one; -1 if it has none.
int32_t LastPlayCharcaterSlot();
void LastPlayCharcaterSlot(int32_t slot);

// Characters beyond ASCII count 2, those beyond the basic plane 4.
int32_t GetTextLength(std::string_view text);
// As input fields count: only ASCII letters and digits count 1.
int32_t GetStringByteCount(std::string_view text);
// The input takes no more.
void LimitTextLength(engine::Input& input, int32_t maxLength);
// The longest beginning that isn't longer than that.
Str MaxTextLength(std::string_view text, int32_t maxLength, int32_t (*count)(std::string_view) = GetTextLength);
