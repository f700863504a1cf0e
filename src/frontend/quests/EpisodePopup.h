#pragma once

// The page of an episode's end is there. Talks that follow wait until it is closed.
bool IsEpisodePopupOpen();
