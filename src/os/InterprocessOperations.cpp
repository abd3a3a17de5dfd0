#include "os/InterprocessOperations.h"

#include <boost/make_shared.hpp>

#include <fcntl.h>
#include <semaphore.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>

#include "events/Errors.h"
#include "foundation/Debugger.h"

namespace {

void logSemaphoreException() {
    dbg::info(0) << "Semaphore exception detected" << std::endl;
}

/// Where the C library keeps a semaphore.
std::string getPath(const std::string& name) {
    return "/dev/shm/sem." + name;
}

/// Any user can be the first to put something there: a semaphore that is never free, or one to cut short
/// while we use it. What only root or we may write is safe, since nobody else may remove it either.
bool isSafe(const struct stat& file) {
    return S_ISREG(file.st_mode) && (file.st_uid == 0 || file.st_uid == ::geteuid()) &&
           (file.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

/// Whoever can read a semaphore can wait for it, and take the wake-ups of those who use it.
sem_t* createSemaphore(const std::string& name) {
    return ::sem_open(("/" + name).c_str(), O_CREAT | O_EXCL, 0600, 1);
}

/// A new semaphore changes places with what is there, in one step: nobody can put something else between.
sem_t* replaceBySemaphore(const std::string& name) {
    unsigned int number;  // so that nobody else can take the name first
    if (::getentropy(&number, sizeof number) != 0) return SEM_FAILED;
    const std::string newName = name + "." + std::to_string(number), path = getPath(newName);
    sem_t* const semaphore = createSemaphore(newName);
    if (semaphore == SEM_FAILED) return SEM_FAILED;
    const auto exchange = [&] {
        return ::renameat2(AT_FDCWD, path.c_str(), AT_FDCWD, getPath(name).c_str(), RENAME_EXCHANGE) == 0;
    };
    int error = exchange() ? 0 : errno;
    struct stat replaced;
    if (error == 0 && ::lstat(path.c_str(), &replaced) == 0 && isSafe(replaced)) {
        exchange();  // another process of the suite was faster: its semaphore stays
        error = EEXIST;
    }
    // A folder with something in it stays, under this name: its owner may fill it faster than we empty it.
    std::remove(path.c_str());
    if (error == 0) return semaphore;
    ::sem_close(semaphore);
    errno = error;
    return SEM_FAILED;
}

sem_t* openOrCreateSemaphore(const std::string& name) {
    const std::string path = getPath(name);
    for (int attemptsLeft = 100;; --attemptsLeft) {
        struct stat file;
        const bool exists = ::lstat(path.c_str(), &file) == 0;
        sem_t* const semaphore = !exists        ? createSemaphore(name)
                                 : isSafe(file) ? ::sem_open(("/" + name).c_str(), 0)
                                                : replaceBySemaphore(name);
        if (semaphore != SEM_FAILED) return semaphore;
        // Somebody removed it, or made it, since we looked.
        if (attemptsLeft <= 0 || (errno != ENOENT && errno != EEXIST))
            throw err::FileError("{anonymous}::openOrCreateSemaphore(const string&)", std::strerror(errno),
                                 path);
    }
}

/// The semaphore stays in the system when the last process closes it, and taken when its holder is killed. So
/// a holder signs its file: locks it, and makes it longer than a semaphore. A signed file that nobody locks
/// has lost its holder. The suite's other programs don't sign, and see nothing of it.
class UnixLikeCorvaneNamedSemaphore : public CorvaneNamedSemaphore {
public:
    explicit UnixLikeCorvaneNamedSemaphore(const std::string& lockName)
        : name("corvaneSemaphore" + lockName + "1"), semaphore(openOrCreateSemaphore(name)) {}
    ~UnixLikeCorvaneNamedSemaphore() override { ::sem_close(semaphore); }

    void obtainLock(unsigned int timeoutSeconds) override {
        if (::sem_trywait(semaphore) == 0) return sign();
        logWait(timeoutSeconds);
        timespec wakeUp;  // somebody may set the wall clock meanwhile
        ::clock_gettime(CLOCK_MONOTONIC, &wakeUp);
        for (unsigned int seconds = 0; !takeFromKilledHolder(); ++seconds) {
            if (timeoutSeconds != 0 && seconds == timeoutSeconds) return;
            ++wakeUp.tv_sec;
            int result;
            do result = ::sem_clockwait(semaphore, CLOCK_MONOTONIC, &wakeUp);
            while (result != 0 && errno == EINTR);
            if (result == 0) return sign();
            if (errno != ETIMEDOUT) return logSemaphoreException();
        }
        dbg::info(0) << "Its holder was killed" << std::endl;
    }

    void releaseLock() override {
        endSignature();  // before the next holder signs
        // The count stays 1, also when somebody who waited in vain has released the semaphore before us.
        ::sem_trywait(semaphore);
        if (::sem_post(semaphore) != 0) logSemaphoreException();
    }

private:
    /// The file of the thread that holds the semaphore. A forked child has a copy of the number, which may be
    /// that of another file by now.
    struct Signature {
        int file = -1;
        pid_t signer = 0;
    };

    int openFile() const { return ::shm_open(("/sem." + name).c_str(), O_RDWR, 0); }

    /// -1 while another holder has signed it.
    int openAndLockFile() const {
        const int file = openFile();
        if (file == -1 || ::flock(file, LOCK_EX | LOCK_NB) == 0) return file;
        ::close(file);
        return -1;
    }

    /// Without a signature the semaphore is ours all the same.
    void sign() {
        const int file = openAndLockFile();
        if (file == -1) return;
        (void)!::ftruncate(file, SEMAPHORE_SIZE + 1);
        signature = {file, ::getpid()};
    }

    bool takeFromKilledHolder() {
        const int file = openAndLockFile();
        if (file == -1) return false;
        struct stat status;
        if (::fstat(file, &status) != 0 || status.st_size <= SEMAPHORE_SIZE) {
            ::close(file);
            return false;
        }
        signature = {file, ::getpid()};
        return true;
    }

    /// Also another holder's: whoever waited in vain frees the semaphore under it.
    void endSignature() {
        const Signature last = signature.exchange({});
        const int file = last.signer == ::getpid() ? last.file : openFile();
        if (file == -1) return;
        (void)!::ftruncate(file, SEMAPHORE_SIZE);  // while it is locked, or somebody takes us for killed
        ::flock(file, LOCK_UN);                    // closing isn't enough while a forked child has a copy
        ::close(file);
    }

    void logWait(unsigned int timeoutSeconds) const {
        std::ostream& log = dbg::info(0) << "Waiting for the semaphore " << name;
        if (timeoutSeconds != 0) log << ", " << timeoutSeconds << " s at most";
        log << std::endl;
    }

    static constexpr off_t SEMAPHORE_SIZE = sizeof(sem_t);
    const std::string name;
    sem_t* const semaphore;
    std::atomic<Signature> signature = {};
};

class CorvaneNamedSemaphoreScopedLock : public InterprocessScopedLock {
public:
    CorvaneNamedSemaphoreScopedLock(const boost::shared_ptr<CorvaneNamedSemaphore>& semaphore,
                                    unsigned int timeoutSeconds)
        : semaphore(semaphore) {
        semaphore->obtainLock(timeoutSeconds);
    }
    ~CorvaneNamedSemaphoreScopedLock() override { semaphore->releaseLock(); }

private:
    boost::shared_ptr<CorvaneNamedSemaphore> semaphore;
};

}  // namespace

std::unique_ptr<InterprocessScopedLock> CorvaneInterprocessNamedMutex::createScopedLockTimed(
    unsigned int timeoutSeconds) {
    return std::make_unique<CorvaneNamedSemaphoreScopedLock>(semaphore, timeoutSeconds);
}

InterprocessNamedMutexPtr InterprocessOperations::createInterprocessNamedMutex(const std::string& lockName) {
    return boost::make_shared<CorvaneInterprocessNamedMutex>(
        boost::make_shared<UnixLikeCorvaneNamedSemaphore>(lockName));
}
