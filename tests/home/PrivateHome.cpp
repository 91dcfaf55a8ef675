// Linked into every test program: gives it a home folder of its own, so that no test sees the user's
// settings or those of another test, and a screen that is not the user's unless one is asked for. Programs
// that a test starts share its home.
#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <memory>
#include <utility>

namespace {

struct PrivateHome {
    std::unique_ptr<QTemporaryDir> made;

    PrivateHome() {
        if (qEnvironmentVariableIsSet("LUMIDEX_TEST_HOME")) return;
        made = std::make_unique<QTemporaryDir>();
        const QTemporaryDir& folder = *made;
        qputenv("LUMIDEX_TEST_HOME", folder.path().toLocal8Bit());
        qputenv("HOME", folder.path().toLocal8Bit());
        QDir().mkpath(folder.filePath("Documents")); // else new jobs lie in the install folder
        const std::pair<const char*, const char*> places[] = {
            {"XDG_CONFIG_HOME", ".config"},    {"XDG_CONFIG_DIRS", "etc"},
            {"XDG_DATA_HOME", ".local/share"}, {"XDG_STATE_HOME", ".local/state"},
            {"XDG_CACHE_HOME", ".cache"},      {"XDG_RUNTIME_DIR", "run"}};
        for (const auto& [variable, place] : places) {
            const QString path = folder.filePath(place);
            QDir().mkpath(path);
            QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
            qputenv(variable, path.toLocal8Bit());
        }
        if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
        if (!qEnvironmentVariableIsSet("LC_ALL")) qputenv("LC_ALL", "C.UTF-8");
    }
} privateHome;

} // namespace
