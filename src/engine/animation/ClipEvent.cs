using System.Globalization;

namespace Trelm.Engine;

/// <summary>An event of a clip: calls a method by name on all components of the animated object that have it.</summary>
public sealed class ClipEvent
{
    /// <summary>Seconds from the start of the clip.</summary>
    [Serialised] public float Time { get; set; }
    [Serialised] public string Method { get; set; } = "";

    /// <summary>Argument for the method: null for none, or a text. A text that is a number is passed as a number.</summary>
    [Serialised] public string? Argument { get; set; }

    /// <summary>Calls the method on an object.</summary>
    internal void Raise(GameObject target)
    {
        if (Argument is null) MethodCalls.Notify(target, Method);
        else if (float.TryParse(Argument, CultureInfo.InvariantCulture, out var number))
        {
            // The method may take a float or an int, so call both forms.
            MethodCalls.Notify(target, Method, number);
            MethodCalls.Notify(target, Method, (int)number);
        }
        else MethodCalls.Notify(target, Method, Argument);
    }
}
