// The operations for logs, operators and the market, and those that tell where the player is.
#include "zone/Persistency/Operations.h"

namespace ZoneServerLib::Persistency::Local {

Promise<> Self::FieldBossStartLogging(const Str& actionId, const Str& channelCode, int32_t zoneId, int32_t bossHandle, int32_t bossId,
                                      int32_t bossLevel, float x, float y) {
  return Send(Web::FieldBossStart{actionId, channelCode, zoneId, bossHandle, bossId, bossLevel, x, y});
}
Promise<> Self::FieldBossEndLogging(const Web::FieldBossEnd& log) { return Send(log); }
Promise<> Self::FieldBossRecordLogging(const Str& actionId, const Str& channelCode, int32_t bossHandle, int32_t bossId, int32_t bossLevel,
                                       float x, float y, int32_t rank, int32_t score, const Dict<int32_t, int32_t>& rewardItems) {
  return Send(Web::FieldBossRecord{actionId, channelCode, bossHandle, bossId, bossLevel, x, y, rank, score,
                                   rewardItems.empty() ? Dict<int32_t, int32_t>() : rewardItems});
}
Promise<> Self::PlayerDeadLogging(const Web::PlayerDeadLogging& log) { return Send(log); }
Promise<> Self::PlayerResurrectionLogging(const Str& chioce, float posX, float posY, int32_t currentSoulCrystalCount) {
  return Send(Web::PlayerResurrectionLogging{chioce, posX, posY, currentSoulCrystalCount});
}
Promise<> Self::MarketRegisterLogging(uint64_t marketIdx, const DbItemObject& itemObj, int32_t amount, int32_t price, int32_t currentMoney,
                                      int32_t nextMoney) {
  return Send(Web::MarketRegisterLogging{marketIdx, amount, price, currentMoney, nextMoney, Ref<DbItemObject>::New(itemObj)});
}
Promise<> Self::MarketUpdate(const Web::MarketUpdateLogging& log) { return Send(log); }
Promise<> Self::MarketExpireLogging(const Seq<Web::MarketExpireLogging::Market>& list) { return Send(Web::MarketExpireLogging{list}); }
Promise<> Self::MarketCalculateLogging(int32_t CurrentGameMoney, const Seq<Web::MarketCalculateLogging::Calculate>& list) {
  return Send(Web::MarketCalculateLogging{CurrentGameMoney, list});
}
Promise<> Self::QuestFailLogging(const Str& questName) { return Send(Web::QuestFailLogging{questName}); }
Promise<Web::CheatAuthCheck::Response> Self::CheatAuthCheck(const Str& command, const Seq<Str>& args) {
  return Send(Web::CheatAuthCheck{command, args});
}
Promise<Web::CheatCommand::Response> Self::Cheat(const Str& command, const Seq<Str>& args) {
  return Send(Web::CheatCommand{command, args});
}
Promise<Web::FamilyLoadToZone::Response> Self::LoadFamilyInfo() { return Send(Web::FamilyLoadToZone{}); }
Promise<Web::CharacterNotifyEntering::Response> Self::NotifyEnteringChannel() { return Send(Web::LocalCharacterNotifyEnter{}); }
Promise<> Self::NotifyLeaveWorld(int32_t daemonId) {
  const Promise<> promise;
  AppendRequest({WebRequestHelper::RequestHelper::GetRequest(Web::CharacterNotifyLeave{daemonId}),
                 [this, promise](std::string_view body) {
                   Web::CharacterNotifyLeave::Response answer;
                   Json::Decode(body, answer);
                   answer.Success ? promise.Resolve() : promise.Reject(Error(answer.Error));
                   DisconnectAction = nullptr;  // whatever fails from now on, the player has left
                 },
                 [promise](const std::exception_ptr& error) { promise.Reject(error); }});
  return promise;
}
Promise<> Self::NotifyReturnBarrack() { return Send(Web::CharacterNotifyExit{}); }
Promise<Web::CharacterNotifyEnteringInstance::Response> Self::NotifyEnteringInstance(int32_t dungeonId) {
  return Send(Web::CharacterNotifyEnteringInstance{dungeonId});
}
Promise<> Self::NotifyEnteredMap(const Str& actionId, const Str& channelCode, int32_t zoneId, float posX, float posY,
                                 Web::CharacterNotifyEnteredMap::EnterMapType type, bool sameDaemon, int32_t dungeonId) {
  return Send(Web::CharacterNotifyEnteredMap{actionId, channelCode, zoneId, posX, posY, type, sameDaemon, dungeonId});
}
Promise<Web::CharacterCheckMoveChannel::Response> Self::CheckLeaveChannel() { return Send(Web::CharacterCheckMoveChannel{}); }
void Self::SetMarketHeader(const Str& key, const Str& value) { _marketClient.SetHeader(key, value); }
Promise<Market::Interfaces::CalculateConsumeResponse> Self::MarketCalculate(const Seq<uint64_t>& calcIds) {
  return _marketClient.DeleteCalculate(calcIds);
}
Promise<Market::Interfaces::UpdateItemResponse> Self::MarketRegister(uint64_t charIdx, uint64_t itemIdx, int32_t itemClassId,
                                                                     int32_t amount, int32_t sellPrice) {
  return _marketClient.RegisterItem(charIdx, itemIdx, itemClassId, amount, sellPrice);
}
Promise<Market::Interfaces::UpdateItemResponse> Self::MarketAction(const Str& action, uint64_t marketIdx, int32_t amount) {
  return _marketClient.UpdateItem(action, marketIdx, amount);
}
Promise<Market::Interfaces::ExpireItemsResponse> Self::MarketExpire(const Seq<uint64_t>& marketIds) {
  return _marketClient.ExpireItems(marketIds);
}
Promise<bool> Self::MarketCheat(const Str& cmd, const Seq<Str>& args) {
  if (_marketClient.ServiceUrl().IsNull()) return Promise<bool>::Rejected(Error("market client is not initialized!!"));
  return _marketClient.Cheat(cmd, args);
}
Promise<Seq<Market::Interfaces::CalculateModel>> Self::MarketCalculateLoad() { return _marketClient.GetCalculate(); }
Promise<Seq<Market::Interfaces::MarketItemModel>> Self::MarketMyLoad() { return _marketClient.GetMyItems(); }

}  // namespace ZoneServerLib::Persistency::Local
