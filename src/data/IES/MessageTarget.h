// The base of every entity of the zone: a handle, a live object with the entity's
// properties, and messages between entities, which are delivered within the call.
#pragma once

#include "base/Ref.h"
#include "data/IES/Fwd.h"
#include "data/IES/IPropertyView.h"
#include "data/IES/MessageBase.h"

namespace base {
class DateTime;
}

namespace IES {

// The interface through which an entity's script gets its messages.
class IMessageHandler {
 public:
  virtual void OnRecv(Ptr<MessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) = 0;

 protected:
  ~IMessageHandler() = default;
};

class MessageTarget : public IIESEntity, public IPropertyTable {
 public:
  MessageTarget();
  explicit MessageTarget(Ptr<IESClass> row);
  explicit MessageTarget(const Ref<IESObject>& object);
  MessageTarget(const MessageTarget&) = delete;
  virtual ~MessageTarget();

  // Identifies the entity where it lives; 0 while it lives nowhere.
  int32_t Handle() const { return handle_; }
  void Handle(int32_t value) { handle_ = value; }

  // Sends nothing while StopSend is set, and reaches nobody whose StopReceive is.
  void SendMsg(Ptr<MessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody = {});
  void HandleMsg(std::string_view msgId, Ptr<MessageBase> msgBody = {}) { HandleMsg(this, msgId, msgBody); }
  void HandleMsg(Ptr<MessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody = {});
  // The handler hears of each message after the entity itself.
  void SetMessageHandler(Ptr<IMessageHandler> handler) { handler_ = handler; }
  void ClearMsg() { handler_ = {}; }
  bool StopReceive = false, StopSend = false;

  // Everything below is answered by the live object: see IESObject.h.
  Ptr<IESObject> IES() const { return ies_; }
  void IES(const Ref<IESObject>& object);
  int32_t ClassId() const override;
  Str ClassName() const override;
  Str Group() const override;
  bool ContainsKey(Key key) const override;
  IESProperty GetProperty(Key key) const override;
  IESProperty GetPropertyOrEmpty(Key key) const override;
  double Get(Key key) const override;
  double GetOrDefault(Key key, double defaultValue = 0) const override;
  int32_t GetInt(Key key) const override;
  int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const override;
  int64_t GetLong(Key key) const;
  int64_t GetLongOrDefault(Key key, int64_t defaultValue = 0) const;
  Str GetString(Key key) const override;
  Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const override;
  bool GetBool(Key key) const override;
  bool GetBoolOrDefault(Key key, bool defaultValue = false) const override;
  DateTime GetDateTime(Key key) const;
  void Set(Key key, const IESProperty& value) override;
  bool ReplaceProperty(Key key, const IESProperty& value) const override;
  PropertyList GetEnumerator() const override;
  Str ToString() const override;

 protected:
  virtual void OnReceiveMsg(Ptr<MessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

 private:
  Ref<IESObject> ies_;
  Ptr<IMessageHandler> handler_;
  int32_t handle_ = 0;
};

}  // namespace IES
