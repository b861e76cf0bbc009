#pragma once

#include "books/model/Column.h"

// For logs: a line "name = value" for each field. Nothing calls them yet.
QString description(const Rosk::Entry& entry);
QString description(const Column& column);
