// The channels of the player's zone, asked for when a screen wants to show them.
#pragma once

#include "base/Event.h"
#include "base/Promise.h"
#include "client/Fwd.h"
#include "rules/ServiceCommon/Channel.h"

class ChannelList : public Counted {
 public:
  explicit ChannelList(ClientLib::Client& client) : client_(client) {}

  // Of the player's channel in the list, from 1 on: 0 for one in this process, -1 if it isn't in the list.
  base::Event<int32_t> OnChannelIndex;
  // Sorted by their codes.
  base::Event<const Seq<ServiceCommon::SimpleChannelInfo>&> OnChannelList;
  const Seq<ServiceCommon::SimpleChannelInfo>& Channels() const { return channels_; }

  // Asks until there is an answer.
  void ToDoChannelInfoUpdate() { updatingChannelInfo_ = true; }
  // In each frame.
  void UpdateServerState();
  Promise<int32_t> UpdateChannelList();
  static bool IsLocalChannel(std::string_view channelCode) { return channelCode == "0" || channelCode.starts_with("0-"); }

 private:
  int32_t IndexOf(std::string_view channelCode) const;

  ClientLib::Client& client_;
  Seq<ServiceCommon::SimpleChannelInfo> channels_{empty};
  bool updatingChannelInfo_ = false, waitingForResponse_ = false;
  double requestPossibleTime_ = 0;  // seconds since the device's start
};
