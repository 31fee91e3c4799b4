using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>
/// Tells whether an object exists. Unlike `==`, this also works in generic code, which does not use the overloaded operator of
/// <see cref="EngineObject"/>.
/// </summary>
public static class Alive
{
    /// <summary>False for null and for a destroyed engine object; true for any other object.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? target) =>
        target is EngineObject engineObject ? !engineObject.IsDestroyed : target is not null;
}
