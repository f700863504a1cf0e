// When a partner has something to say: the rows of "FellowDialogManager" and "VidaruDialogManager".
#pragma once

#include <memory>

#include "base/Seq.h"
#include "data/IES/IESClass.h"

namespace DialogSystem {

// What has happened, by the name that rows have for it, and to what.
struct Event {
  std::string_view Type;
  Str Name = "";
};

class Trigger {
 public:
  explicit Trigger(const IES::IESClass& row);
  virtual ~Trigger() = default;

  const IES::IESClass& Row;
  float CooldownTime = 0;  // it says nothing for so many seconds

  virtual void OnReceiveEvent(const Event& event);
  // Whether it is time to speak. The events that have led to it are forgotten then.
  virtual bool IsValidCondition() { return std::exchange(hasHappened_, false); }

 protected:
  // Without targets it is about all.
  bool IsTarget(const Str& name) const { return targets_.empty() || targets_.Contains(name); }

  Seq<Str> targets_;
  bool hasHappened_ = false;
};

// Null, with a line in the log, for a row that can't be read.
std::unique_ptr<Trigger> MakeTrigger(const IES::IESClass& row);

}  // namespace DialogSystem
