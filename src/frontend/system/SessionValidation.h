// Whether the publisher's account may log in, as the service of the wait queue knows.
#pragma once

#include "base/Promise.h"
#include "rules/ServiceCommon/Services.h"

// Rejected if it may not; the player is told why.
Promise<> WYQAValidate(const Ref<ServiceCommon::WYQAccountInfo>& account);
