// The engine has only one main thread, clock and graphics context per process, so all tests run one after another on the same thread.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly), Xunit.v3.Parallelization(MaxThreads = 1)]
[assembly: TestClassOrderer(typeof(NameOrder)), TestMethodOrderer(typeof(NameOrder)), TestCaseOrderer(typeof(NameOrder))]
