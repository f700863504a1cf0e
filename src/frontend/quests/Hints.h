#pragma once

// Somebody gives a hint now, where the last lines of chat stand else. It is opened by HintPopup.
bool IsHintOpen();
