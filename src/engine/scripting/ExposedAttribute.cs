namespace Trelm.Engine;

/// <summary>
/// Lets the scripts reach a class or a member; whatever is not marked stays out of their reach.
/// <list type="bullet">
/// <item>On a class: every public member declared in it, its constructors too, except those marked <see cref="NotExposedAttribute"/>.</item>
/// <item>On single members (public or internal) of an unmarked class: those members only.</item>
/// <item>On an enum: a table of its constants. On a delegate: scripts may name it, though a plain function fits wherever one is asked for.</item>
/// <item>On an extension method: it appears as a method of the class it extends as well.</item>
/// </list>
/// Nested types need a mark of their own. A parameter that may be nil is declared nullable; only engine objects always may.
/// Scripts call `Class.Static(...)`, `object:Method(...)`, `Class.New(...)`, and read and write `object.Property`.
/// Output parameters come back as further results after the method's own; byte arrays are strings; lists and arrays are tables from 1,
/// copied. Handlers join and leave an event by `object.Event = object.Event + handler` and `- handler`.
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
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Delegate | AttributeTargets.Constructor
    | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Event, Inherited = false)]
public sealed class ExposedAttribute : Attribute;
