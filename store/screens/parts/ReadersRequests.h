#pragma once

#include <QString>

class ViewController;

/// What the reader asks of the store about the book that is open, which may be a trial copy or a part of a series.
namespace ReadersRequests {

/// The page of the item to which the book belongs.
void openDetails(ViewController& from, const QString& bookId);
/// Asks the server for a newer edition and fetches it; says `ifNone` otherwise. For a trial copy the way to more is
/// the item's page.
void update(ViewController& from, const QString& bookId, const QString& ifNone);

} // namespace ReadersRequests
