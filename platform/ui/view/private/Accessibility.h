#pragma once

/// Tells screen readers of views by their own names, roles and values.
void installAccessibility();
