#pragma once

// The first thing that a player sees.
void OpenWelcome();
