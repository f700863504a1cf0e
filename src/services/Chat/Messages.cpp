#include "services/Chat/Messages.h"

#include <utility>

#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"

namespace ChatService::Interface {
namespace {

using Text = std::pair<std::string_view, std::string_view>;

constexpr Text kSenders[] = {{EMessage::Sender::System, "시스템"}, {EMessage::Sender::Notice, "공지"}};

constexpr Text kMessages[] = {
    {EMessage::Message::NotFound, "대상이 존재하지 않습니다"},
    {EMessage::Message::DDoS, "부정 조작이 감지 되었습니다"},
    {EMessage::Message::RoomEnter, "님이 입장하셨습니다"},
    {EMessage::Message::RoomLeave, "님이 퇴장하셨습니다"},
    {EMessage::Message::RoomKick, "추방당했습니다"},
    {EMessage::Message::RoomMasterChange, "님으로 방장이 변경 되었습니다"},
    {EMessage::Message::RoomOnlyMasterChange, "방장만 할 수 있습니다"},
    {EMessage::Message::RoomInvite, "님이 채팅방에 초대하셨습니다 수락하시겠습니까?"},
    {EMessage::Message::RoomInviteFail, "초대를 할 수 없습니다"},
    {EMessage::Message::RoomRejected, "거절하였습니다"},
    {EMessage::Message::RoomEnterRequested, "님이 입장 요청을 하였습니다 수락하시겠습니까?"},
    {EMessage::Message::RoomEnterRequestedWait, "입장을 요청하였습니다 잠시만 기다려주세요"},
    {EMessage::Message::RoomEnterNotFoundMaster, "방을 찾을 수 없습니다"},
    {EMessage::Message::RoomEnterNotFoundRoom, "방을 찾을 수 없습니다"},
    {EMessage::Message::RoomEnterNotFoundMember, "해당 유저를 찾을 수 없습니다"},
    {EMessage::Message::RoomEnterBlock, "추방 당한 방에 들어 갈 수 없습니다"},
    {EMessage::Message::RoomEnterError, "서비스가 원할하지 않습니다"},
    {EMessage::Message::ChannelChangeFail, "채널을 변경 할 수 없습니다"},
    {EMessage::Message::AlreadyFull, "채널에 인원이 가득 차 있습니다"},
    {EMessage::Message::InvalidRequest, "잘못 된 요청입니다"},
};

Str Translate(const auto& table, std::string_view key) {
  for (auto& [name, text] : table)
    if (name == key) return text;
  return key;
}

}  // namespace

Str DefaultMessageTable::GetSender(std::string_view name) const { return Translate(kSenders, name); }
Str DefaultMessageTable::GetMsg(std::string_view msg) const { return Translate(kMessages, msg); }

}  // namespace ChatService::Interface

namespace ClientLib {

Str IESChattingServerMsgParser::GetMsg(std::string_view key) const {
  const char kTable[] = "ChattingServerMessage";
  const Ptr<IES::IESClass> row = IES::IESTableManager::Contains(kTable) ? IES::IESTableManager::GetClass(kTable, key) : nullptr;
  return row ? row->GetStringOrDefault("Text") : Str(key);
}

}  // namespace ClientLib
