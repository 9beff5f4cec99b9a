/*
 * Runs update listeners and queued tasks on the main thread, once a frame. Other threads put tasks
 * into a shared list under a lock; Update raises the listeners, moves that list into a second one
 * that only the main thread touches, and runs it there without the lock. This state lives in a
 * static Dispatcher and not in the component, so tasks queued before a MonoHelper exists wait for
 * its first Update.
 */
#include "game/foundation/MonoHelper.h"

#include <atomic>
#include <iterator>
#include <mutex>
#include <thread>
#include <vector>

#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"

namespace Common {

namespace {

using Task = std::function<bool()>;

struct Dispatcher {
    rt::Callbacks<> updateEvent;

    std::mutex lock;
    std::vector<Task> mainThreadTasks;   // queued since the last frame
    std::atomic<bool> hasNewEvent = false;
    std::atomic<std::thread::id> mainThread;

    std::vector<Task> executeTasks;   // main thread only
};
rt::Static<Dispatcher> dispatcher;

}   // namespace

void MonoHelper::Describe(rt::Fields<MonoHelper>& saved) {
    saved.Order(rt::UpdateOrder::Dispatcher);
}

void MonoHelper::Enabled() {
    // Until this has run, IsMainThread is false on every thread, and RunTaskInMainThread queues
    // even for the main one.
    dispatcher->mainThread = std::this_thread::get_id();
    Owner().Persist();
}

void MonoHelper::Update() {
    rt::LockStep::Settle();
    try {
        dispatcher->updateEvent.Raise();
    } catch (const std::exception& error) {
        rt::Log::Error("an update listener failed: {0}", error.what());
    }
    TakeQueued();
    RunTasks();
}

void MonoHelper::TakeQueued() {
    if (!dispatcher->hasNewEvent) return;
    const std::lock_guard guard(dispatcher->lock);
    auto& tasks = dispatcher->executeTasks;
    // New tasks go in front: with A and B queued and C still repeating, the frame runs A, B, C.
    tasks.insert(tasks.begin(), std::make_move_iterator(dispatcher->mainThreadTasks.begin()),
                 std::make_move_iterator(dispatcher->mainThreadTasks.end()));
    dispatcher->mainThreadTasks.clear();
    dispatcher->hasNewEvent = false;
}

void MonoHelper::RunTasks() {
    // A task may queue another from here: that one goes into mainThreadTasks, so the list being
    // walked does not change.
    std::erase_if(dispatcher->executeTasks, [](Task& task) {
        try {
            return task();
        } catch (const std::exception& error) {
            rt::Log::Error("{0}", error.what());
            return true;
        }
    });
}

void MonoHelper::Queue(Task task) {
    const std::lock_guard guard(dispatcher->lock);
    dispatcher->mainThreadTasks.push_back(std::move(task));
    dispatcher->hasNewEvent = true;
}

void MonoHelper::AddUpdateListener(const rt::Delegate<>& listener) {
    // Makes the component if there is none, since without it no Update would raise the event.
    Instance();
    dispatcher->updateEvent.Add(listener);
}

void MonoHelper::RemoveUpdateListener(const rt::Delegate<>& listener) {
    dispatcher->updateEvent.Remove(listener);
}

bool MonoHelper::IsMainThread() {
    return dispatcher->mainThread.load() == std::this_thread::get_id();
}

void MonoHelper::RunTaskInMainThread(std::function<void()> action) {
    if (IsMainThread())
        action();
    else
        AddTaskToMainThread(std::move(action));
}

rt::RoutineHandle MonoHelper::StartCoroutine(rt::Routine routine) {
    // The cast reaches the component's own function; without it the static one of the same name
    // would be found and call itself without end.
    return static_cast<Component&>(Instance()).StartCoroutine(std::move(routine));
}

void MonoHelper::StopCoroutine(const rt::RoutineHandle& handle) {
    static_cast<Component&>(Instance()).StopCoroutine(handle);
}

rt::Routine MonoHelper::delaySetActive(rt::Ref<rt::Object> object, float seconds, bool enable) {
    co_await rt::Seconds(seconds);
    if (object) object->SetActive(enable);
}

rt::Routine MonoHelper::delayAction(float seconds, rt::Delegate<> action) {
    co_await rt::Seconds(seconds);
    action();
}

}   // namespace Common
