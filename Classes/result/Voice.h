#pragma once

/// Which of a word's pronunciations is meant.
enum class Voice { British, American, General };
