// For slow phones: light and colour only.
like Custom/Standard/Standard
define FAST
define SIMPLE
