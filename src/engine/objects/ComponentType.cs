using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.ExceptionServices;

namespace Trelm.Engine;

/// <summary>Describes a type of component: which callbacks it overrides, how to make one, and how to copy its fields.</summary>
sealed class ComponentType
{
    const BindingFlags anyMember = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly ConcurrentDictionary<Type, ComponentType> known = new();

    /// <summary>Tell which callbacks the type overrides. The others are never called.</summary>
    public readonly bool HasStart, HasFrame, HasLateFrame, HasFixedStep, HasGui, HasParentChanged;

    /// <summary>Makes a component of this type.</summary>
    public readonly Func<Component> Create;

    Action<Component, Component>? copyFields;

    /// <summary>True as soon as <see cref="PrepareCopies"/> was called.</summary>
    bool isPrepared;

    /// <summary>Analyses a type by reflection.</summary>
    ComponentType(Type type)
    {
        HasStart = Overrides(nameof(Component.OnStarted));
        HasFrame = Overrides(nameof(Component.OnFrame));
        HasLateFrame = Overrides(nameof(Component.OnLateFrame));
        HasFixedStep = Overrides(nameof(Component.OnFixedStep));
        HasGui = Overrides(nameof(Component.OnGui));
        HasParentChanged = Overrides(nameof(Component.OnParentChanged));
        Type = type;
        var canBeMade = !type.IsAbstract && type.GetConstructor(anyMember, []) is not null;
        Create = canBeMade
            ? () => Make(type)
            : () => throw new InvalidOperationException($"{type.Name} needs a constructor without parameters and must not be abstract.");

        bool Overrides(string callback) => type.GetMethod(callback, anyMember, [])!.DeclaringType != typeof(Component);
    }

    public Type Type { get; }

    /// <summary>Copies all serialised members from the first component to the second. Both must be of this type.</summary>
    public Action<Component, Component> CopyFields => copyFields ??= FieldCopier.For<Component>(Type);

    /// <summary>
    /// Compiles <see cref="CopyFields"/> on another thread. This is called when a template is loaded, so that its first copy doesn't have
    /// to wait.
    /// </summary>
    public void PrepareCopies()
    {
        if (isPrepared) return;
        isPrepared = true;
        Task.Run(() => CopyFields);
    }

    /// <summary>
    /// Makes a component by reflection. PERF: Compiled code would hardly be faster, and compiling it for every type would slow down
    /// loading.
    /// </summary>
    static Component Make(Type type)
    {
        try { return (Component)Activator.CreateInstance(type, nonPublic: true)!; }
        catch (TargetInvocationException exception)
        {
            // Reflection wraps the exceptions of a constructor. Throw the original one.
            ExceptionDispatchInfo.Throw(exception.InnerException!);
            throw;
        }
    }

    /// <summary>Returns the description of a component type. Each type is analysed only once.</summary>
    public static ComponentType Of(Type type) => known.GetOrAdd(type, static type => new(type));
}
