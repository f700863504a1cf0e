// How the scripts of buffs, abilities and cards answer battle events. A handler is named
// for its event and takes what it needs: the body, the other party, both or nothing.
//
//   BUFF(Lemonaid) {
//     int taken = 0;
//     ON(TakeDamage)(HitMessage& m) { m.DamageReduce_Buff *= 0.9; ++taken; }
//     ON_CHARACTER(Attack_Kill)(FieldObject& victim) { ... }
//   };
//
// Bodies of another class never reach it; a DamageMessage& also takes ticks. With ON_CHARACTER
// it isn't called for an object that is no character, such as a plant that is hit. In a class that derives
// from another script a handler hides the one that its base has for the event.
#pragma once

#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"

#define ON(E)                                     \
  static constexpr bool E##_isForCharacters = false; \
  void E
#define ON_CHARACTER(E)                          \
  static constexpr bool E##_isForCharacters = true; \
  void E

namespace ZoneServerLib::Scripting {

// The factor that takes off this percentage; never below 0.
constexpr double Less(double percent) { return percent < 100 ? 1 - percent * 0.01 : 0; }

class BattleScript;

// The battle events that a class of scripts handles, each with its handler.
struct BattleAnswers {
  using Handler = void (*)(BattleScript& script, Ptr<FieldObject> other, Ptr<MessageBase> body);

  BattleEvents events = 0;
  Handler to[static_cast<size_t>(BattleEvent::None)] = {};

  constexpr void Add(BattleEvent event, Handler handler) {
    events |= Bit(event);
    to[static_cast<size_t>(event)] = handler;
  }
};

class BattleScript {
 public:
  // By ScriptClass, once the script is complete.
  template <class T>
  void OnMade() {
    answers_ = &kAnswers<T>;
  }

 protected:
  BattleEvents AnsweredEvents() const { return answers_->events; }
  void Answer(Ptr<FieldObject> other, std::string_view msgId, Ptr<MessageBase> body) {
    const BattleEvent event = FindBattleEvent(msgId);
    if (event != BattleEvent::None && answers_->events & Bit(event)) answers_->to[static_cast<size_t>(event)](*this, other, body);
  }

 private:
  // The argument for one parameter of a handler; null if the event has none of that type.
  template <class Parameter>
  static Ptr<Parameter> Find(Ptr<FieldObject> other, Ptr<MessageBase> body) {
    if constexpr (std::is_base_of_v<MessageBase, Parameter>) {
      return IES::As<Parameter>(body);
    } else {
      static_assert(std::is_same_v<Parameter, FieldObject>, "a handler takes a message, a FieldObject or both");
      return other;
    }
  }
  template <class T, class Base, class... Parameters>
  static void Call(T& script, void (Base::*handler)(Parameters&...), [[maybe_unused]] Ptr<FieldObject> other,
                   [[maybe_unused]] Ptr<MessageBase> body) {
    const auto call = [&](auto... found) {
      if ((found && ...)) (script.*handler)(*found...);
    };
    call(Find<std::remove_const_t<Parameters>>(other, body)...);
  }

  template <class T>
  static constexpr BattleAnswers AnswersOf() {
    BattleAnswers answers;
#define BATTLE_EVENT(E)                                                                                    \
  if constexpr (requires { T::E##_isForCharacters; })                                                                   \
    answers.Add(BattleEvent::E, [](BattleScript& script, Ptr<FieldObject> other, Ptr<MessageBase> body) { \
      if (!T::E##_isForCharacters || (other && other->HasTag(EFOTag::FieldChar))) Call(static_cast<T&>(script), &T::E, other, body); \
    });
    BATTLE_EVENTS(BATTLE_EVENT)
#undef BATTLE_EVENT
    return answers;
  }
  template <class T>
  static constexpr BattleAnswers kAnswers = AnswersOf<T>();

  static constexpr BattleAnswers kNone{};

  const BattleAnswers* answers_ = &kNone;
};

}  // namespace ZoneServerLib::Scripting
