namespace Trelm.Engine;

/// <summary>What a routine yields: when it wants to go on.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { Frame, EndOfFrame, Seconds, Operation, Routine, Until }

    internal readonly Kind Reason;
    internal readonly float Duration;
    internal readonly object? Target;

    Wait(Kind reason, float duration = 0f, object? target = null) => (Reason, Duration, Target) = (reason, duration, target);

    public static Wait Frame => default;

    /// <summary>After this frame's picture is finished and readable.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    /// <summary>Seconds of game time.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    public static Wait For(AsyncOperation operation) => new(Kind.Operation, 0f, operation);
    public static Wait For(Routine routine) => new(Kind.Routine, 0f, routine);
    public static Wait Until(Func<bool> condition) => new(Kind.Until, 0f, condition);
}
