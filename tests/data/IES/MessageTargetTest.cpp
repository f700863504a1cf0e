/*
 * Checks messages between MessageTargets, the owner link between an entity and its IESObject, and
 * the two watches that follow property changes. Everything happens within the call that causes it,
 * so the tests compare right afterwards without waiting. Listeners append to a string, which
 * checks content and order together.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESWatch.h"
#include "data/IES/MessageTarget.h"

namespace IES {
namespace {

struct Entity : MessageTarget {
  using MessageTarget::MessageTarget;
  std::string heard;
  void OnReceiveMsg(Ptr<MessageTarget>, std::string_view msgId, Ptr<MessageBase>) override { heard += Format("{0} ", msgId); }
};

TEST(MessageTarget, DeliversWithinTheCallToTheEntityAndThenItsHandler) {
  struct Handler : IMessageHandler {
    explicit Handler(Entity& e) : entity(e) {}
    Entity& entity;
    void OnRecv(Ptr<MessageTarget> sender, std::string_view msgId, Ptr<MessageBase>) override {
      entity.heard += Format("({0} from {1}) ", msgId, sender->Handle());
    }
  };
  Entity a, b;
  Handler handler(b);
  a.Handle(1);
  b.Handle(2);
  b.SetMessageHandler(&handler);
  a.SendMsg(&b, "hit");
  // Without a sender the message counts as sent by the entity itself, hence "self from 2".
  b.HandleMsg("self");
  b.StopReceive = true;
  a.SendMsg(&b, "lost");
  // What was sent in the meantime is dropped, not queued: "lost" doesn't turn up now.
  b.StopReceive = false;
  a.StopSend = true;
  a.SendMsg(&b, "unsent");
  a.SendMsg(nullptr, "nobody");
  b.ClearMsg();
  // Handed to b directly, so a's StopSend, still set, doesn't hold it back. ClearMsg has taken the
  // handler off, so just the entity hears it.
  b.HandleMsg(&a, "end");
  EXPECT_EQ(b.heard, "hit (hit from 1) self (self from 2) end ");
}

TEST(MessageTarget, LeavesNoOwnerToAnObjectThatOutlivesIt) {
  const auto object = Ref<IESObject>::New(Ref<IESClass>::New("Row", 3));
  {
    Entity entity(object);
    entity.Set("HP", 5);
    EXPECT_EQ(object->Owner(), &entity);
    EXPECT_EQ(entity.GetInt("HP"), 5);
    EXPECT_EQ(object->ToString(), "[[[NO TABLE]]]_[3 : Row] ( owned by - [[NO TABLE]].Row(3) )");
  }
  // The object is still referenced here, so the entity's destructor has to clear the link, or it
  // would point to a dead entity.
  EXPECT_FALSE(object->Owner());
}

TEST(IESWatch, TellsOfWhatIsThereAndOfEveryChange) {
  const auto object = Ref<IESObject>::New();
  object->Set("A", 1);
  std::string told;
  {
    const IESWatch watch(*object,
                         [&](Sym name, const IESProperty& from, const IESProperty& to) { told += Format("{0}:{1}>{2} ", name, from, to); });
    object->Set("A", 2);
  }
  object->Set("A", 3);
  // The value already there is told on construction, as a change from an empty one. The change to
  // 3 came after the watch was gone.
  EXPECT_EQ(told, "A:>1 A:1>2 ");
}

TEST(IESPropertyWatch, FollowsOnePropertyAndKeepsItsLastValue) {
  const auto object = Ref<IESObject>::New();
  IESPropertyWatch watch(*object, "Speed");
  EXPECT_EQ(watch.Value().Type(), ValueType::Invalid);
  object->Set("Other", 1);
  object->Set("Speed", 2);
  EXPECT_EQ(static_cast<double>(watch), 2);
  object->Remove("Speed");
  // Removal doesn't reset the watch: it keeps 2, as it later keeps 3 after Dispose.
  EXPECT_EQ(static_cast<double>(watch), 2);
  object->Set("Speed", 3);
  watch.Dispose();
  object->Set("Speed", 4);
  EXPECT_EQ(static_cast<double>(watch), 3);
}

}  // namespace
}  // namespace IES
