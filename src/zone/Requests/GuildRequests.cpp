// Requests about the player's guild: contributions, rewards and shops. The service keeps the guilds.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Guild.h"
#include "services/WebGameService/GuildAssets.h"
#include "services/WebGameService/StoredCharacter.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Components::Translate;
using Logger::Log::Error;

// The log text for an empty answer of the service.
constexpr char kNoAnswer[] = "The service has answered with nothing.";

static Ptr<IESClass> FindBuff(const Str& name) { return IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::Buff, name); }

// The player is both caster and target. ReadRow fills the message from the table first and the
// assignments follow, so that the values given by the caller have the last word. The lifetime goes
// in as an override of the row's property.
static void GiveBuff(FieldObject& player, const IESClass& buff, const Str& applyType, int32_t level, int32_t lifeTime, bool save) {
  AddBuffMessage message;
  Scripting::BuffHelper::ReadRow(message, buff);
  message.applyChance = 100;
  message.applyType = applyType;
  message.buffLevel = level;
  message.casterHandle = player.Handle();
  message.casterLevel = player.Level();
  message.Save = save;
  message.overrideProps.Set("LifeTime", lifeTime);
  Scripting::BuffHelper::Add(&player, &player, message);
}

// A refusal sends the reply and stops, leaving money and guild info as they were. On success the
// money is set first, then the reply goes out, then the guild info is updated.
static void OnGuildCreated(FieldObject& player, const Web::CreateGuild::Response& answer, const PKS_CZ_CREATE_GUILD& request) {
  using enum Web::CreateGuild::Response::ErrorCode;
  using Code = PKS_ZC_CREATE_GUILD_RESULT::ErrorCode;
  PKS_ZC_CREATE_GUILD_RESULT reply;
  // Codes without a pair in the table become FAILED, so a new code of the service reaches the
  // client as a general failure until it gets a pair.
  reply.Error = Translate({{SUCCESS, Code::SUCCESS},
                           {FAILED_NOT_ENOUGH_MONEY, Code::FAILED_NOT_ENOUGH_MONEY},
                           {INVALID_GUILD_NAME, Code::FAILED_INVALID_NAME},
                           {DUPLICATE_GUILD_NAME, Code::FAILED_DUPLICATE_GUILD_NAME},
                           {TRY_COOLTIME, Code::REMAIN_COOLTIME}},
                          answer.Error, Code::FAILED);
  if (answer.Error == INVALID_GUILD_NAME) reply.InvalidNameMsg = answer.InvalidNameMsg;
  if (answer.Error != SUCCESS) {
    player.SendPacket(reply);
    return;
  }
  // The service returns the balance after the payment, and that figure replaces the player's. If
  // it answers 700, the player has 700, whatever was shown before; nothing is subtracted here.
  player.SetGameMoney(answer.ResultGameMoney, false, true);
  reply.GuildName = request.guildName;
  player.SendPacket(reply);
  // Name and emblem are taken from the request, which is why the request is carried along to the
  // answer.
  if (auto sync = player.Synchronize()) sync->UpdateGuildInfo(request.guildName, request.emblemId, true);
}

// Spend is handed the sending as a function and supplies the connection for it. The request is
// captured by value, because the reference ends with this handler.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CREATE_GUILD& request) {
  const auto create = [request](IPersistencyClient& to) {
    return to.Send(Web::CreateGuild{.GuildName = request.guildName,
                                    .Notice = request.notice,
                                    .IsPublic = request.isPublic,
                                    .IsAccept = request.isAccept,
                                    .EmblemId = request.emblemId,
                                    .TagId1 = request.tagId1,
                                    .TagId2 = request.tagId2},
                   kNoAnswer);
  };
  Ask(
      nullptr, Spend(m_client, create),
      [request](ClientPacketDispatcher& self, const Web::CreateGuild::Response& answer) {
        // The player is looked up when the answer arrives instead of being captured earlier, and
        // an answer without a player is dropped.
        if (const auto player = self.PlayerOrDisposed()) OnGuildCreated(*player, answer, request);
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "CreateGuild"); });
}

// Unlike the creation of a guild, this has a single path: the money changes only on OK, but the
// same reply with all its figures goes out for each result.
static void OnDonated(FieldObject& player, const Web::GuildMoneyDonation::Response& answer) {
  using enum Web::GuildMoneyDonation::Response::ErrorCode;
  using Code = PKS_ZC_DONATION_MONEY_GUILD_RESULT::ErrorCode;
  if (answer.Error == OK) player.SetGameMoney(answer.CurrentCharacterGameMoney, false, true);
  PKS_ZC_DONATION_MONEY_GUILD_RESULT reply;
  // The names match on both sides except for NOT_ENOUGH_GAME_MONEY, which the client knows as
  // NOT_ENOUGH_MONEY. Results without a pair become FAILED.
  reply.Error = Translate({{OK, Code::OK},
                           {NOT_FOUND_GUILD, Code::NOT_FOUND_GUILD},
                           {NOT_FOUND_IES_DATA, Code::NOT_FOUND_IES_DATA},
                           {MAX_DONATION_OVER, Code::MAX_DONATION_OVER},
                           {NOT_ENOUGH_GAME_MONEY, Code::NOT_ENOUGH_MONEY},
                           {FAILED_UPDATE_GUILD_ASSET, Code::FAILED_UPDATE_GUILD_ASSET},
                           {FAILED_UPDATE_FAMILY_HONOR_POINT, Code::FAILED_UPDATE_FAMILY_HONOR_POINT},
                           {FAILED_UPDATE_PLAYER_GAMEMONEY, Code::FAILED_UPDATE_PLAYER_GAMEMONEY},
                           {FAILED_UPDATE_GUILD_SYMBOL, Code::FAILED_UPDATE_GUILD_SYMBOL}},
                          answer.Error, Code::FAILED);
  // These are copied from the answer whatever the result, so after a refusal they show what the
  // service filled in.
  reply.CurrentGuildMoney = answer.CurrentGuildMoney;
  reply.CurrentFamilyGuildSymbol = answer.CurrentFamilyGuildSymbol;
  reply.CurrentTodayDonationMoney = answer.CurrentTodayDonationMoney;
  reply.CurrentAccumulateDonationMoney = answer.CurrentAccumulateDonationMoney;
  player.SendPacket(reply);
}

// Only the amount is captured, as nothing else of the request is needed later. The validator's
// rule for this request demands an amount above 0, so neither 0 nor a negative donation satisfies
// it.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DONATION_MONEY_GUILD& request) {
  Ask(
      nullptr,
      Spend(m_client,
            [amount = request.DonationAmount](IPersistencyClient& to) { return to.Send(Web::GuildMoneyDonation{amount}, kNoAnswer); }),
      [](ClientPacketDispatcher& self, const Web::GuildMoneyDonation::Response& answer) {
        const auto player = self.Player();
        // By now the service has already answered, so a missing player is logged instead of being
        // passed over.
        if (!player) return Error("ClientPacketDispatcher", "player is null");
        OnDonated(*player, answer);
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "DonationMoney In Guild"); });
}

// The guild's shop.

using ShopReply = PKS_ZC_GUILD_SHOP_BUY_RESULT;

// Called only after the service has answered OK. ItemGoods must be set when the type is Item, and
// BuffGoods when it is Buff, since each is dereferenced in its branch.
static void Deliver(FieldObject& player, const Web::GuildMemberShopBuy::Response& answer) {
  using enum Web::Models::GuildGoodsType;
  if (answer.GoodsType == Item) {
    // The instance is built from the record in the answer, and it is added with Save = false.
    const ItemPtr item = ItemFactory::LoadInstance(*player.GetEngine(), *answer.ItemGoods);
    // The exception also ends OnBought, which then returns no reply.
    if (!item) throw KeyNotFoundError();
    Ptr(player.Items())->AddItem(item, {.Save = false, .SendOnAddedMessageToFoc = true});
  } else if (answer.GoodsType == Buff) {
    const auto& goods = *answer.BuffGoods;
    const auto row = FindBuff(goods.BuffName);
    // Whether the buff is saved is read from its table row here, while level and lifetime come
    // from the purchased goods. The reload below takes all three from the service.
    GiveBuff(player, *row, goods.BuffType, goods.BuffLevel, goods.LifeTime, row->GetBoolOrDefault("Save"));
  } else {
    Error("Response", "Unknown Guild Shop Goods");
  }
}

// Builds the reply and leaves the sending to the caller. The guild symbol is filled in on OK only.
static ShopReply OnBought(FieldObject& player, const Web::GuildMemberShopBuy::Response& answer) {
  using enum Web::GuildMemberShopBuy::Response::ErrorCode;
  using Code = ShopReply::ErrorCode;
  ShopReply reply;
  // Unintentional_Error serves as the fallback and has no pair of its own, so the branch below can
  // recognise an untranslated code by it.
  reply.Error = Translate({{FAIL, Code::FAIL},
                           {OK, Code::OK},
                           {NOT_FOUND_GUILD, Code::NOT_FOUND_GUILD},
                           {NOT_FOUND_IES_CLASS, Code::NOT_FOUND_IES_CLASS},
                           {SHORTAGE_GUILD_LEVEL, Code::SHORTAGE_GUILD_LEVEL},
                           {SHORTAGE_GUILD_SYMBOL, Code::SHORTAGE_GUILD_SYMBOL},
                           {SHORTAGE_INVENTORY_SLOT, Code::SHORTAGE_INVENTORY_SLOT},
                           {FAILED_UPDATE_GUILD_SYMBOL, Code::FAILED_UPDATE_GUILD_SYMBOL}},
                          answer.ResultCode, Code::Unintentional_Error);
  if (answer.ResultCode == OK) {
    Deliver(player, answer);
    reply.CurrentGuildSymbol = answer.CurrentGuildSymbol;
  } else if (reply.Error == Code::Unintentional_Error) {
    // Codes of the master's shop, and unknown ones.
    const bool isKnown =
        answer.ResultCode == NO_PERMISSION || answer.ResultCode == SHORTAGE_GUILD_MONEY || answer.ResultCode == FAILED_UPDATE_GUILD_ASSET;
    // NO_PERMISSION, for example, has no pair above, so it falls back to Unintentional_Error and
    // is logged as unintentional. A number outside the enum takes the same path but is logged as
    // unknown. The client sees the same code for both.
    Error("Guild", isKnown ? "Unintentional Error Code : {0}" : "Unknown Error Code : {0}", answer.ResultCode);
  }
  return reply;
}

// Sent directly rather than through Spend: the answer brings back the guild's symbol, and the
// player's game money isn't touched.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_MEMBER_SHOP_BUY& request) {
  Ask(
      nullptr, PersistencyClient()->Send(Web::GuildMemberShopBuy{request.GoodsClassId}),
      [](ClientPacketDispatcher& self, const Web::GuildMemberShopBuy::Response& answer) {
        if (const auto player = self.Player()) self.SendPacket(OnBought(*player, answer));
      },
      [](ClientPacketDispatcher& self, const std::exception& error) {
        // Without a player there is nobody to answer, so the error isn't logged either.
        if (!self.Player()) return;
        OnWebResponseException(error, "GuildShopBuy");
        // A failed call still gets a reply, with the same code as an untranslated result.
        ShopReply reply;
        reply.Error = ShopReply::ErrorCode::Unintentional_Error;
        self.SendPacket(reply);
      });
}

// Each case returns, so the log line after the switch is reached only by a type without a case.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_RELOAD& request) {
  switch (request.ReloadType) {
    case PKS_CZ_GUILD_RELOAD::EReloadType::BUFF:
      return Ask(PersistencyClient()->Send(Web::GuildBuffLoad{}),
                 [](ClientPacketDispatcher& self, const Web::GuildBuffLoad::Response& answer) {
                   const auto player = self.Player();
                   if (!player) return;
                   for (const auto& buff : answer.BuffList) {
                     // A buff without a row is logged and skipped, and the rest of the list is
                     // still applied.
                     if (const auto row = FindBuff(buff.ClassName)) {
                       // The flag is inverted on the way: IsNotSaved = true becomes save = false.
                       GiveBuff(*player, *row, "Force", buff.Level, buff.Duration, !buff.IsNotSaved);
                     } else {
                       Error("ClientPacketDispatcher", "PKS_CZ_GUILD_RELOAD - not found buff : {0}", buff.ClassName);
                     }
                   }
                 });
    case PKS_CZ_GUILD_RELOAD::EReloadType::INFO:
      return Ask(PersistencyClient()->Send(Web::GuildSimpleInfoLoad{}),
                 [](ClientPacketDispatcher& self, const Web::GuildSimpleInfoLoad::Response& answer) {
                   const auto player = self.Player();
                   // Null for a missing player as well as for a missing component, so one test is
                   // enough.
                   auto sync = player ? player->Synchronize() : nullptr;
                   if (sync) sync->UpdateGuildInfo(answer.Info.Name, answer.Info.EmblemId, true);
                 });
  }
  Error("ClientPacketDispatcher", "PKS_CZ_GUILD_RELOAD error - unknown type : {0}", request.ReloadType);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
