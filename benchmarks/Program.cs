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

// Run some of the benchmarks with `dotnet run -c Release --project benchmarks -- --filter '*Name*'`.
// Most classes contain a baseline, so compare only results of the same run.
// The benchmarks run inside this process, because it finds the native libraries and the sample's content in the same way as the game.
var config = ManualConfig.CreateEmpty()
    .AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance))
    .AddDiagnoser(MemoryDiagnoser.Default)
    .AddColumnProvider(DefaultColumnProviders.Instance)
    .AddColumn(StatisticColumn.Min)
    .AddLogger(ConsoleLogger.Default);
BenchmarkSwitcher.FromAssembly(System.Reflection.Assembly.GetExecutingAssembly()).Run(args, config);
return 0;
