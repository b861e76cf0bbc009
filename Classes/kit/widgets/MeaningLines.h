#pragma once

#include "ui/view/TextBlock.h"

/// Breaks a definition so that each line begins with a new meaning. Only a meaning that is longer than a line is left
/// to be broken inside.
QString brokenBetweenMeanings(const QString& definition, TextStyle style, double width);
