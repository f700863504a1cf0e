// Commands of game masters to the zone and to the web game service. For the zone it is a line of chat, made of a row of the game's tables:
//
//   ZoneCheat::Request(client, "Item", "Item", 1001, 2);  // "@@createitem 1001 2"
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "client/Fwd.h"

namespace base {
template <class T>
class Promise;
}

namespace ClientCheatLib {

using ClientLib::Client;

namespace CheatInfo {
// A category that the screen offers, and the table whose rows it lists.
struct Category {
  const char *Name, *Table;
};
inline constexpr Category Categories[] = {{"Item", "Item"},
                                          {"FamilyItem", "FamilyItem"},
                                          {"Zone", "Zone"},
                                          {"Npc", "Npc"},
                                          {"NpcCategory", "Npc"},
                                          {"StaticNpc", "StaticNpc"},
                                          {"Quest", "Quest"},
                                          {"Quest_Sub", "Quest"},
                                          {"Buff", "Buff"},
                                          {"FamilyBuff", "FamilyBuff"},
                                          {"Job", "Job"},
                                          {"Vidaru", "Vidaru"},
                                          {"Unlock", "Unlock"},
                                          {"Recruit", "Npc"},
                                          {"CharacterTitle", "CharacterTitle"},
                                          {"FieldAchieve", "FieldAchievement"},
                                          {"Achievement", "Achievement"},
                                          {"MasterAchievement", "MasterAchievement"},
                                          {"Fellow", "Fellow"},
                                          {"Companion", "Companion"},
                                          {"Craft", "CraftCategory"},
                                          {"Tutorial", "SyncFamilyProperties"},
                                          {"Revelation", "Revelation"}};
}  // namespace CheatInfo

namespace ZoneCheat {

// Nothing happens without such a row. The meaning of the numbers and the text depends on the table; 0 and "" stand for absent ones.
void Request(Client& client, const Str& cheatCategory, const Str& tableName, int32_t classId, int32_t value = 0, const Str& strValue = "",
             int32_t value2 = 0);

// How the player's quests stand, kept on the device: the last two, as JSON. Empty, and logged, if there is none.
void CaptureQuest(Client& client);
Str LoadQuest_Latest();
Str LoadQuest_Previous();
void ClearCaptureData();

}  // namespace ZoneCheat

namespace WebCheat {

// "Tp", "FamilyPoint" and others, by words in the command. Unknown commands aren't sent. The first one waits for the answer.
void Request(Client& client, const Str& command, const Seq<Str>& args);
base::Promise<void> RequestAsync(Client& client, const Str& command, const Seq<Str>& args);

}  // namespace WebCheat

}  // namespace ClientCheatLib

namespace ClientLib {

// A command as the service knows it. The first one waits for the answer; the promise rejects if the service refuses.
void WebReqCheat(Client& client, const Str& command, const Seq<Str>& args);
base::Promise<void> WebReqAsyncCheat(Client& client, const Str& command, const Seq<Str>& args);

}  // namespace ClientLib
