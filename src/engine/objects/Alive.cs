using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>The test for life that also works in generic code, where an overloaded operator is not seen.</summary>
public static class Alive
{
    /// <summary>False for null and for a destroyed engine object; true for any other object.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? target) =>
        target is EngineObject engineObject ? !engineObject.IsDestroyed : target is not null;
}
