#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "pronounce/map/KLPronouncePoint.h"

class PinFilterMenu;
class PronounceBubble;

/// A word's recordings as pins on the world, grouped where they would overlap, with one of two filters.
class PronounceMapViewController : public BSBaseViewController {
public:
    explicit PronounceMapViewController(QList<RecordingSection> sections);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;

private:
    void addMenus();
    void hideMenus();
    void filterDidChange(const PinFilterMenu& menu, const QString& event);

    void setAnnotations();
    void parseShownAnnotations();
    /// Selects the recording's pin, if it has one to itself or heads a group.
    void setCurrentAnnotation(const Recording& recording, bool animated);
    const KLPronouncePoint* currentPoint() const;
    void showBubble(bool animated);
    void placeBubble();
    void zoomDidEnd();
    void pronounce();

    const QList<RecordingSection> sections_;
    QList<KLPronouncePoint> annotations_;
    /// One for each pin on the map.
    QList<KLPronouncePoint> shownAnnotations_;
    MapView* mapView_ = nullptr;
    PronounceBubble* popView_ = nullptr;
    PinFilterMenu* langPopView_ = nullptr;
    PinFilterMenu* votePopView_ = nullptr;
    Timer closingIn_;
    double begin_ = 0;
};
