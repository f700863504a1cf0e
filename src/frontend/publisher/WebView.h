// Pages of help and news, by their rows of "WebViewUrls".
#pragma once

#include "base/Str.h"

void WebViewPopup(const Str& page);
// Whether there is anything to show.
bool HasWebView(const Str& page);
