#pragma once

/// The switches of three ad slots, as they are stored.
class PreferenceManager {
public:
    static PreferenceManager& sharedInstance();

    /// A switch that has never been stored is on.
    void load();
    void saveAds() const;

    bool hasHomePageTxtAds = true;
    bool hasDictLocalTxtAds = true;
    bool hasDictNetPicAds = false;
};
