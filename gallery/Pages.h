/*
 * Declares one function for each gallery page, which makes the screen and returns it as a
 * ViewController.
 */
#pragma once

#include "ui/screens/ViewController.h"

std::shared_ptr<ViewController> makeControlsPage();
std::shared_ptr<ViewController> makeTextPage();
std::shared_ptr<ViewController> makeListPage();
std::shared_ptr<ViewController> makePicturesPage();
std::shared_ptr<ViewController> makeMapPage();
std::shared_ptr<ViewController> makeGridPage();
