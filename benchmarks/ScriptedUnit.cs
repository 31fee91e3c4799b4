namespace Trelm.Benchmarks;

/// <summary>A class whose members the script benchmarks call.</summary>
[Exposed]
public sealed class ScriptedUnit
{
    static readonly ScriptedUnit only = new();

    public double Health { get; set; } = 3;
    public string Name { get; set; } = "unit";
    public ScriptedUnit? Target { get; set; }

    public static double Add(double a, double b) => a + b;
    public static ScriptedUnit? Find(int id) => id > 0 ? only : null;
    public double Distance(double x) => Health + x;
    public Vector3 Move(Vector3 by) => by;
}
