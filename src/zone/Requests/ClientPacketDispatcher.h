// Answers the requests of one client: a handler for each packet that the zone takes.
//
// A handler that needs an answer of the service calls Ask, from Ask.h, and continues
// with the answer.
#pragma once

#include <memory>

#include "wire/Packet/Fwd.h"
#include "zone/Fwd.h"

namespace Packet {
class PacketHandler;
}

namespace ZoneServerLib::ClientPacketDispatchers {

class ClientPacketDispatcher {
 public:
  // The table of requests, which all clients share.
  static void Register(Packet::PacketHandler& handler);

  explicit ClientPacketDispatcher(Client& client) : m_client(client) {}

  // Entry, zones, channels and dungeons: WorldRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_ENTER_WORLD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_LEAVE_WORLD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ONLOAD_ZONE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ENTER_TESTMODE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_PING& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_LEAVE_CHANNEL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MOVE_DUNGEON& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ENTER_DUNGEON& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_LEAVE_DUNGEON& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_RESET_DUNGEON_FEE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_SANCTUM_WAR_SHOP_BUY& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_TUTORIALCLEAR& request);

  // Movement and warps: MovementRequests.cpp, WarpRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_MOVEDEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_STOP_MOVEDEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_LOOKDIR& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_MOVEDIR& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_MOVEDIR_START& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_JUMP_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_WARPDEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_WARP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_POINT_WARP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_STATUE_WARP& request);

  // Combat: CombatRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_CANCEL_SKILL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_STANCE_CHNAGE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_CHEER_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_RESURRECT_CHOICE& request);

  // Dialogues, triggers, quests and the fog on maps: DialogRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_DIALOG_CHOICE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_DIALOG_CANCEL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_DIALOG_END& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MOVIE_END& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDEO_END& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDOBJECT_TRIGGER& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_QUEST_CANCEL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CRAFT_QUEST_CANCEL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_START_SUB_QUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_QUEST_EVENT_CHECK& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MAPFOG& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MAPFOG_TRIGGER& request);

  // Rewards of progress, and the character itself: ProgressRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_ACHIEVEMENT_REWARD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDACHIEVEMENT_REWARD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_DAILY_QUEST_REWARD_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MASTER_ACHIEVEMENT_RANKPOINT_REWARD_REQUEST& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_GET_REST_POINT_REWARD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_SET_CHARACTERTITLE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_LEARN_ABILITY& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_JOB_ACQUIRE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_JOB_CHANGE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CHAT& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_EMOTION& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_EMOTICON& request);

  // Companions and fellows: PartnerRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_COMPANION_STATUS& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_COMPANION_FEEDING& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_SUMMON& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_LEVEL_UP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_RANK_UP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_STAMINA_RECOVERY_TP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FELLOW_LOOTBOX_OPEN& request);

  // Kupoles: VidaruRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDARU_BOX_OPEN& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDARU_PRESENT_ITEM& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDARU_RANKUP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDARU_EQUIP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_VIDARU_UNEQUIP& request);

  // Items: ItemRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_USE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_USE_ALL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEMBOX_USE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEMBOX_USE_ALL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_BIND_UNLOCK_USE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_RECYCLE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CARD_ITEM_FUSION& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CARD_ITEM_EQUIP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CARD_ITEM_UNEQUIP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_FUSION& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_SELL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEMS_SELL& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_REINFORCE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_TRANSCENDENCE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_ENCHANT& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_LEVEL_UP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_CRAFT& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_EQUIP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_ITEM_UNEQUIP& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CHANGE_CUSTOMIZE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_EXTEND_INVEN_SLOTS& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_LOOTBOX_OPEN& request);

  // Shops and events: ShopRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_SHOP_TRADE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_PICK_UP_TRADE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_CHECK_EVENT& request);

  // Mails: MailRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_RECEIVE_CHAR_MAILS& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_RECEIVE_FAMILY_MAILS& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_RECEIVE_MARKET_MAIL& request);

  // Guilds: GuildRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_CREATE_GUILD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_DONATION_MONEY_GUILD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_GUILD_MEMBER_SHOP_BUY& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_GUILD_RELOAD& request);

  // The family's storage: StorageRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_FAMILY_ITEM_CONTENTS& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FAMILY_STORAGE_UPDATE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_FAMILY_DISPLAY_SLOT_SET& request);

  // The market: MarketRequests.cpp.
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_MY_LOAD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_CALCULATE_LOAD& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_CALCULATE& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_REGISTER& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_ACTION& request);
  void OnPacketReceive(const Packet::Message::PKS_CZ_MARKET_EXPIRE& request);

 private:
  // Null before the player enters the world and after it has left.
  Ptr<FieldObject> Player() const;
  // The same for answers of the service: a missing player is logged.
  Ptr<FieldObject> PlayerOrDisposed() const;
  // The player's movement once its client shows the zone, else null.
  Ptr<FocFieldCharMove> LoadedPlayersMove() const;
  // Null unless the player can fight here and now.
  Ptr<FieldObject> FightingPlayer() const;
  GameEngine& m_engine() const;
  Ptr<IPersistencyClient> PersistencyClient() const;
  void SendPacket(const Packet::PKS_BASE& msg);

  // The greatest distance between the player's place here and in the client's request.
  static constexpr double kMaxPositionDifference = 2;
  GameCommon::UseSkillResult StartAttack(const Packet::Message::PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY& request, int32_t& skillClassId);

  // Marks a kind of request of which only one may be on its way to the service.
  using Busy = bool ClientPacketDispatcher::*;

  // Calls ok(dispatcher, answer), or fail(dispatcher, error) if there is no answer or `ok` throws. `busy`, if
  // given, is true until then; whether to refuse requests meanwhile is up to the handler.
  template <class Answer, class Ok, class Fail>
  void Ask(Busy busy, const Answer& answer, Ok ok, Fail fail);
  // For requests whose failure isn't sent to the player, but only logged.
  template <class Answer, class Ok>
  void Ask(const Answer& answer, Ok ok);
  template <class F>
  auto Continuation(Busy busy, F f);
  // Resets `busy`. Null, with a line in the log, if the client is gone.
  static std::shared_ptr<ClientPacketDispatcher> Resume(const std::weak_ptr<Client>& client, Busy busy);
  static void OnWebResponseException(const std::exception& ex, std::string_view method);

  bool _runningShopBuy = false;
  bool _runningPickUpBuy = false;
  bool _isRunningMarketMail = false;
  Client& m_client;
  bool _isRunningRestPointReward = false;
  bool _isVidaruPresent = false;
  bool _isVidaruRankUp = false;
  bool _isRunningMarketLoad = false;
  bool _isRunningCalcLoad = false;
  bool _isRunningCalc = false;
  bool _isRunningMarketReg = false;
  bool _isRunningMarketAction = false;
  bool _isRunningMarketExpire = false;
};

}  // namespace ZoneServerLib::ClientPacketDispatchers
