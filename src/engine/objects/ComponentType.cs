using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>What the engine knows of one kind of component: which callbacks it has and how to make one.</summary>
sealed class ComponentType
{
    static readonly ConcurrentDictionary<Type, ComponentType> known = new();

    public readonly bool HasStart, HasFrame, HasLateFrame, HasFixedStep, HasGui, HasParentChanged;
    public readonly Func<Component> Create;
    Action<Component, Component>? copyFields;

    ComponentType(Type type)
    {
        HasStart = Overrides(nameof(Component.OnStarted));
        HasFrame = Overrides(nameof(Component.OnFrame));
        HasLateFrame = Overrides(nameof(Component.OnLateFrame));
        HasFixedStep = Overrides(nameof(Component.OnFixedStep));
        HasGui = Overrides(nameof(Component.OnGui));
        HasParentChanged = Overrides(nameof(Component.OnParentChanged));
        Type = type;
        Create = type.IsAbstract || type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) is not { } constructor
            ? () => throw new InvalidOperationException($"{type.Name} needs a constructor without parameters and must not be abstract.")
            : Expression.Lambda<Func<Component>>(Expression.New(constructor)).Compile();

        bool Overrides(string callback) =>
            type.GetMethod(callback, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component);
    }

    public Type Type { get; }

    /// <summary>Copies every serialised member from one component to another of this type.</summary>
    public Action<Component, Component> CopyFields => copyFields ??= FieldCopier.For<Component>(Type);

    public static ComponentType Of(Type type) => known.GetOrAdd(type, static type => new(type));
}
