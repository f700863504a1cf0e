// What is fixed for each build.
#pragma once

#include "base/Str.h"

namespace ProjectEnvironments {

inline constexpr char DefaultLanguage[] = "jp";
inline constexpr char Market[] = "PC";
inline constexpr char WebViewUrlPropName[] = "TestUrl";  // the property of tables that holds addresses of web views
inline constexpr bool ShowLumoUserInfo = false, Drubek_EventBuffering = true;
inline bool EnableCheatUI = false;  // developers are let in: see tools/DeveloperKeys.h
namespace BuildSymbol {
// The edition, which has a row in the table "RegionBlock".
inline constexpr char CurrentBuildSymbol[] = "VORA_Japan_CBT";
}  // namespace BuildSymbol

// Settings of the program's start; empty for none.
extern Str ServerListUrl;                                     // of the index of server lists
extern Str Drubek_AppToken;                                   // tells the attribution service which program it is
extern Str PushSenderId, PublisherGameId, PublisherHomePage;  // by which the publisher knows the game

// Whether the game doesn't run in the country, by its name in the publisher's list.
bool IsRegionBlock(std::string_view country);

}  // namespace ProjectEnvironments
