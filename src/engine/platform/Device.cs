using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Information about the machine, for reports and for choosing the quality of the graphics.</summary>
public static class Device
{
    public static string OperatingSystem { get; } = RuntimeInformation.OSDescription;

    /// <summary>Memory of the machine in megabytes.</summary>
    public static int MemorySize { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>The product name of the machine, or its processor type when the system does not know the name.</summary>
    public static string Model { get; } = ReadModel();

    /// <summary>The name of the machine in the network.</summary>
    public static string Name { get; } = Environment.MachineName;

    /// <summary>The processor architecture for which the running program was compiled, such as X64 or Arm64.</summary>
    public static string ProcessType { get; } = RuntimeInformation.ProcessArchitecture.ToString();

    static string ReadModel()
    {
        try { return File.ReadAllText("/sys/class/dmi/id/product_name").Trim(); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return RuntimeInformation.ProcessArchitecture + " PC";
        }
    }
}
