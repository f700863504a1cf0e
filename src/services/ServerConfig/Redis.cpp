/*
 * Builds the keys as plain text joined by colons and never touches the cache itself. Processes
 * find each other's entries only by forming the same text, so a changed pattern cuts them off from
 * what is already stored.
 */
#include "services/ServerConfig/Redis.h"

#include "base/Format.h"

namespace ServerConfig::Redis::RedisKey {
namespace {
// The result may point into the caller's text, so it must be used before that goes away.
std::string_view OrDefault(std::string_view subKey) { return subKey.empty() ? "Default" : subKey; }
}  // namespace

Str GetRankKey(int32_t contentsIdx, std::string_view subKey, int32_t seasonIdx, std::string_view type) {
  // Contents 5, season 2, type "Week" and an empty sub-key give "5:2:Week:Default".
  return Format("{0}:{1}:{2}:{3}", contentsIdx, seasonIdx, type, OrDefault(subKey));
}
Str GetDailyRankKey(int32_t contentsIdx, std::string_view subKey, int32_t seasonIdx, int32_t day) {
  return Format("{0}:{1}:Daily:{2}:{3}", contentsIdx, seasonIdx, day, OrDefault(subKey));
}
Str GetRankMetaDataKey(uint64_t familyIdx) { return Format("Meta:{0}", familyIdx); }
// The sub-key goes in unchanged here, without OrDefault.
Str GetRankMetaDataHashKey(int32_t contentsId, std::string_view subKey) { return Format("{0}:{1}", contentsId, subKey); }
Str GetCurSeasonIdxKey(int32_t contentsId, std::string_view type) { return Format("{0}:{1}:CurSeasonIdx", contentsId, type); }
Str GetRewardSeasonIdxKey(int32_t contentsId, std::string_view type) { return Format("{0}:{1}:RewardSeasonIdx", contentsId, type); }
Str GetSessionKey(std::string_view accessToken) { return Format("Session:{0}", accessToken); }
Str GetUserKey(uint64_t guid) { return Format("User:{0}", guid); }
Str GetAfkKey(std::string_view world, std::string_view state) { return Format("Afk:{0}:{1}", world, state); }
Str GetCCUKey(std::string_view world, std::string_view state) { return Format("CCU:{0}:{1}", world, state); }
Str GetLoginInfoKey(uint64_t accountGuid) { return Format("LoginInfo:{0}", accountGuid); }
// Daemon 3 gives "Daemon:Info:3", which can't meet the fixed "Daemon:Info:ClientCount" because the
// last part is a number.
Str DaemonInfo(int32_t daemonId) { return Format("Daemon:Info:{0}", daemonId); }
Str ChannelTable(int32_t daemonId, int32_t tableId) { return Format("Daemon:Channel:{0}:{1}", daemonId, tableId); }
Str WebServerKey(std::string_view world) { return Format("WebServer:{0}", world); }

}  // namespace ServerConfig::Redis::RedisKey
