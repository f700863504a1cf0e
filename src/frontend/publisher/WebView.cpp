/*
 * The popup's body is empty: asking for a page shows nothing.
 */
#include "frontend/publisher/WebView.h"

void WebViewPopup(const Str&) {}
