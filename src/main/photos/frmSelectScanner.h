// With which scanner and how a sheet is read. Devices bring no window of their own.
#pragma once

#include "Scanners.h"

#include <QDialog>

#include <functional>
#include <memory>

class QComboBox;
class QPushButton;

class frmSelectScanner : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectScanner(const QList<Scanners::Device>& devices, QWidget* owner = nullptr);

    Scanner* scanner() const { return m_scanner.get(); } // the chosen one, open
    Scanner::Settings settings() const;

    // Runs a step that may take seconds on another thread; windows are painted meanwhile. Throws what it
    // throws.
    static void await(const std::function<void()>& step);

private:
    void openDevice();

    const QList<Scanners::Device> m_devices;
    std::unique_ptr<Scanner> m_scanner;
    QComboBox* m_device;
    QComboBox* m_source;
    QComboBox* m_mode;
    QComboBox* m_resolution;
    QPushButton* m_read;
};
