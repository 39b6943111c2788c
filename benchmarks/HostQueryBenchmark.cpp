// What a Java thread pays for a query that an idle host has to answer on its render thread.

#include "benchmarks/Ratio.h"
#include "core/threads/dispatch/WorkerThread.h"
#include "host/FxHost.h"
#include "jni/FxNatives.h"
#include "testing/fx/RunningHost.h"
#include "view/FxView.h"

using namespace morvik;

int main() {
    constexpr double kGoal = 2;
    jni::VM::Set(test::StartUncheckedJvm());
    const test::RunningHost host;
    const Ref<fx::FxView> view = host.AddView();
    const auto getChildCount = jni::TypeMarshal<Ref<fx::FxView>>::Marshal(view).GetMethod<int()>("getChildCount");

    WorkerThread worker(1);
    worker.Start();
    unsigned count = 0;
    bench::CompareWithYardstick(
        "query from Java / waited operation", kGoal, [&] { getChildCount(); },
        [&] { worker.Enqueue([&] { return ++count; })->WaitForValue(); });
}
