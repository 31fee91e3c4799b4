namespace Trelm.Engine;

/// <summary>
/// Makes a class or a member available to scripts. Scripts cannot use anything that is not marked.
/// <list type="bullet">
/// <item>On a class: all public members and constructors declared in it, except those marked <see cref="NotExposedAttribute"/>.</item>
/// <item>On single members (public or internal) of an unmarked class: only these members.</item>
/// <item>On an enum: scripts get a table of its constants.</item>
/// <item>On a delegate: scripts can use its name like a constructor. They need not: a plain function is accepted for any delegate.</item>
/// <item>On an extension method: scripts can also call it as a method of the class that it extends.</item>
/// </list>
/// Nested types need a mark of their own. Scripts may pass nil for a parameter that is declared nullable, and for every engine object.
/// Scripts call `Class.Static(...)`, `object:Method(...)`, `Class.New(...)`, and read and write `object.Property`.
/// Output parameters are returned after the method's own result. Byte arrays are strings in Lua. Lists and arrays are copied into
/// tables that start at 1. Scripts add a handler to an event by `object.Event = object.Event + handler`, and remove it with `-`.
/// <example><code>
/// [Exposed] public static class MacroUtil { public static bool IsDebugBuild() => ...; }
///
/// public sealed class NetManager
/// {
///     [Exposed] public bool IsConnected { get; [NotExposed] set; }     // read-only for scripts
///     [Exposed] public void SendMsg(byte[] body) { ... }
/// }
/// </code></example>
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Delegate
    | AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Event,
    Inherited = false)]
public sealed class ExposedAttribute : Attribute;
