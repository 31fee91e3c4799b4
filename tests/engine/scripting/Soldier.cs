namespace Trelm.Engine.Tests;

/// <summary>An exposed class with all kinds of members, for tests of the calls from scripts.</summary>
[Exposed]
public class Soldier(string name)
{
    public const int Most = 12;

    [Exposed]
    public enum Rank { Private, Sergeant = 5 }

    [Exposed]
    public delegate int Order(int strength);

    public static event Action<int>? Raised;
    public event Action? Died;

    public static int Made { get; set; }
    public string Name { get; set; } = name;
    public int Health = 100;
    public Soldier? Target { get; set; }
    public Rank Grade { get; set; }
    public int Secret { get; [NotExposed] set; } = 7;
    public Order? Standing { get; set; }
    public object? Load { get; set; }
    public long Account { get; set; }
    public ulong Mask { get; set; }
    public Action? First { get; set; }

    public static double Add(double a, double b) => a + b;
    public static string Label(GameObject target) => target.Name;
    public static void Fail(string text) => throw new InvalidOperationException(text);
    public static void Run(Action<int> action, int level) => action(level);
    public static void Raise(int by) => Raised?.Invoke(by);
    public virtual string Speak() => "yes";
    [NotExposed] public virtual int Pay => 1;
    public double Distance(double x) => Health + x;
    public void Die() => Died?.Invoke();
    [NotExposed] public void Hidden() { }

    public static string Overload(int whole) => "whole";
    public static string Overload(string text) => "text";
    public static string Overload(Soldier soldier) => "soldier";
    public static string Overload(Officer officer) => "officer";
    public static string Overload(Vector3 position) => "3-vector";
    public static string Overload(Quaternion turn) => "quaternion";
    public static string Overload(List<int> numbers) => "list";
    public static string Overload(Action action) => "function";
    public static string Overload(int a, int b) => "two";
    public string Overload(string text, bool aloud) => Name + text;

    public static string Optional(string text, int times = 2, float size = 0.5f, Rank rank = Rank.Sergeant) =>
        $"{text} {times} {size} {rank}";

    public static int Sum(string text, params int[] numbers) => numbers.Sum();
    public static bool Bounds(int size, out int width, ref Vector2 corner, out string? note)
    {
        width = size * 2;
        note = null;
        corner += Vector2.One;
        return true;
    }

    public static Vector3 PlusOne(Vector3 of) => of + Vector3.One;
    public static Vector2 Half(Vector2 of) => of / 2;
    public static Vector4 Negated(Vector4 of) => -of;
    public static Quaternion Conjugate(Quaternion of) => Quaternion.Conjugate(of);
    public static Color HalfColor(Color of) => of * 0.5f;
    public static int[] Doubled(int[] numbers) => [.. numbers.Select(number => number * 2)];
    public static List<string?> Reversed(List<string?> texts) => [.. texts.AsEnumerable().Reverse()];
    public static Dictionary<string, int> Lengths(Dictionary<string, string> texts) =>
        texts.ToDictionary(pair => pair.Key, pair => pair.Value.Length);

    public static byte[] Bytes(byte[] data) => [.. data, 0, 255];
    public static string Text(string text) => text;
    public static string TypeName(Type type) => type.Name;
    public static Type TypeOf(object target) => target.GetType();
    public static Rect Grown(Rect area) => area with { Width = area.Width + 1 };
    public static List<Pair> Swapped(List<Pair> pairs) => [.. pairs.Select(pair => new Pair(pair.second, pair.first))];
    public static int? Maybe(int? value) => value + 1;
}

/// <summary>A derived class. It overrides members and adds an overload, while the overloads of its base class remain available.</summary>
[Exposed]
public sealed class Officer() : Soldier("officer")
{
    public override string Speak() => "sir";
    public override int Pay => 5;
    public static string Overload(bool flag) => "flag";
}

/// <summary>An extension method that scripts can call like a method of the class.</summary>
public static class SoldierExtensions
{
    [Exposed] public static string Shout(this Soldier soldier, int times) => string.Concat(Enumerable.Repeat(soldier.Name, times));
}

/// <summary>A class that exposes a single member, with another name for scripts.</summary>
[ScriptName("Army.Depot")]
public static class Storehouse
{
    [Exposed] public static int Stock { get; internal set; } = 3;
    public static int Reserve => 9;
}

/// <summary>An exposed struct. Scripts get it as an object, because it has members that they can call.</summary>
[Exposed]
public struct Cell(int x, int y)
{
    public int X = x, Y = y;
    public void Step() => X++;
}

/// <summary>A struct that only contains data. Scripts get it as a table with the same fields.</summary>
public readonly record struct Pair(int first, int second);
