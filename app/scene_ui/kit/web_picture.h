#pragma once

#include <QString>

class QImageReader;

// A file address on a network share would make Windows sign in there, so only these are followed.
bool isWebAddress(const QString& address);
// Whether a file from a server can be read without harm: a picture of a common kind and size.
bool isSafePicture(const QByteArray& bytes);
// Why not; empty for a safe one.
QString problemOfPicture(QImageReader& reader);

// The address for another attempt: with "retry=2" among its parameters.
QString retryUrl(const QString& address, int attempt);

// Whether a file that somebody has chosen can be read and shown without harm. A drawing can name
// further files, also on a stranger's server, to which Windows would log in.
bool isPhoto(const QString& file);
