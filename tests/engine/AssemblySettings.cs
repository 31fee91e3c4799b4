// The engine's world, clock and graphics context are one per process: tests take turns, all on the thread that counts as the main one.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly), Xunit.v3.Parallelization(MaxThreads = 1)]
[assembly: TestClassOrderer(typeof(NameOrder)), TestMethodOrderer(typeof(NameOrder)), TestCaseOrderer(typeof(NameOrder))]
