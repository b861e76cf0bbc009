#pragma once

#include "storecore/protocol/StoreClient.h"

class StateView;

/// Says why a screen of the store has nothing to show, and offers `retry` when that could help.
void showStoreFailure(StateView& state, const StoreReply& reply, std::function<void()> retry);
/// The same in a few words, for a toast.
QString describeStoreFailure(const StoreReply& reply);
