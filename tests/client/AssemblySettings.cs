using Trelm.Tests;

// The objects, the clock and the graphics context of the engine exist only once per process. Tests therefore run one after the other, all
// on the thread that the engine treats as its main thread.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly), Xunit.v3.Parallelization(MaxThreads = 1)]
[assembly: TestClassOrderer(typeof(NameOrder)), TestMethodOrderer(typeof(NameOrder)), TestCaseOrderer(typeof(NameOrder))]
