#include "frontend/kit/Counting.h"

#include "base/Format.h"
#include "engine/Ui/Pictures.h"
#include "frontend/kit/Text.h"

namespace kit {

base::Routine<engine::Wait> SetPoint(engine::Live<engine::Label> label, int64_t target, int64_t current, float seconds) {
  const double speed = seconds > 0 ? static_cast<double>(target - current) / seconds : 0;
  for (auto now = static_cast<double>(current); speed != 0 && (speed > 0) == (now < static_cast<double>(target));) {
    if (!label) co_return;
    label->Text = Grouped(static_cast<int64_t>(now));
    auto wait = engine::Wait::Frame();
    co_yield wait;
    now += speed * engine::Time::deltaTime();
  }
  if (label) label->Text = Grouped(target);
}

}  // namespace kit
