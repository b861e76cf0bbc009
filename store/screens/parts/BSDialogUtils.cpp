/*
 * Puts the message in an alert without a title; going on runs `confirmed`, cancelling calls
 * nothing.
 */
#include "store/parts/BSDialogUtils.h"

#include "ui/screens/Alert.h"

void BSDialogUtils::showAlert(Owner owner, const QString& message, std::function<void()> confirmed)
{
    Alert::show(owner, {}, message,
                {{"取消", Choice::Role::Cancel}, {"继续", Choice::Role::Default, std::move(confirmed)}});
}
