#include "support/screen_test.h"
#include "ui/kit/layout.h"
#include "ui/shared/picking.h"
#include "ui/shop/logo_picker.h"

#include <QFile>
#include <QImage>

class LogoTest : public ScreenTest {
protected:
    ~LogoTest() override { askForFiles = asked; }
    // The next file that is chosen; an empty picture is no picture.
    void offer(const QString& name, QSize size) {
        const QString path = shop.path(name);
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::blue);
        if (size.isEmpty() || !image.save(path, name.toLower().endsWith("png") ? "PNG" : "JPG")) {
            QFile file(path);
            EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write("no picture") > 0);
        }
        askForFiles = [path](FileQuestion) -> Task<QStringList> { co_return QStringList(path); };
    }
    const std::function<Task<QStringList>(FileQuestion)> asked = askForFiles;
};

TEST_F(LogoTest, aLogoIsChosenReplacedAndRemoved) {
    User& user = open(column({logoPicker()}).padding(20));
    EXPECT_TRUE(user.sees("No logo"));
    offer("Wide.PNG", {1000, 100});
    user.click("Choose logo");
    user.waitToSee("Change logo");
    EXPECT_EQ(shop->settings.logoAspect, 10);
    EXPECT_TRUE(shop->settings.logoFile.endsWith(".png"));

    const QString first = *shop->logo();
    offer("broken.png", {});
    user.click("Change logo");
    user.waitToSee("This image could not be read. Use a PNG or JPG file.");
    EXPECT_EQ(shop->logo(), first);

    offer("square.jpeg", {50, 50});
    user.click("Change logo");
    user.waitFor([&] { return shop->settings.logoFile.endsWith(".jpg"); });
    user.waitFor([&] { return !QFile::exists(first); }); // once the change is saved
    user.click("Remove");
    user.waitToSee("No logo");
    EXPECT_FALSE(user.find("Remove"));
}
