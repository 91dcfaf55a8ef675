/*
 * Lets the user choose a scanner and how it reads, from lists that the device itself supplies.
 * Each change of device runs openDevice, which drops the old scanner, opens the new one on another
 * thread through await and fills the other lists. The open scanner stays in m_scanner for the
 * caller, and the read button is on only while there is one. The lists show translated names but
 * keep the device's own ones as data, which settings() returns.
 */
#include "frmSelectScanner.h"

#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QEventLoop>
#include <QFormLayout>
#include <QHash>
#include <QPushButton>

#include <algorithm>
#include <chrono>
#include <future>

void frmSelectScanner::await(const std::function<void()>& step) {
    using namespace std::chrono_literals;
    const PointerHourglass hourglass;
    std::future<void> done = std::async(std::launch::async, step);
    QEventLoop loop;
    // Looks every 20 ms whether the step is done and repaints in between. Input from the user
    // waits, so no other device can be chosen while the step still works on the caller's
    // variables.
    while (done.wait_for(20ms) != std::future_status::ready)
        loop.processEvents(QEventLoop::ExcludeUserInputEvents);
    // Hands on an exception from the other thread.
    done.get();
}

// Devices name their ways in English; what isn't known stays as it is.
static QString translated(const QString& name) {
    // Names must match exactly, including upper and lower case, to be translated.
    static const QHash<QString, QString> names{
        {"Flatbed", "原稿台"},
        {"Automatic Document Feeder", "自動給紙"},
        {"ADF", "自動給紙"},
        {"ADF Front", "自動給紙 (表面)"},
        {"ADF Back", "自動給紙 (裏面)"},
        {"ADF Duplex", "自動給紙 (両面)"},
        {"Color", "カラー"},
        {"Gray", "グレースケール"},
        {"Lineart", "白黒"},
        {"Halftone", "白黒 (網点)"},
    };
    return names.value(name, name);
}

frmSelectScanner::frmSelectScanner(const QList<Scanners::Device>& devices, QWidget* owner)
    : QDialog(owner),
      m_devices(devices),
      m_device(new QComboBox),
      m_source(new QComboBox),
      m_mode(new QComboBox),
      m_resolution(new QComboBox) {
    setObjectName("frmSelectScanner");
    setWindowTitle("スキャナの選択");
    for (const Scanners::Device& device : m_devices)
        m_device->addItem(device.title);
    auto* buttons = new QDialogButtonBox;
    m_read = buttons->addButton("読み取り(&R)", QDialogButtonBox::AcceptRole);
    m_read->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->setFieldGrowthPolicy(QFormLayout::AllNonFixedFieldsGrow);
    layout->addRow("機器(&D):", m_device);
    layout->addRow("原稿(&S):", m_source);
    layout->addRow("色(&C):", m_mode);
    layout->addRow("解像度(&P):", m_resolution);
    layout->addRow(buttons);
    setMinimumWidth(380);
    // Connected after the list is filled, because the first entry added changes the current index
    // and would open a device too early. The first opening is therefore called by hand.
    connect(m_device, &QComboBox::currentIndexChanged, this, &frmSelectScanner::openDevice);
    openDevice();
    basMoveForm::CenterForm(this);
}

void frmSelectScanner::openDevice() {
    // The old device is let go before the next is opened, and a failure leaves none open.
    m_scanner.reset();
    Scanner::Choices choices;
    const QString name = m_devices.value(m_device->currentIndex()).name;
    basErrTrap::reported([&] {
        await([&] {
            // Moved into the member only after the choices were read. If either call throws,
            // m_scanner stays empty, the lists are empty and reading is off.
            auto scanner = std::make_unique<Scanner>(name);
            choices = scanner->choices();
            m_scanner = std::move(scanner);
        });
    });
    const auto fill = [](QComboBox* box, const QStringList& names, const QString& usual) {
        box->clear();
        for (const QString& each : names)
            box->addItem(translated(each), each);
        // findData gives -1 for a name the device doesn't offer; the first entry is taken then.
        box->setCurrentIndex(std::max(0, box->findData(usual)));
        box->setEnabled(box->count() > 1);
    };
    fill(m_source, choices.sources, {});
    fill(m_mode, choices.modes, "Color");
    m_resolution->clear();
    for (const int resolution : std::as_const(choices.resolutions))
        m_resolution->addItem(QString("%1 dpi").arg(resolution), resolution);
    // 300 dots an inch show every letter of a drawing.
    const auto enough = std::ranges::lower_bound(choices.resolutions, 300);
    // Takes the lowest resolution of at least 300, which needs an ascending list. Of 150, 200, 600
    // it is index 2, so 600; of 100, 200 the search ends at 2 and is held to 1, so 200. An empty
    // list gives -1, no selection.
    m_resolution->setCurrentIndex(
        int(std::min<qsizetype>(enough - choices.resolutions.begin(), choices.resolutions.size() - 1)));
    m_resolution->setEnabled(m_resolution->count() > 1);
    m_read->setEnabled(m_scanner != nullptr);
}

Scanner::Settings frmSelectScanner::settings() const {
    // Without a selection the number is 0, and 300 is used instead.
    const int resolution = m_resolution->currentData().toInt();
    return {m_source->currentData().toString(), m_mode->currentData().toString(),
            resolution ? resolution : 300};
}
