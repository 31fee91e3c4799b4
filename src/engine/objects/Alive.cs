using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>
/// Checks whether an object still exists. Unlike `!= null`, this also works in generic code, which does not use the overloaded operator
/// of <see cref="EngineObject"/>.
/// </summary>
public static class Alive
{
    /// <summary>Returns true unless the object is null or a destroyed <see cref="EngineObject"/>.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? target) =>
        target is EngineObject engineObject ? !engineObject.IsDestroyed : target is not null;
}
