namespace Trelm.Engine.Tests;

/// <summary>Stands for any class of the client whose members scripts call.</summary>
[Exposed]
public class Soldier(string name)
{
    public enum Stance { Stand, Kneel }

    [Exposed]
    public enum Rank { Private, Sergeant = 5 }

    public string Name { get; set; } = name;
    public int Health = 100;
    public Soldier? Target { get; set; }
    public Rank Grade { get; set; }
    public static int Made { get; set; }
    public int Secret { get; [NotExposed] set; } = 7;

    public double Distance(double x) => Health + x;
    public static double Add(double a, double b) => a + b;
    public Vector3 Move(Vector3 by) => by + Vector3.One;
    public static void Fail(string text) => throw new InvalidOperationException(text);
    [NotExposed] public void Hidden() { }
}
