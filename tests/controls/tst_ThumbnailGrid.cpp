// The thumbnail grid by mouse and keys, and how it comes by its pictures.
#include "PictureLoader.h"
#include "ThumbnailGrid.h"

#include <QGuiApplication>
#include <QScrollBar>
#include <QSemaphore>
#include <QSignalSpy>
#include <QStyle>
#include <QTemporaryDir>
#include <QTest>

#include <atomic>

// Tests of the grid call make() first and use the shared pointer; those of PictureLoader alone
// make a loader of their own and leave the pointer null.
class tst_ThumbnailGrid : public QObject {
    Q_OBJECT

    std::unique_ptr<ThumbnailGrid> grid;

    // Ids begin at 100; four columns and three rows are in view.
    void make(int count) {
        grid = std::make_unique<ThumbnailGrid>();
        const int bar = grid->style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, grid.get());
        const int frame = 2 * grid->frameWidth();
        grid->setCellSize({100, 100});
        // Scroll bar and frame are added on top, so 400 x 300 remain for the cells, whether or not
        // the bar is shown.
        grid->resize(400 + bar + frame, 300 + frame);
        QList<qint64> ids;
        for (int i = 0; i < count; ++i)
            ids << 100 + i;
        grid->setItems(ids);
        grid->show();
        QVERIFY(QTest::qWaitForWindowExposed(grid.get()));
    }

    using Ids = QList<qint64>;
    void click(int index, Qt::KeyboardModifiers modifiers = {}) {
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, modifiers, grid->itemRect(index).center());
    }
    void key(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(grid.get(), key, modifiers);
    }
    void drag(QPoint from, QPoint to) {
        QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, from);
        // Built by hand so that it says itself that the left button is held. One move covers the
        // whole way.
        QMouseEvent move(QEvent::MouseMove, to, grid->viewport()->mapToGlobal(to), Qt::NoButton,
                         Qt::LeftButton, {});
        QApplication::sendEvent(grid->viewport(), &move);
        QTest::mouseRelease(grid->viewport(), Qt::LeftButton, {}, to);
    }

private slots:
    // Runs after a failed test, too, so no grid is left over for the next one.
    void cleanup() { grid.reset(); }

    // Phones call all photos of a day alike but for the end.
    void tellsLongCaptionsApart() {
        make(2);
        grid->setCaptionLines(1);
        grid->setLabelSource([](int index) {
            return ThumbnailGrid::Label{.caption = {QString("IMG_20261231_101500_%1").arg(index)}};
        });
        // Neither item has a picture or is selected, so the two cells can differ only in the last
        // character of the caption. A caption cut off at its end would look the same in both.
        const auto look = [&](int index) { return grid->viewport()->grab(grid->itemRect(index)).toImage(); };
        QVERIFY(look(0) != look(1));
    }

    void flowsInRows() {
        make(10);
        QCOMPARE(grid->columnCount(), 4);
        QCOMPARE(grid->rowCount(), 3);
        // Item 5 is in row 5 / 4 = 1 and column 5 % 4 = 1.
        QCOMPARE(grid->itemRect(5), QRect(100, 100, 100, 100));
        QCOMPARE(grid->itemAt({150, 150}), 5);
        // Row 2, column 3 would be item 11, but the last one is 9.
        QCOMPARE(grid->itemAt({350, 250}), -1); // beside the last one
        grid->setCellSize({1000, 100});
        // A cell wider than the view still gets a column; with none, no row could be worked out.
        QCOMPARE(grid->columnCount(), 1);
    }

    void selectsByMouseInOrder() {
        make(10);
        click(5);
        click(2, Qt::ControlModifier);
        click(7, Qt::ControlModifier);
        // The order is that of the clicks, not that of the items.
        QCOMPARE(grid->selection(), (Ids{105, 102, 107}));
        click(2, Qt::ControlModifier);
        QCOMPARE(grid->selection(), (Ids{105, 107}));
        click(4);
        click(6, Qt::ShiftModifier);
        // Shift selects from the last plain click, 4, to 6, and replaces what was selected.
        QCOMPARE(grid->selection(), (Ids{104, 105, 106}));
        click(8);
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, Qt::ShiftModifier,
                          {350, 250}); // behind the last one
        // The empty place counts as the end, so the range goes from 8 to the last item, 9.
        QCOMPARE(grid->selection(), (Ids{108, 109}));
        click(4);
        click(6, Qt::ShiftModifier);
        click(5); // one of several: the release leaves it alone
        QCOMPARE(grid->selection(), (Ids{105}));
        // The band covers columns 2 and 3 of rows 1 and 2, that is 6, 7, 10 and 11, of which the
        // last two don't exist. It has to begin on an empty place, since a drag that begins on an
        // item takes the item along.
        drag({398, 298}, {250, 150}); // a rubber band from the empty corner
        QCOMPARE(grid->selection(), (Ids{106, 107}));
    }

    void selectsByKeys() {
        make(10);
        // Nothing is current yet, so the first arrow key goes to the first item instead of past
        // it.
        key(Qt::Key_Right);
        QCOMPARE(grid->selection(), Ids{100});
        key(Qt::Key_Down);
        key(Qt::Key_Right, Qt::ShiftModifier);
        key(Qt::Key_Down, Qt::ShiftModifier);
        // Down went to 4, which stays the fixed end; Shift moves the other end to 5 and then a row
        // further to 9.
        QCOMPARE(grid->selection(), (Ids{104, 105, 106, 107, 108, 109}));
        // With Ctrl, Home moves only the current item and leaves the selection alone. Space then
        // adds that item at the end: 6 + 1 = 7.
        key(Qt::Key_Home, Qt::ControlModifier);
        key(Qt::Key_Space, Qt::ControlModifier);
        QCOMPARE(grid->selection().last(), 100);
        QCOMPARE(grid->selection().size(), 7);
        key(Qt::Key_A, Qt::ControlModifier);
        QCOMPARE(grid->selection().size(), 10);
        QSignalSpy activated(grid.get(), &ThumbnailGrid::activated);
        key(Qt::Key_Return);
        // Selecting all hasn't moved the current item, so Return opens index 0. value() gives an
        // invalid variant if no signal came, so the comparison fails without a crash.
        QCOMPARE(activated.value(0).value(0).toInt(), 0);
    }

    void opensWhatBothClicksHit() {
        make(10);
        QSignalSpy activated(grid.get(), &ThumbnailGrid::activated);
        const QPointF position = grid->itemRect(2).center();
        // Sent by hand because QTest's clicks would bring a press on the item along, and here
        // there must be none before it.
        QMouseEvent second(QEvent::MouseButtonDblClick, position, grid->viewport()->mapToGlobal(position),
                           Qt::LeftButton, Qt::LeftButton, {});
        QApplication::sendEvent(grid->viewport(), &second); // the first one closed a dialog over the grid
        QCOMPARE(activated.size(), 0);
        click(2);
        QApplication::sendEvent(grid->viewport(), &second);
        QCOMPARE(activated.size(), 1);
    }

    void keepsTheSelectionWhenItemsChange() {
        make(10);
        grid->setSelection({107, 103, 103, 999});
        // An id given twice is kept once, an unknown one is dropped, and the order stays as given.
        QCOMPARE(grid->selection(), (Ids{107, 103}));
        grid->setItems({105, 103, 101});
        // The selection goes by id: 103 moves from index 3 to 1 and stays selected, while 107 is
        // gone.
        QCOMPARE(grid->selection(), Ids{103});
        QCOMPARE(grid->indexOf(103), 1);
    }

    // Photos are sorted out one after the other: the keyboard goes on where the last one was.
    void goesOnWhereAnItemWent() {
        make(10);
        click(5);
        grid->setItems({100, 101, 102, 103, 104, 106, 107, 108, 109});
        QCOMPARE(grid->selection(), Ids());
        // The place of 105, index 5, is remembered although nothing is selected. 106 has moved up
        // into it, so the first key selects 106 and doesn't skip to 107.
        key(Qt::Key_Right);
        QCOMPARE(grid->selection(), Ids{106});
        key(Qt::Key_Right);
        QCOMPARE(grid->selection(), Ids{107});
        // Index 6 was current and only two items are left, so the place falls back to the last
        // one, 101.
        grid->setItems({100, 101});
        key(Qt::Key_Return);
        QCOMPARE(grid->selection(), Ids{101});
    }

    void whatFillsTheViewIsSelected() {
        make(5);
        grid->setOneAtATime(true);
        grid->setCellSize(grid->maximumViewportSize());
        click(2);
        grid->setItems({100, 101, 103, 104});
        // 102 filled the view and is gone. 103 takes its place and is selected without a click, so
        // that the selection is what the user sees.
        QCOMPARE(grid->selection(), Ids{103});
        grid->setItems({103, 104}); // what lay before it goes, too
        QCOMPARE(grid->selection(), Ids{103});
        // 103 went from index 2 to 0, and the view has to scroll along, or it would show something
        // other than the selection.
        QCOMPARE(grid->firstVisible(), 0);
    }

    void dropsBesideAnItem() {
        make(10);
        grid->setAcceptDrops(true);
        connect(grid.get(), &ThumbnailGrid::dragOver, [](ThumbnailGrid::Drop& drop) {
            // Without an action the drop is refused. The index is -1 where there is no item.
            if (drop.index >= 0) drop.action = Qt::MoveAction;
            drop.mark = ThumbnailGrid::DropMark::Before;
        });
        QList<int> drops;
        connect(grid.get(), &ThumbnailGrid::dropped,
                [&](const ThumbnailGrid::Drop& drop) { drops << drop.index; });
        QMimeData data;
        // Only ten items exist, but itemRect() gives the place of an eleventh and beyond as well:
        // 11 lies in row 2, column 3, in the empty corner. That drop must not be told.
        for (int index : {3, 11}) {
            const QPoint place = grid->itemRect(index).center();
            QDragEnterEvent enter(place, Qt::MoveAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(grid->viewport(), &enter);
            QDropEvent event(place, Qt::MoveAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(grid->viewport(), &event);
        }
        QCOMPARE(drops, QList<int>{3});
    }

    // A question about them would hear no keys before.
    void ownDropsComeAfterTheDrag() {
        // Offscreen every drag ends at once: this desktop lets go while it begins.
        struct Desktop : QObject {
            ThumbnailGrid& grid;
            QStringList told;
            explicit Desktop(ThumbnailGrid& view) : grid(view) { grid.installEventFilter(this); }
            bool eventFilter(QObject*, QEvent* event) override {
                // A QDrag is a child of the widget it starts from, so this event comes while the
                // drag is being made, before it runs.
                if (event->type() != QEvent::ChildAdded) return false;
                // It's gone when this function returns, but the handler of dropped reads the text
                // later. So the grid can't simply pass this pointer on.
                QMimeData data; // ends with the drag
                data.setText("photo");
                const QPoint place = grid.itemRect(3).center();
                QDragEnterEvent enter(place, Qt::MoveAction, &data, Qt::LeftButton, {});
                QApplication::sendEvent(grid.viewport(), &enter);
                QDropEvent drop(place, Qt::MoveAction, &data, Qt::LeftButton, {});
                QApplication::sendEvent(grid.viewport(), &drop);
                // Noted right after the drop was delivered: if the grid told of it at once,
                // "photo3" would stand before this in the list.
                told << "let go";
                return false;
            }
        };
        make(10);
        grid->setAcceptDrops(true);
        Desktop desktop(*grid);
        connect(grid.get(), &ThumbnailGrid::dragStarting, [](QMimeData* data) { data->setText("photo"); });
        connect(grid.get(), &ThumbnailGrid::dragOver, [](ThumbnailGrid::Drop& drop) {
            if (drop.own) drop.action = Qt::MoveAction;
        });
        connect(grid.get(), &ThumbnailGrid::dropped, [&](const ThumbnailGrid::Drop& drop) {
            desktop.told << drop.data->text() + QString::number(drop.index);
        });
        connect(grid.get(), &ThumbnailGrid::dragEnded, [&] { desktop.told << "ended"; });
        click(0);
        // Stays within item 0, but goes far enough for a drag and not a click.
        drag({50, 50}, {90, 90});
        // The drop is told after the desktop has let go and still before dragEnded, so whoever
        // cleans up at the end has already seen the drop.
        QCOMPARE(desktop.told, QStringList({"let go", "photo3", "ended"}));
    }

    // Pictures in view come first, in reading order, and memory stays bounded.
    void asksForWhatIsInView() {
        make(1000);
        Ids asked;
        grid->pictures()->setBudget(1 << 20);
        // Called in the thread of the test, so a plain list will do; the returned work makes the
        // picture elsewhere.
        grid->pictures()->setSource([&](qint64 id, QSize size) -> PictureLoader::Work {
            asked << id;
            return [size] { return QImage(size, QImage::Format_RGB32); };
        });
        // The items were there before the source, so the grid has to ask again.
        grid->refresh();
        QTRY_VERIFY(!grid->pictures()->picture(111).isNull());
        QCOMPARE(asked.mid(0, 12), grid->items().mid(0, 12));
        // 12 in view and 12 of the following page, but none of the other 976.
        QTRY_COMPARE(asked.size(), 24); // and the next page
        asked.clear();
        grid->ensureVisible(999);
        QTRY_VERIFY(!grid->pictures()->picture(1099).isNull());
        // 1000 items make 250 rows, so the last three rows begin with item 247 * 4 = 988.
        QCOMPARE(asked.mid(0, 12), grid->items().mid(988));

        // Goes on by three rows, one full view, and waits for the last picture in it, so that
        // every page really is made and not just scrolled past.
        for (int y = 0; y < grid->verticalScrollBar()->maximum(); y += 300) {
            grid->verticalScrollBar()->setValue(y);
            QTRY_VERIFY(!grid->pictures()->picture(grid->items()[grid->lastVisible()]).isNull());
        }
        int kept = 0;
        for (qint64 id : grid->items())
            kept += !grid->pictures()->picture(id).isNull();
        // A picture that fills its cell takes 100 * 100 * 4 = 40,000 bytes, so about 26 go into 1
        // << 20 bytes. 60 leaves some room, yet is far from the 1000 that would pile up without a
        // limit.
        QVERIFY2(kept <= 60, qPrintable(QString::number(kept)));
    }

    // A photo's file may only be touched when nobody reads it any more; then it is read anew.
    void forgettingWaitsForWorkUnderWay() {
        PictureLoader loader;
        // Changed by the working thread and read by the test, hence atomic.
        std::atomic<int> reading = 0, read = 0;
        QSemaphore begun;
        loader.setSource([&](qint64, QSize size) -> PictureLoader::Work {
            return [&, size] {
                ++reading;
                begun.release();
                QThread::msleep(50);
                --reading;
                ++read;
                return QImage(size, QImage::Format_RGB32);
            };
        });
        QSignalSpy ready(&loader, &PictureLoader::ready);
        loader.want({1}, {10, 10});
        // acquire() blocks this thread without handling events, so whatever want() has left to the
        // event loop must run before it.
        QCoreApplication::processEvents();
        begun.acquire();
        loader.forget(1);
        // The work sleeps for 50 ms after it has begun, so this is 0 only if forget() waited for
        // its end.
        QCOMPARE(reading.load(), 0);
        // Time for the finished result to arrive. It belongs to a forgotten photo: no picture may
        // appear and ready may not be emitted.
        QTest::qWait(20);
        QVERIFY(loader.picture(1).isNull());
        QCOMPARE(ready.size(), 0);
        loader.want({1}, {10, 10});
        QTRY_VERIFY(!loader.picture(1).isNull());
        QCOMPARE(read.load(), 2);
    }

    // All in view have something to show before the first picture is made; what comes late changes nothing.
    void showsPreviewsFirst() {
        PictureLoader loader;
        // These decide when work may finish, so the order doesn't depend on how fast the threads
        // are.
        QSemaphore mayMake, mayPreview;
        const auto makes = [](QSemaphore& permit, Qt::GlobalColor color) {
            return [&permit, color](qint64 id, QSize size) -> PictureLoader::Work {
                return [&permit, color, id, size] {
                    // The red pictures all wait for a permit. Of the blue previews only that of 3
                    // does, so that it can be made to come late.
                    if (color == Qt::red || id == 3) permit.acquire();
                    QImage image(size, QImage::Format_RGB32);
                    image.fill(color);
                    return image;
                };
            };
        };
        loader.setSource(makes(mayMake, Qt::red));
        loader.setPreviews(makes(mayPreview, Qt::blue));
        const auto color = [&](qint64 id) {
            const QPixmap picture = loader.picture(id);
            return picture.isNull() ? QColor() : picture.toImage().pixelColor(0, 0);
        };
        // 1 to 3 are in view; 4 is only wanted in advance, but gets its picture as well.
        loader.want({1, 2, 3}, {10, 10}, 1, {4});
        QTRY_COMPARE(color(1), QColor(Qt::blue));
        QTRY_COMPARE(color(2), QColor(Qt::blue));
        if (QThread::idealThreadCount() < 3) mayPreview.release(); // one thread works, nothing comes late
        // One permit for each of the four pictures. 3 turns red although its preview may still be
        // held back.
        mayMake.release(4);
        for (const qint64 id : {1, 2, 3, 4})
            QTRY_COMPARE(color(id), QColor(Qt::red));
        // Now the preview of 3 ends after its picture and must not replace it.
        mayPreview.release();
        QTest::qWait(20);
        QCOMPARE(color(3), QColor(Qt::red));
    }

    void triesAnUnreadableFileOnce() {
        PictureLoader loader;
        int asked = 0;
        loader.setSource([&](qint64 id, QSize) -> PictureLoader::Work {
            ++asked;
            // No work at all for 1, work that throws in its thread for 2: both count as a failure
            // to be remembered.
            if (id == 1) return {};
            return []() -> QImage { throw std::runtime_error("unreadable"); };
        });
        for (int i = 0; i < 3; ++i) {
            loader.want({1, 2}, {10, 10});
            QTest::qWait(20);
        }
        // Asked once for each id, although each was wanted three times. Otherwise every repaint
        // would try the broken files again.
        QCOMPARE(asked, 2);
    }

    // The user has retouched one of two photos in another program, and comes back.
    void readsAnewWhatWasWritten() {
        const QTemporaryDir folder;
        const auto path = [&](qint64 id) { return folder.filePath(QString::number(id) + ".png"); };
        const auto paint = [&](qint64 id, Qt::GlobalColor color) {
            QImage image(10, 10, QImage::Format_RGB32);
            image.fill(color);
            return image.save(path(id));
        };
        QVERIFY(paint(1, Qt::red) && paint(2, Qt::red));
        PictureLoader loader;
        // Tells the loader which file belongs to an id, so that it can notice when one has
        // changed.
        loader.setFiles(path);
        std::atomic<int> read = 0;
        loader.setSource([&](qint64 id, QSize) -> PictureLoader::Work {
            // The path is worked out here, in the asking thread; the work takes only its copy
            // along.
            return [&read, file = path(id)] { return ++read, QImage(file); };
        });
        const auto color = [&](qint64 id) { return loader.picture(id).toImage().pixelColor(0, 0); };
        loader.want({1, 2}, {10, 10});
        QTRY_COMPARE(read.load(), 2);
        QTRY_COMPARE(color(2), QColor(Qt::red));
        // Lets the clock go on, so that the new file has a later time than the one that was read.
        QTest::qWait(5);
        QVERIFY(paint(2, Qt::green));
        // Stands for the user's return, when the loader looks at the files again. The test itself
        // wants nothing anew.
        emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
        QTRY_COMPARE(color(2), QColor(Qt::green));
        QCOMPARE(color(1), QColor(Qt::red));
        // Two at first and one for the changed file: photo 1 was not read again.
        QCOMPARE(read.load(), 3);
    }
};

QTEST_MAIN(tst_ThumbnailGrid)
#include "tst_ThumbnailGrid.moc"
