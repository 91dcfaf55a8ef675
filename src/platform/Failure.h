// A failure that carries the number by which callers and messages know it.
#pragma once

#include <QByteArray>
#include <QString>

#include <exception>
#include <utility>

class Failure : public std::exception {
public:
    enum Number {
        InvalidCall = 5,
        Overflow = 6,
        OutOfMemory = 7,
        InternalError = 51,
        BadFileName = 52,
        FileNotFound = 53,
        BadFileMode = 54,
        FileAlreadyOpen = 55,
        DiskFull = 57,
        FileExists = 58,
        DeviceUnavailable = 68,
        DiskNotReady = 71,
        AccessDenied = 75,
        PathNotFound = 76,
        ComponentNotCreated = 429,
        DuplicateKey = 457,
        InvalidPicture = 481,
        InvalidFileNameChosen = 20477,
        DialogCancelled = 32755,
        DatabaseNotOpen = 60001,
        DeviceError = 70001,
        DatabaseError = 70002,
        DatabaseLocked = 70003,
        DatabaseDamaged = 70004,
    };

    // An empty source means the running program or library (its title heads the message box).
    explicit Failure(int number, QString description = {}, QString source = {});

    // The failure that errno (or SQLite's system errno) tells, with the file it is about.
    static Failure fromErrno(int error, const QString& path);

    int number() const { return m_number; }
    const QString& description() const { return m_description; }
    const QString& source() const { return m_source; }
    const char* what() const noexcept override;

private:
    int m_number;
    QString m_description;
    QString m_source;
    QByteArray m_utf8;
};

// Runs a step whose failure must not stop what follows; tells whether it succeeded.
template <typename Step>
bool attempt(Step&& step) noexcept {
    try {
        std::forward<Step>(step)();
        return true;
    } catch (...) {
        return false;
    }
}

// The same for a step with a result: the fallback stands in when it fails.
template <typename Result, typename Step>
Result attemptOr(Result fallback, Step&& step) noexcept {
    try {
        return std::forward<Step>(step)();
    } catch (...) {
        return fallback;
    }
}
