#include "data/archive.h"
#include "data/media_name.h"
#include "data/store.h"
#include "util/files.h"

#include <QFile>

QString AppStore::mediaDir() const { return home + "/media"; }

QString AppStore::mediaFile(const QString& name) const {
    return mediaDir() + '/' + (isSafeMediaName(name) ? name : "_invalid_name");
}

Task<QString> AppStore::saveMedia(QByteArray bytes, QString prefix, QString extension) {
    refuseWhenReadOnly();
    // A backup that holds a larger one can't be restored.
    if (bytes.size() > largestBackupEntry)
        throw Refusal(tr("This file is too large. At most 512 MB can be kept."));
    const QString name = newMediaName(prefix, extension);
    const auto write = [folder = mediaDir(), path = mediaFile(name), bytes] {
        makeSubfolder(folder);
        writeFile(path, bytes);
    };
    co_await background.run(write);
    co_return name;
}

void AppStore::deleteMedia(const QStringList& names) {
    (editing ? editing->media : leavingMedia) += names; // an edit may still fail
}

void AppStore::removeUnusedMedia() {
    if (backupsRunning || unusedMedia.isEmpty()) return; // a backup that is being written lists them
    const QSet<QString> named = mediaNamedIn(*this); // a backup that was restored may have brought one back
    for (const QString& name : std::exchange(unusedMedia, {}))
        if (!named.contains(name)) QFile::remove(mediaFile(name));
}

void AppStore::discard(const QString& media) {
    unusedMedia << media;
    removeUnusedMedia();
}

Task<> AppStore::setLogo(QByteArray image, QString extension, double aspect) {
    const QString name = co_await saveMedia(image, "logo", extension);
    const Edit edit(*this);
    const QString before = std::exchange(settings.logoFile, name);
    settings.logoAspect = aspect > 0 ? aspect : 1;
    if (!before.isEmpty()) deleteMedia({before});
    log(tr("Logo for documents changed"));
}

void AppStore::removeLogo() {
    const Edit edit(*this);
    if (settings.logoFile.isEmpty()) return;
    deleteMedia({std::exchange(settings.logoFile, QString())});
    log(tr("Logo for documents removed"));
}

std::optional<QString> AppStore::logo() const {
    if (settings.logoFile.isEmpty()) return {};
    return mediaFile(settings.logoFile);
}

Task<> AppStore::addPhoto(Ref<Job> job, QByteArray image, QString extension, QString caption) {
    const QString name = co_await saveMedia(image, job->id, extension);
    if (!stored(job)) co_return discard(name); // deleted meanwhile
    const Edit edit(*this);
    Job& own = change(job);
    own.photos.append({.file = name, .caption = caption});
    touch(own);
}

void AppStore::removePhoto(Ref<Job> job, const JobPhoto& photo) {
    const Edit edit(*this);
    const QString file = photo.file;
    Job& own = change(job);
    own.photos.removeIf([&](const JobPhoto& own) { return own.file == file; });
    deleteMedia({file});
    touch(own);
}

Task<> AppStore::setSignature(Ref<Job> job, QByteArray png, bool collection) {
    const QString name = co_await saveMedia(png, job->id + "_sig", "png");
    if (!stored(job)) co_return discard(name); // deleted meanwhile
    const Edit edit(*this);
    Job& own = change(job);
    auto& signature = collection ? own.collectionSignature : own.intakeSignature;
    auto& signedAt = collection ? own.collectionSignedAt : own.intakeSignedAt;
    if (signature) deleteMedia({*signature});
    signature = name;
    signedAt = Time::now();
    systemNote(own, collection ? tr("Customer signed for collection") : tr("Customer signed for check-in"));
    touch(own);
}
