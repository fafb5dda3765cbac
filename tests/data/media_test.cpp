#include "data/archive.h"
#include "data/media_name.h"
#include "full_disk.h"
#include "support/shop.h"
#include "util/files.h"

#include <gtest/gtest.h>

TEST(Media, OnlyPlainNamesBecomePaths) {
    for (const char* name : {"logo_abc.png", "a", "A-1_b.c"}) EXPECT_TRUE(isSafeMediaName(name)) << name;
    for (const char* name : {"", ".hidden", "../x", "a/b", "a b", "a\\b", "a\n", "ä"})
        EXPECT_FALSE(isSafeMediaName(name)) << name;
    EXPECT_TRUE(isSafeMediaName(QString(160, 'a')));
    EXPECT_FALSE(isSafeMediaName(QString(161, 'a')));
    TestShop shop;
    EXPECT_EQ(shop->mediaFile("../device.id"), shop->mediaDir() + "/_invalid_name");
}

TEST(Media, NewNamesAreAlwaysSafe) {
    struct Case {
        QString prefix, extension, start, end;
    };
    for (const Case& c : {Case{"j1", "JPG", "j1_", ".jpg"},
                          {"j1", "tar.gz", "j1_", ".targz"},
                          {"j1", "elevenchars", "j1_", ".bin"},
                          {"../j", "", "j_", ".bin"},
                          {QString(500, 'x'), "png", "xxx", ".png"}}) {
        const QString name = newMediaName(c.prefix, c.extension);
        EXPECT_TRUE(isSafeMediaName(name) && name.startsWith(c.start) && name.endsWith(c.end))
            << qPrintable(name);
    }
}

TEST(Media, PhotosAndSignaturesComeAndGoWithTheirFiles) {
    TestShop shop;
    const Ref<Job> held = shop->jobs.emplace_back(std::make_shared<Job>());
    shop.replaceRecords();
    finished(shop->addPhoto(held, "picture", "jpg", "Front"));
    finished(shop->setSignature(held, "first", false));
    auto job = shop->stored(held);
    const QString photo = shop->mediaFile(job->photos.at(0).file),
                  first = shop->mediaFile(*job->intakeSignature);
    EXPECT_EQ(readFile(photo), "picture");
    finished(shop->setSignature(held, "second", false));
    job = shop->stored(held);
    finished(shop->flush());
    EXPECT_FALSE(QFile::exists(first));
    EXPECT_EQ(readFile(shop->mediaFile(*job->intakeSignature)), "second");
    shop->removePhoto(held, job->photos[0]);
    EXPECT_TRUE(shop->stored(held)->photos.isEmpty());
    finished(shop->flush());
    EXPECT_FALSE(QFile::exists(photo));
}

TEST(Media, FilesGoOnlyOnceTheirDeletionIsSaved) {
    TestShop shop;
    const Ref<Job> job = shop->createJob("", "", "");
    finished(shop->addPhoto(job, "picture", "jpg"));
    EXPECT_TRUE(finished(shop->flush()));
    const QString photo = shop->mediaFile(shop->stored(job)->photos[0].file);
    {
        const FullDisk full(100);
        EXPECT_TRUE(shop->deleteJob(job));
        EXPECT_FALSE(finished(shop->flush()));
        EXPECT_TRUE(QFile::exists(photo)); // the next start finds the job again
    }
    EXPECT_TRUE(finished(shop->flush()));
    EXPECT_FALSE(QFile::exists(photo));
}

TEST(Media, NothingIsLeftOfAPictureWhoseJobWasDeletedMeanwhile) {
    TestShop shop;
    const Ref<Job> job = shop->createJob("", "", "");
    auto photo = shop->addPhoto(job, "picture", "jpg"), signature = shop->setSignature(job, "png", true);
    shop->deleteJob(job);
    finished(std::move(photo));
    finished(std::move(signature));
    EXPECT_TRUE(QDir(shop->mediaDir()).isEmpty());
}

TEST(Media, WhatNoBackupCouldBringBackIsRefused) {
    TestShop shop;
    const Ref<Job> job = shop->createJob("", "", "");
    const QByteArray film(largestBackupEntry + 1, Qt::Uninitialized);
    EXPECT_THROW(finished(shop->addPhoto(job, film, "mov")), Refusal);
}
