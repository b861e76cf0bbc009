#pragma once

#include "books/model/Link.h"

/// Makes an absolute path into a container beside the app's own, as an earlier installation stored it, lead into this
/// one, and answers it. Nothing calls it yet: the library's own paths are relative to the container.
const QString& repairHref(Link& link);
