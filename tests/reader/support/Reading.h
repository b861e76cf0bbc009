#pragma once

#include "reader/NRBookController.h"
#include "reader/paging/Pagination.h"
#include "testui/Person.h"

/// A person with a book open in the app. What is on the page is asked of the page itself.
namespace reading {

/// As the shelf does, and waits for the page.
void open(const QString& bookId);
/// For a book that a screen of the app opens: waits for the reader and its page.
void waitForOpening();
/// By Escape, and waits until the screen has been released.
void close();

NRBookController& screen();
Pagination& pages();
NRBookSectionView& shown();

/// Until the current page is on the screen and nothing moves.
void waitForPage();
/// Until the section beside the one on show has been measured too.
void waitForNeighbour();

/// The characters that are drawn inside the window.
QString textOnPage();
/// Where they are drawn, in the window; throws unless that is on the page.
QRectF placeOf(const QString& text);
/// Evaluates a script in the section on show.
QJsonValue askPage(const QString& script);

void showOverlay();
/// Rests on the text until its word is selected, and waits for the menu.
void selectWord(const QString& text);
/// Drags the mouse slowly from the start of one text to the end of another, and waits for the menu.
void selectRange(const QString& first, const QString& last);

} // namespace reading
