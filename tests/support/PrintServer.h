// A CUPS server of the test's own, with one printer: A3, A4, B4, B5, a disc, a wide label, others made to
// measure from an inch to A3, four trays, both sides. It keeps each job as a file. It needs no administrator,
// and the machine's own printers stay out of sight.
//
//   PrintServer server;
//   QVERIFY2(server.fault().isEmpty(), qPrintable(server.fault()));
#pragma once

#include <QProcess>
#include <QStringList>
#include <QTemporaryDir>

class PrintServer {
public:
    PrintServer();
    ~PrintServer();
    PrintServer(const PrintServer&) = delete;
    PrintServer& operator=(const PrintServer&) = delete;

    static QString printer() { return QStringLiteral("Office"); }
    const QString& fault() const { return m_fault; } // why there is none; empty when there is

    // Waits until all jobs have arrived. Their PDFs in order, as the printer got them.
    QStringList takeJobs();
    static QString optionsOf(const QString& job); // paper, tray ..., as the printer got them
    void refuse(bool refuses);                    // the queue takes no more jobs
    void printBothSides();                        // unless a job wants something else
    // Another one, of which the server knows nothing but the name until it is described.
    void find(const QString& name);
    void describe(const QString& name);
    void stop();

private:
    void write(const QString& name, const QString& text, bool isProgram = false);
    QString run(const QString& program, const QStringList& arguments);

    QTemporaryDir m_place;
    QProcess m_server;
    QString m_fault;
    int m_port = 0;
};
