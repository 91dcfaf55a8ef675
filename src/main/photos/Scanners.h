// Scanners of the desktop. Devices take their time for everything: call nothing here on a window's thread,
// save cancel. One thread at a time.
#pragma once

#include <QImage>
#include <QStringList>

#include <atomic>
#include <functional>

class Scanners {
public:
    Scanners();
    ~Scanners();
    Scanners(const Scanners&) = delete;
    Scanners& operator=(const Scanners&) = delete;

    struct Device {
        QString name; // by which it is opened
        QString title;
    };
    QList<Device> find() const;
};

class Scanner {
public:
    explicit Scanner(const QString& name); // throws, like all below
    ~Scanner();
    Scanner(const Scanner&) = delete;
    Scanner& operator=(const Scanner&) = delete;

    // What the device offers, by its own names; empty where it has no choice.
    struct Choices {
        QStringList sources, modes;
        QList<int> resolutions; // dots an inch
    };
    Choices choices() const;
    struct Settings {
        QString source, mode;
        int resolution = 300;
    };
    static bool isFeeder(const QString& source);

    // Calls "arrived" for each sheet: all that lie in a feeder, or the one on the glass. What came before a
    // failure stays valid.
    void scan(const Settings& settings, const std::function<void(const QImage&)>& arrived);
    void cancel(); // from any thread

private:
    int option(const char* name) const; // 0: it has none
    void set(const char* name, const QString& value);
    void set(const char* name, int value);
    void widenTo(const char* edge, double place, int resolution);
    void makeRoomForA4(int resolution);
    QImage readSheet();

    void* m_handle = nullptr;
    std::atomic<bool> m_isCancelled = false;
};
