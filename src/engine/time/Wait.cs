namespace Trelm.Engine;

/// <summary>
/// The condition for the next step of a <see cref="Routine"/>. The routine yields it, for example as <c>yield return Wait.Frame</c>.
/// </summary>
public readonly struct Wait
{
    /// <summary>The condition for which the routine waits.</summary>
    internal enum Kind : byte { Frame, EndOfFrame, Seconds, Operation, Routine, Until }

    internal readonly Kind Reason;

    /// <summary>Seconds to wait, for <see cref="Kind.Seconds"/>.</summary>
    internal readonly float Duration;

    /// <summary>The operation, routine or condition to wait for.</summary>
    internal readonly object? Target;

    Wait(Kind reason, float duration = 0f, object? target = null)
    {
        Reason = reason;
        Duration = duration;
        Target = target;
    }

    /// <summary>Continues in the next frame.</summary>
    public static Wait Frame => default;

    /// <summary>Continues at the end of this frame, when its picture is finished and can be read.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    /// <summary>Continues after a number of seconds of game time.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    /// <summary>Continues when the operation is done.</summary>
    public static Wait For(AsyncOperation operation) => new(Kind.Operation, target: operation);

    /// <summary>Continues when the other routine has ended.</summary>
    public static Wait For(Routine routine) => new(Kind.Routine, target: routine);

    /// <summary>Continues when the function returns true. It is called in every frame.</summary>
    public static Wait Until(Func<bool> condition) => new(Kind.Until, target: condition);
}
