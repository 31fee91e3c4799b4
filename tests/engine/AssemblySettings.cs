// The engine's world, clock and graphics context are one per process: tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
