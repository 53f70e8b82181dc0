// For a full pitch: no decals and no colour filter.
like Custom/Standard/Standard
define FAST
