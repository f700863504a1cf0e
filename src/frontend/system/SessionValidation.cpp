#include "frontend/system/SessionValidation.h"

Promise<> WYQAValidate(const Ref<ServiceCommon::WYQAccountInfo>&) { return Promise<>::Rejected(Error("Nobody checks accounts yet.")); }
