using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Facts about the machine, for reports and for choosing how much it can bear.</summary>
public static class Device
{
    public static string OperatingSystem { get; } = RuntimeInformation.OSDescription;

    /// <summary>Memory of the machine in MB.</summary>
    public static int MemorySize { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>What its maker calls it, where the system tells.</summary>
    public static string Model { get; } = ReadModel();

    public static string Name { get; } = Environment.MachineName;

    /// <summary>The kind of process: X64, Arm64, ...</summary>
    public static string ProcessType { get; } = RuntimeInformation.ProcessArchitecture.ToString();

    static string ReadModel()
    {
        try { return File.ReadAllText("/sys/class/dmi/id/product_name").Trim(); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return RuntimeInformation.ProcessArchitecture + " PC"; }
    }
}
