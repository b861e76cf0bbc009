#pragma once

/// Starts the wordbook's sync after a login. When another account's words were on show, it first asks whether they
/// are to be taken into this one.
void firstSync();
