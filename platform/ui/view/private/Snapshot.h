#pragma once

#include "ui/view/View.h"

/// What `View::snapshot` does.
void takeSnapshot(View& view, Owner owner, std::function<void(const QImage&)> done);
