/*
 * Finds the words for a failure and shows them. MessageFor looks for a wording by number and form
 * and falls back on the failure's own description; ShowErrorMessage displays the result. In a
 * catch block, CurrentFailure first turns whatever was thrown into a Failure. The form that
 * SetForm stores holds for the whole program and is Main until it is set.
 */
#include "basErrTrap.h"

#include "Messages.h"
#include "PointerHourglass.h"

#include <cerrno>
#include <new>

namespace {

using basErrTrap::Form;

// One bit for each form: Main is 1, Viewer 2 and Label 4, so a wording for Main and Viewer has 3.
constexpr int in(Form form) {
    return 1 << int(form);
}

constexpr int everywhere = in(Form::Main) | in(Form::Viewer) | in(Form::Label);

struct Wording {
    int number;
    int forms;
    const char* text; // %1 is the failure's own description
};

// The first entry that fits both number and form is taken. A number can therefore stand here twice
// with different forms, as DiskFull does; overlapping forms would hide the later entry.
constexpr Wording wordings[] = {
    {Failure::Overflow, in(Form::Label), "入力データが不正です。計算は正しく行われませんでした。"},
    {Failure::OutOfMemory, everywhere,
     "メモリが不足しています。\n他のウインドウを閉じてもう一度実行してください。"},
    {Failure::BadFileName, everywhere, "ファイル名が正しくありません。"},
    {64, everywhere, "ファイル名が正しくありません。"},
    {Failure::FileNotFound, everywhere, "ファイルが見つかりません。"},
    {Failure::BadFileMode, everywhere, "このアクセスモードではファイルを開けません。"},
    {Failure::FileAlreadyOpen, everywhere, "ファイルは既に開いています。"},
    {Failure::DiskFull, in(Form::Main), "ディスクがいっぱいです。ディスクの空き容量を確認して下さい。"},
    {Failure::DiskFull, in(Form::Viewer) | in(Form::Label), "ディスクがいっぱいです。"},
    {Failure::DeviceUnavailable, everywhere, "デバイスが準備されていません。"},
    {Failure::DiskNotReady, everywhere, "ディスクが準備されていません。"},
    {Failure::AccessDenied, in(Form::Main) | in(Form::Viewer),
     "指定されたファイルを上書きできません。\n他のアプリケーションで使われているか、読み取り専用です。"},
    {Failure::PathNotFound, everywhere, "指定されたパスが存在しません。"},
    {Failure::ComponentNotCreated, in(Form::Main),
     "アプリケーションが破損しているか、インストールが正しくおこなわれていません。\n"
     "アプリケーションの再インストールをおこなって下さい。"},
    {Failure::InvalidFileNameChosen, everywhere, "%1\nファイル名、ディレクトリが正しいか確認して下さい。"},
};

// The main program repairs jobs.
QString adviceFor(const Failure& failure, Form form) {
    const QString& file = failure.description();
    // The description of a damaged database must end with the file's path, or the file type isn't
    // recognised.
    if (form != Form::Main || failure.number() != Failure::DatabaseDamaged) return {};
    if (!file.endsWith(u".lxg", Qt::CaseInsensitive) && !file.endsWith(u".dt", Qt::CaseInsensitive))
        return {};
    return "\n\n[ツール] メニューの [データの最適化/修復] をおこなってください。";
}

Form programForm = Form::Main;

} // namespace

namespace basErrTrap {

QString MessageFor(const Failure& failure, Form form) {
    // Whoever misses a library names its file.
    if (failure.number() == Failure::ComponentNotCreated && !failure.description().isEmpty())
        return failure.description();
    const QString& description = failure.description();
    for (const Wording& wording : wordings) {
        if (wording.number != failure.number() || !(wording.forms & in(form))) continue;
        // A wording without %1 drops the description, apart from the file that may be appended
        // below.
        const QString text = QString::fromUtf8(wording.text).replace(QStringLiteral("%1"), description);
        // The last line of a description names the file that it is about.
        const QString file = description.section(u'\n', -1);
        // A last line counts as a file only when it starts with a slash. For FileNotFound with
        // "/home/a.lxg" the path follows the message on its own line; where %1 has already brought
        // it in, it isn't repeated.
        return file.startsWith(u'/') && !text.contains(file) ? text + u'\n' + file : text;
    }
    return description + adviceFor(failure, form);
}

void SetForm(Form form) {
    programForm = form;
}

Form GetForm() {
    return programForm;
}

void ShowErrorMessage(const Failure& failure, Form form) {
    // Number 0 and a cancelled dialog give no message. The Label form still sets the pointer back
    // then, while the others leave it as it is.
    if (failure.number() != 0 && failure.number() != Failure::DialogCancelled) {
        QString text = MessageFor(failure, form);
        if (form == Form::Main) text += QStringLiteral(" (#%1)").arg(failure.number());
        attempt([&] { Messages::warn(nullptr, text, failure.source()); });
    } else if (form != Form::Label) {
        return;
    }
    ScreenPointer::set({});
}

void ShowErrorMessage(Form form) {
    // Outside of a catch block there is no exception, and CurrentFailure would end the program.
    if (std::current_exception()) ShowErrorMessage(CurrentFailure(), form);
}

Failure CurrentFailure() {
    try {
        // Throws the handled exception again to learn its type, so one must be active. bad_alloc
        // is caught before std::exception, from which it derives.
        throw;
    } catch (const Failure& failure) {
        return failure;
    } catch (const std::bad_alloc&) {
        return Failure::fromErrno(ENOMEM, {});
    } catch (const std::exception& error) {
        return Failure(Failure::InternalError, QString::fromUtf8(error.what()));
    } catch (...) {
        return Failure(Failure::InternalError, QStringLiteral("内部エラーが発生しました。"));
    }
}

} // namespace basErrTrap
