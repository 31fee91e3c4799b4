using System.Diagnostics;
using Trelm.Foundation;
using Trelm.Sample.Build;

if (args is not [var sample, var output])
{
    Console.Error.WriteLine("""
        Usage: trelm-build SAMPLE OUTPUT
        Makes the content of the client from the sources in the folder SAMPLE.
        """);
    return 2;
}

var start = Stopwatch.StartNew();
GameLayers.Define();
try
{
    if (new ContentBuilder(sample, output).Build() is not { } faults) return 0;
    Console.WriteLine($"Content made in {start.Elapsed.TotalSeconds:0.0} s{(faults.Count == 0 ? "" : $", faults: {faults.Count}")}.");
    return faults.Count == 0 ? 0 : 1;
}
// Mistakes in the sources, missing files and a full disk are no errors of this program, so report them without a stack trace.
catch (Exception exception) when (Causes(exception).All(static cause => cause is InvalidDataException or IOException))
{
    foreach (var mistake in Causes(exception)) Console.Error.WriteLine(mistake.Message);
    return 1;
}

// Returns the errors of all threads, or the only one.
static IReadOnlyList<Exception> Causes(Exception exception) =>
    exception is AggregateException several ? several.InnerExceptions : [exception];
