// Guilds.
#pragma once

#include "client/Web/WebCall.h"
#include "services/WebGameService/Guild.h"

namespace ClientLib {

namespace Events {
struct GuildChangeEventArgs {
  ENUM(EType, int32_t, Refresh, Reload, Update, MemberReload);
  EType Type{};
};
}  // namespace Events

inline namespace Extensions {
inline namespace GuildRequests {

// The empty text asks for the player's own guild.
inline Promise<WebGameService::Contracts::GetGuildInfoResponse> WebReqGuildInfo(Client& client, const Str& guild) {
  return WebCall(client, WebGameService::Contracts::GetGuildInfo{guild});
}

}  // namespace GuildRequests
}  // namespace Extensions
}  // namespace ClientLib
