using BenchmarkDotNet.Columns;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Loggers;
using BenchmarkDotNet.Running;
using Trelm.Benchmarks;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

if (args is ["battle"]) return new WholeBattle().Run();
if (args is ["hours"]) return HoursOfPlay.Run();
if (args is ["map"]) return new MapOpening().Run();

// `dotnet run -c Release --project benchmarks -- --filter '*Name*'`; each class compares within its own run.
// In process: the natives and the sample content are found as the game finds them.
var config = ManualConfig.CreateEmpty()
    .AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance))
    .AddDiagnoser(MemoryDiagnoser.Default)
    .AddColumnProvider(DefaultColumnProviders.Instance)
    .AddColumn(StatisticColumn.Min)
    .AddLogger(ConsoleLogger.Default);
BenchmarkSwitcher.FromAssembly(System.Reflection.Assembly.GetExecutingAssembly()).Run(args, config);
return 0;
