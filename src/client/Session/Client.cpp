#include "client/Session/Client.h"

#include "base/PromiseTimer.h"
#include "client/Account/AchievementData.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/DungeonModel.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FriendSession.h"
#include "client/Account/ItemInventory.h"
#include "client/Account/MailInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/SkillManager.h"
#include "client/Control/VirtualInput.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestRecord.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObject_Client.h"
#include "client/World/MapFogInventory.h"
#include "client/World/SkillObjectManager.h"
#include "client/World/TaskManager.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/PostUpdateActionHelper.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "services/Market/MarketServiceClient.h"

namespace ClientLib {
namespace {

// A new one that knows the client.
template <class T>
Ref<T> Make(Client& client) {
  return Ref<T>::New(client);
}

}  // namespace

int32_t Client::DestRequest::NextHandle() {
  static int32_t next = 9999;
  if (next == 0) next = 1;
  return next++;
}

Client::Client()
    : Ping(Ref<Util::Ping>::New()),
      DestPathParam(Ref<PathFinder::FindStraightPathParam>::New()),
      DungeonPopUpSequence(Ref<Models::DungeonPopUpSequence>::New()),
      QuestPlayTime(DateTime::MinValue),
      _clientToMarketServ(Ref<Market::MarketServiceClient>::New()),
      TaskManager(Ref<ClientLib::TaskManager>::New()),
      CraftInventory(Ref<ClientLib::CraftInventory>::New()),
      PlayWikiMgr(Ref<ClientLib::ClientPlayWikiMgr>::New()),
      DungeonData(Ref<DungeonModel>::New()),
      FamilyData(Ref<Family::FamilyInfo>::New()),
      MailBox(Ref<Family::MailInventory>::New()),
      Friend(Ref<FriendSession>::New()),
      PlayerAutoCombatSetting(Ref<AutoCombatSetting>::New()),
      AutoProgressManager(Make<ClientLib::AutoProgressManager>(*this)),
      VirtualPlayerInput(Make<VirtualInput>(*this)),
      SkillObjectManager(Make<ClientLib::SkillObjectManager>(*this)),
      ItemInventory(Make<ClientLib::ItemInventory>(*this)),
      SkillManager(Ref<ClientLib::SkillManager>::New(*this, *PlayerAutoCombatSetting)),
      MapFogInventory(Make<ClientLib::MapFogInventory>(*this)),
      QuestAutoPlay(Make<Behaviors::QuestAutoPlayScript>(*this)),
      postUpdate_(Ref<Util::PostUpdateActionHelper>::New()),
      timer_(Ref<base::PromiseTimer>::New()) {}

Client::~Client() = default;

}  // namespace ClientLib
