#pragma once

#include <QString>

class Navigator;
class Notices;

// Shows the privacy policy as a page of its own, or says why it can't.
void openPrivacyPolicy(Navigator& navigator, Notices& notices, const QString& title);
