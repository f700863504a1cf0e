// What the publisher hears of the player's way: steps, and logs in JSON with the members in a fixed order.
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "frontend/kit/Client.h"
#include "frontend/publisher/Funnel.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "services/WebGameService/StoredCharacter.h"

namespace Log = Logger::Log;
using engine::PlatformObject;

namespace {

// In the order in which the members are added. An absent text is null.
class JsonObject {
 public:
  // The comma goes before each member but the first, so "a" with 1 and "b" with 2 make
  // {"a":1,"b":2}. Only the value is encoded; the name goes in as it is and must need no escaping.
  template <class T>
  JsonObject& Add(std::string_view name, const T& value) {
    text_ += Format("{0}\"{1}\":{2}", text_.empty() ? "" : ",", name, Json::Encode(value));
    return *this;
  }
  // An object inside another is wrapped as a list of one, as in "a":[{"b":1}]. Being no template,
  // this one is preferred for a JsonObject.
  JsonObject& Add(std::string_view name, const JsonObject& value) {
    text_ += Format("{0}\"{1}\":[{2}]", text_.empty() ? "" : ",", name, value.Text());
    return *this;
  }
  // Doubled braces stand for single ones in the format, so the text comes out between one pair.
  Str Text() const { return Format("{{{0}}}", text_); }

 private:
  std::string text_;
};

// 36 characters with dashes at 8, 13, 18 and 23. Position 14 is always 4 and position 19 one of 8,
// 9, a or b, as in a random GUID of version 4. The lookup needs RandomMax(n) to stay below n.
Str NewGuid() {
  std::string guid;
  for (int32_t i = 0; i < 36; ++i)
    guid += i == 8 || i == 13 || i == 18 || i == 23 ? '-'
            : i == 14                               ? '4'
                                                    : "0123456789abcdef"[Util::RAND::RandomMax(i == 19 ? 4 : 16) + (i == 19 ? 8 : 0)];
  return guid;
}

// Sets the family that the next events are of; nobody before the login.
void SetUser(bool isInGame) {
  const uint64_t family = client().FamilyData->Guid;
  // A family whose id is still 0 counts as nobody, even for a log from within the game.
  const bool isKnown = isInGame && family != 0;
  WYQA::Call("setCorvaneAnalyticsUserInfo", isKnown ? Str(Format("{0}", family)) : Str(), isKnown ? client().AccessToken() : Str());
}
void SendZQXLog(const char* type, const JsonObject& log, bool isInGame) {
  // Set anew before each log, so that one sent without a family doesn't go under the family of the
  // log before.
  SetUser(isInGame);
  WYQA::Call("sendZQXLog", type, log.Text());
}

// A log that can't be put together isn't sent.
template <class F>
void Send(const char* builder, F send) {
  // The log is built inside send, before anything is handed on, so an exception on the way leaves
  // nothing half sent. It ends here with a warning that names the builder, and the player's action
  // goes on.
  try {
    send();
  } catch (const std::exception& error) {
    Log::Warn("Publisher", "{0} occur exception. \r\n{1}", builder, error.what());
  }
}

// Needs client().Player, which the callers check beforehand. The reference is into the family's
// own characters, so it is for use at once and not for keeping.
const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& Hero() {
  const auto hero = client().FamilyData->Chars->GetOrDefault(client().Player->Name);
  if (!hero) throw base::Error("The family has no such character.");
  return *hero;
}
int32_t JobLevel() {
  const auto job = client().Character->Job();
  // 0 for a hero without a job.
  return job ? job->JobLevel() : 0;
}

}  // namespace

// The step is sent under the family that is logged in, or under nobody while its id is 0.
void FunnelLog(const Str& step) {
  if (!IsPhone()) return;
  SetUser(true);
  WYQA::Call("sendFunnel", step);
}
void FunnelLogOfQuest(const Str& quest) {
  const Str event = FunnelOfQuest(quest);
  // Most callers needn't know which quests count: one without a step of its own ends here.
  if (event.empty()) return;
  FunnelLog(event);
  // Called off the phone too, where FunnelLog does nothing and this only writes a debug line.
  DrubekEventTracking(event);
}

namespace {
void Track(const Str& event, const PlatformObject::Values& revenue = {}) {
  const Str token = AttributionToken(event);
  const auto sdk = engine::Platform::Find("drubek.Drubek");
  // Checked before the start below, so an event without a token neither starts the SDK nor is
  // sent.
  if (token.empty() || !sdk) return;
  static bool isStarted = false;
  // The exchange gives false only the first time, so the SDK is started once in each run, right
  // before its first event.
  if (!std::exchange(isStarted, true))
    sdk->Call("start", {ProjectEnvironments::Drubek_AppToken, ProjectEnvironments::Drubek_EventBuffering});
  // The token has to come first. A plain event sends it alone, a purchase sends the token, the
  // amount and the currency.
  PlatformObject::Values values{token};
  values.insert(values.end(), revenue.begin(), revenue.end());
  sdk->Call("trackEvent", values);
}
}  // namespace
void DrubekEventTracking(const Str& event) { IsPhone() ? Track(event) : Log::Debug("Drubek", "DrubekEventTracking] - {0}", event); }
void DrubekRevenueTracking(const Str& event, double amount, const Str& currency) {
  IsPhone() ? Track(event, {amount, currency}) : Log::Debug("Drubek", "DrubekRevenueTracking] - {0}, {1} {2}", event, amount, currency);
}

void ZqxLogUser_Char_Chat(const char* group, const Str& text) {
  // Hero() reads the name from Player, so without one there is nothing to build.
  if (!IsPhone() || !client().Player) return;
  Send("ZqxLogUser_Char_Chat", [&] {
    // Null between maps; both field members are then sent as null, not left out.
    const auto& map = client().CurrentFieldMap;
    const auto& family = *client().FamilyData;
    const auto& hero = Hero();
    // The ids of the field, the hero and the job go as text, the levels as numbers. The members
    // are written in the order of these calls, so a new one has to be put in its right place.
    SendZQXLog("Char_Chat",
               JsonObject()
                   .Add("actionid", NewGuid())
                   .Add("channelid", client().ChannelCode)
                   .Add("fieldid", map ? Str(Format("{0}", map->ClassId())) : Str())
                   .Add("fieldidcategory", map ? map->BaseClass->Idspace() : Str())
                   .Add("usernickname", family.FamilyName)
                   .Add("userlevel", family.FamilyLevel)
                   .Add("guildname", family.Guild.Name)
                   .Add("charid", Str(Format("{0}", hero.Guid)))
                   .Add("charlevel", hero.Level)
                   .Add("charname", hero.Name)
                   .Add("class", Str(Format("{0}", hero.JobId)))
                   .Add("classlevel", JobLevel())
                   .Add("chatcontents", text)
                   .Add("chattype", Str(group)),
               true);
  });
}

void ZqxLog_Char_GameOptionChange(const char* category, const char* type, const char* option, const Str& before, const Str& after) {
  if (!IsPhone() || !client().Player) return;
  Send("ZqxLog_Char_GameOptionChange", [&] {
    const auto& map = client().CurrentFieldMap;
    const auto& family = *client().FamilyData;
    // Inside a dungeon the field is named by DungeonClassId and "Dungeon", elsewhere by the map's
    // ClassId and "Zone". The chat log above makes no such difference.
    const bool isDungeon = map && client().IsDungeon();
    const auto& job = client().Player->JobClass;
    // Returns a copy, though Add gives a reference: plain auto drops it, so the result outlives
    // the temporary object that it was built in.
    const auto state = [&](const Str& value) { return JsonObject().Add("type", Str(option)).Add("value", value); };
    SendZQXLog("Char_GameOptionChange",
               JsonObject()
                   .Add("actionid", NewGuid())
                   .Add("channelid", client().ChannelCode)
                   .Add("charid", Str(Format("{0}", Hero().Guid)))
                   .Add("charlevel", client().Player->Level())
                   .Add("charname", client().Player->Name)
                   .Add("fieldid", map ? Str(Format("{0}", isDungeon ? map->DungeonClassId : map->ClassId())) : Str())
                   .Add("fieldidcategory", map ? Str(isDungeon ? "Dungeon" : "Zone") : Str())
                   .Add("guildname", family.Guild.Name)
                   .Add("userlevel", family.FamilyLevel)
                   .Add("usernickname", family.FamilyName)
                   .Add("class", job ? Str(Format("{0}", job->ClassId())) : Str())
                   .Add("classlevel", JobLevel())
                   .Add("gameoptionaft", state(after))
                   .Add("gameoptionbef", state(before))
                   .Add("gameoptioncategory", Str(category))
                   .Add("gameoptiontype", Str(type)),
               true);
  });
}

void ZqxLog_User_Leave(int64_t member, const Str& type) {
  if (!IsPhone()) return;
  Send("ZqxLog_User_Leave", [&] {
    // Three markets have a short code; the name of any other is sent unchanged.
    const std::string_view market = ProjectEnvironments::Market;
    // The member comes from the caller, and the log goes out with nobody set as the user, so
    // neither a player nor a family is needed.
    SendZQXLog("User_Leave",
               JsonObject()
                   .Add("marketid", Str(market == "GooglePlay"      ? "gps"
                                        : market == "AppleAppStore" ? "aas"
                                        : market == "OneStore"      ? "one"
                                                                    : market))
                   .Add("ostype", Str(IsIPhone ? "1" : "2"))
                   .Add("leavewyqsn", member)
                   .Add("usercreatedate", Str())
                   .Add("userleavedate", Str(Format("{0:yyyy-MM-ddTHH:mm:ss.fff}Z", DateTime::UtcNow())))
                   .Add("userleavetype", type),
               false);
  });
}

void ZqxLog_User_AccountSync(const Str& type, int32_t loginType, const Str& platformUser, int64_t platformNumber, const Str& error) {
  if (!IsPhone()) return;
  Send("ZqxLog_User_AccountSync", [&] {
    const bool isLogin = type == "login";
    // Any other kind of login gives null.
    const Str kind = loginType == WYQA::ZQXJapan     ? "zqxjapan"
                     : loginType == WYQA::GooglePlus ? "google"
                     : loginType == WYQA::FaceBook   ? "facebook"
                                                     : Str();
    // Decided by IsNull and not by the length, so a caller reports success with an absent text.
    const Str result = error.IsNull() ? "Success" : "Fail";
    JsonObject log;
    log.Add("actionid", NewGuid()).Add("accountsync", kind);
    // The same two members in both cases, but in another order: the type comes first for a login,
    // the result first otherwise.
    isLogin ? log.Add("accountsynctype", Str()).Add("accountsyncresult", result)
            : log.Add("accountsyncresult", result).Add("accountsynctype", Str());
    log.Add("syncplatformid", platformUser).Add("syncplatformno", Str(Format("{0}", platformNumber))).Add("syncplatformerrorinfo", error);
    const auto& family = *client().FamilyData;
    // At a login, the channel, guild, level and family name are sent as null.
    log.Add("channelid", isLogin ? Str() : client().ChannelCode).Add("guildname", isLogin ? Str() : family.Guild.Name);
    // Written as two calls because an absent text and a number have no common type to choose
    // between inside one Add.
    isLogin ? log.Add("userlevel", Str()) : log.Add("userlevel", family.FamilyLevel);
    // A login is sent with nobody as the user, anything else under the family.
    SendZQXLog("User_AccountSync", log.Add("usernickname", isLogin ? Str() : family.FamilyName), !isLogin);
  });
}

// Off the phone this and the two below do nothing at all, not even a line in the log. They don't
// set the user either.
void SendStageLog(int32_t stage, const Str& comment) {
  if (IsPhone()) WYQA::Call("sendStageLog", stage, comment);
}
void SendErrorLog(int32_t code, const Str& comment) {
  if (IsPhone()) WYQA::Call("sendErrorLog", code, comment);
}
void SetCorvaneAnalyticsUserExtraInfo(const Str& key, const Str& value) {
  if (IsPhone()) WYQA::Call("setCorvaneAnalyticsUserExtraInfo", key, value);
}
