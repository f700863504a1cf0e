// How the scripts of buffs, abilities and cards answer battle events. A handler is named
// for its event and takes what it needs: the body, the other party, both or nothing.
//
//   BUFF(Lemonaid) {
//     int taken = 0;
//     ON(TakeDamage)(HitMessage& m) { m.DamageReduce_Buff *= 0.9; ++taken; }
//     ON(Attack_Kill)(IFieldChar& victim) { ... }
//   };
//
// Bodies of another class never reach it; a DamageMessage& also takes ticks. An IFieldChar&
// takes characters only. In a class that derives from another script a handler hides the
// one that its base has for the event.
#pragma once

#include "zone/Contracts/IFieldChar.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/ScriptClass.h"

#define ON(E)                                                                \
  static constexpr auto E##_on = ::ZoneServerLib::Scripting::BattleEvent::E; \
  void E

namespace ZoneServerLib::Scripting {

// The factor that takes off so many percent; never below 0.
constexpr double Less(double percent) { return percent < 100 ? 1 - percent * 0.01 : 0; }

class BattleScript;

// What a class of scripts answers, and how.
struct BattleAnswers {
  using Handler = void (*)(BattleScript& script, Ptr<IFieldObject> other, Ptr<MessageBase> body);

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
  void Answer(Ptr<IFieldObject> other, std::string_view msgId, Ptr<MessageBase> body) {
    const BattleEvent event = FindBattleEvent(msgId);
    if (event != BattleEvent::None && answers_->events & Bit(event)) answers_->to[static_cast<size_t>(event)](*this, other, body);
  }

 private:
  // What a parameter gets, null if that isn't to be had.
  template <class Parameter>
  static Ptr<Parameter> Find(Ptr<IFieldObject> other, Ptr<MessageBase> body) {
    if constexpr (std::is_base_of_v<MessageBase, Parameter>) {
      return IES::As<Parameter>(body);
    } else if constexpr (std::is_same_v<Parameter, IFieldChar>) {
      return other && other->HasTag(EFOTag::FieldChar) ? other->AsFieldChar() : nullptr;
    } else {
      static_assert(std::is_same_v<Parameter, IFieldObject>, "a handler takes a message, an IFieldObject or an IFieldChar");
      return other;
    }
  }
  template <class T, class Base, class... Parameters>
  static void Call(T& script, void (Base::*handler)(Parameters&...), [[maybe_unused]] Ptr<IFieldObject> other,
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
  if constexpr (requires { T::E##_on; })                                                                   \
    answers.Add(BattleEvent::E, [](BattleScript& script, Ptr<IFieldObject> other, Ptr<MessageBase> body) { \
      Call(static_cast<T&>(script), &T::E, other, body);                                                   \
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
