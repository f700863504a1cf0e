/*
 * Turns a short notation into a tree of scripted tasks and tells what ran in each pass. The text
 * becomes XML, the loader binds its tasks to Act, and a pass returns the trace plus the letter of
 * the result. Trace and call counts are shared by all Play objects, so creating one restarts the
 * parts of another.
 */
#include "tests/behavior/Play.h"

#include <map>

#include "base/Format.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/Task.h"
#include "behavior/BehaviorTree/TaskLibrary.h"

using namespace BehaviorTree;

namespace {

TaskLibrary library{"Play"};
std::string trace;
std::map<const Task*, size_t> calls;

constexpr char kLetters[] = "IFSR";  // in the order of ReturnCode

TASK(library, Act) {
  trace += std::string(args[0].GetString()) + (resuming ? "+" : "") + (ctx.Abort ? "! " : " ");
  const Str part = args[1].GetString();
  // For "RRF" the fourth call finds the count at 3, and 3 % 3 = 0 starts over at R. The part must
  // not be empty.
  const char letter = part.view()[calls[ctx.Caller.get()]++ % part.size()];
  return static_cast<ReturnCode>(std::string_view(kLetters).find(letter));
}

}  // namespace

const TaskLibrary& Play::Library() { return library; }

std::string Play::Xml(const std::string& root) {
  std::string text = "<BTObject Name='play'>";
  for (const std::string_view word : Split(root, ' ')) {
    const size_t colon = word.find(':');
    text += colon == word.npos ? Format("{0} ", word)
                               : Format("<Task func='Act' arg='{0},{1}'/>", word.substr(0, colon), word.substr(colon + 1));
  }
  return text + "</BTObject>";
}

// Counts are kept by address, and a new task may get that of a freed one.
Play::Play(const std::string& root) : Tree(BTLoader{&library}.ParseBTObject(Xml(root))) { calls.clear(); }

std::string Play::Pass(double deltaTime) {
  trace.clear();
  Tree->Behave({}, deltaTime);
  return trace + kLetters[static_cast<int>(Tree->LastResult)];
}

std::string Play::Passes(int count) {
  std::string text = Pass();
  while (--count > 0) text += "|" + Pass();
  return text;
}
