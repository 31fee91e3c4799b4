namespace Trelm.Engine;

/// <summary>What a routine yields to say when it continues.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { Frame, EndOfFrame, Seconds, Operation, Routine, Until }

    internal readonly Kind Reason;
    internal readonly float Duration;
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

    public static Wait For(AsyncOperation operation) => new(Kind.Operation, 0f, operation);
    public static Wait For(Routine routine) => new(Kind.Routine, 0f, routine);
    public static Wait Until(Func<bool> condition) => new(Kind.Until, 0f, condition);
}
