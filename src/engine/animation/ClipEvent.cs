using System.Globalization;

namespace Trelm.Engine;

/// <summary>A call of a method by name on the components of the animated object.</summary>
public sealed class ClipEvent
{
    [Serialised] public float Time { get; set; }
    [Serialised] public string Method { get; set; } = "";

    /// <summary>What the method is given: nothing, a text, or a number.</summary>
    [Serialised] public string? Argument { get; set; }

    internal void Raise(GameObject target)
    {
        if (Argument is null) MethodCalls.Notify(target, Method);
        else if (float.TryParse(Argument, CultureInfo.InvariantCulture, out var number))
        {
            MethodCalls.Notify(target, Method, number);
            MethodCalls.Notify(target, Method, (int)number);
        }
        else MethodCalls.Notify(target, Method, Argument);
    }
}
