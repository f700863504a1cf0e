// Chat, guilds, mail, emotions and notices.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

struct PKS_CZ_CHAT : PKS_BASE {
  // PKS_ZC_CHAT declares its own GROUP with the same constants. They are separate types, so a
  // change to one must be made in the other: AROUND is 0 and CHANNEL 1 in both.
  ENUM(GROUP, int32_t, AROUND, CHANNEL);
  GROUP group{};
  Str message;
  FIELDS(group, message)
};

// isPublic: recruits openly; isAccept: players join without approval. A tag that isn't chosen is -1.
struct PKS_CZ_CREATE_GUILD : PKS_BASE {
  Str guildName, notice;
  int32_t emblemId{};
  bool isPublic{}, isAccept{};
  // Both start at 0, not at the -1 that means no tag, so the sender has to write -1 for a tag that
  // isn't chosen.
  int32_t tagId1{}, tagId2{};
  FIELDS(guildName, notice, emblemId, isPublic, isAccept, tagId1, tagId2)
};

struct PKS_CZ_DONATION_MONEY_GUILD : PKS_BASE {
  int32_t DonationAmount{};
  FIELDS(DonationAmount)
};

struct PKS_CZ_GUILD_RELOAD : PKS_BASE {
  ENUM(EReloadType, int32_t, BUFF, INFO);
  EReloadType ReloadType{};
  FIELDS(ReloadType)
};

// A sprite over an object: a row of "UISpriteEmotion".
struct PKS_ZC_FIELDOBJECT_UISPRITEEMOTION : PKS_BASE {
  int32_t Handle{}, ClassId{};
  FIELDS(Handle, ClassId)
};

struct PKS_ZC_FIELDOBJECT_GUILD_INFO : PKS_BASE {
  int32_t Handle{};
  Str GuildName;
  int32_t GuildEmblemIdx{};
  FIELDS(Handle, GuildName, GuildEmblemIdx)
};

struct PKS_ZC_CHAT : PKS_BASE {
  ENUM(GROUP, int32_t, AROUND, CHANNEL);
  int32_t handle{};
  // The name travels beside the handle, so the line can be shown without looking up the sender's
  // object.
  Str senderName, message;
  GROUP group{};
  FIELDS(handle, senderName, message, group)
};

struct PKS_ZC_POPUP_MSG : PKS_BASE {
  int32_t popupMsgId{};
  FIELDS(popupMsgId)
};

// args fill the text of the row of "NoticeMsg".
struct PKS_ZC_NPC_NOTICE : PKS_BASE {
  int32_t npc_handle{}, noticeMsgId{};
  // A clone may share this list, as Clone hands it to ShareList first. Don't change the contents
  // in place once the packet has been cloned.
  Seq<Str> args{empty};
  FIELDS(npc_handle, noticeMsgId, args)
  Ref<PKS_BASE> Clone() override;
};

// The contents of the received mails' attachments, by class id.
struct PKS_ZC_NOTIFY_MAIL_RECV_FINISH : PKS_BASE {
  ENUM(EType, int32_t, Family, Character, Market);
  // Ok is 1, not 0: a value-initialized code reads as Retry.
  ENUM(MailResultCode, int32_t, Retry, Ok, FailRecvMail, OverCount);
  Seq<uint64_t> MailGuids;
  EType Type{};
  Dict<int32_t, int32_t> ReceiveItemIds{empty};
  int32_t ReceiveGameMoney{}, RewardBonusTP{};
  // Unlike the items, recipes are listed by id without an amount.
  Seq<int32_t> ReceiveRecipeId{empty};
  Dict<int32_t, int32_t> ReceiveFamilyItems{empty};
  // A single id, so one message can report one piece of furniture at most.
  int32_t ReceiveFurnitureId{};
  // One code for each mail guid, so a single message can report received attachments and failed
  // mails together.
  Dict<uint64_t, MailResultCode> FailedMail;
  FIELDS(MailGuids, Type, ReceiveItemIds, ReceiveGameMoney, RewardBonusTP, ReceiveRecipeId, ReceiveFamilyItems, ReceiveFurnitureId,
         FailedMail)
};

struct PKS_CZ_RECEIVE_CHAR_MAILS : PKS_BASE {
  // The request carries no character, whereas PKS_CZ_RECEIVE_FAMILY_MAILS has to name one in
  // playerGuid.
  Seq<uint64_t> MailIds;
  FIELDS(MailIds)
};

// playerGuid: the character that receives the attachments.
struct PKS_CZ_RECEIVE_FAMILY_MAILS : PKS_BASE {
  Seq<uint64_t> MailIds;
  uint64_t playerGuid{};
  bool AnyCharacterScope{};
  FIELDS(MailIds, playerGuid, AnyCharacterScope)
};

struct PKS_CZ_CHECK_EVENT : PKS_BASE {
  int32_t eventId{};
  FIELDS(eventId)
};

struct PKS_ZC_CHECK_EVENT : PKS_BASE {
  // The first constant is 0, so result reads SUCCESS until a refusal sets it.
  ENUM(RESULT, int32_t, SUCCESS, FAILED, FAILED_INVALID_DATETIME, FAILED_ALREADY_ATTENDANCE);
  RESULT result{};
  int32_t eventId{};
  // Goes through ShareList in Clone as well, with the same caution as for the args of
  // PKS_ZC_NPC_NOTICE.
  Dict<int32_t, int32_t> rewardItems{empty};
  int32_t eventValue{};
  FIELDS(result, eventId, rewardItems, eventValue)
  Ref<PKS_BASE> Clone() override;
};

// InvalidNameMsg: a TextChecker error, with FAILED_INVALID_NAME.
struct PKS_ZC_CREATE_GUILD_RESULT : PKS_BASE {
  ENUM(ErrorCode, int32_t, SUCCESS, FAILED, FAILED_NOT_ENOUGH_MONEY, FAILED_INVALID_NAME, FAILED_DUPLICATE_GUILD_NAME, REMAIN_COOLTIME);
  ErrorCode Error{};
  Str GuildName;
  // Means something only when Error is 3, FAILED_INVALID_NAME; with other codes ignore it.
  int32_t InvalidNameMsg{};
  FIELDS(Error, GuildName, InvalidNameMsg)
};

// The amounts after the donation. Here 0 is a failure.
struct PKS_ZC_DONATION_MONEY_GUILD_RESULT : PKS_BASE {
  // OK is 1, while SUCCESS is 0 in PKS_ZC_CREATE_GUILD_RESULT, so compare with the names and never
  // with a bare number.
  ENUM(ErrorCode, int32_t, FAILED, OK, NOT_FOUND_GUILD, NOT_FOUND_IES_DATA, MAX_DONATION_OVER, FAILED_UPDATE_GUILD_ASSET,
       FAILED_UPDATE_FAMILY_HONOR_POINT, FAILED_UPDATE_PLAYER_GAMEMONEY, FAILED_UPDATE_GUILD_SYMBOL, NOT_ENOUGH_MONEY);
  ErrorCode Error{};
  int32_t CurrentGuildMoney{}, CurrentFamilyGuildSymbol{}, CurrentTodayDonationMoney{}, CurrentAccumulateDonationMoney{};
  FIELDS(Error, CurrentGuildMoney, CurrentFamilyGuildSymbol, CurrentTodayDonationMoney, CurrentAccumulateDonationMoney)
};

// Names no performer; PKS_ZC_EMOTION adds the handle of the object that performs it.
struct PKS_CZ_EMOTION : PKS_BASE {
  int32_t classId{};
  FIELDS(classId)
};

struct PKS_ZC_EMOTION : PKS_BASE {
  int32_t handle{}, classId{};
  FIELDS(handle, classId)
};

struct PKS_CZ_EMOTICON : PKS_BASE {
  // Emoticons go by name, emotions by class id, so the two pairs of packets aren't
  // interchangeable.
  Str iconName;
  FIELDS(iconName)
};

struct PKS_ZC_EMOTICON : PKS_BASE {
  int32_t handle{};
  Str iconName;
  FIELDS(handle, iconName)
};

}  // namespace Packet::Message
