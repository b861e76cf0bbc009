#pragma once

#include "core/Lifetime.h"

/// The store's question before something costs the person something.
namespace BSDialogUtils {

/// Asks whether to go on.
void showAlert(Owner owner, const QString& message, std::function<void()> confirmed);

} // namespace BSDialogUtils
