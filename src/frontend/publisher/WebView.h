// Pages of help and news, by their rows of "WebViewUrls".
#pragma once

#include "base/Str.h"

void WebViewPopup(const Str& page);
