using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Finds the functions with which animation clips set the members of components. Such a function sets one member from an array of numbers,
/// which come from the curves. It is compiled when it is first needed, because reflection would be too slow in every frame.
/// </summary>
static class ClipMember
{
    const BindingFlags declaredMembers =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase | BindingFlags.DeclaredOnly;

    /// <summary>The functions by type, member and number of curves. Null for members that cannot be animated.</summary>
    static readonly ConcurrentDictionary<(Type Type, string Name, int Count), Action<Component, float[]>?> setters = new();

    /// <summary>
    /// Returns the function that sets a member from an array of numbers, or null when the type has no member with this name that consists
    /// of this many numbers.
    /// </summary>
    public static Action<Component, float[]>? Find(Type type, string name, int count) =>
        setters.GetOrAdd((type, name, count), static key =>
            key.Type == typeof(Transform) ? GetTransformSetter(key.Name, key.Count) : CompileSetter(key.Type, key.Name, key.Count));

    /// <summary>Returns the function for a member of the transform. Clips use other names for these members than the class.</summary>
    static Action<Component, float[]>? GetTransformSetter(string name, int count) => name.ToLowerInvariant() switch
    {
        "position" when count == 3 => static (target, values) => ((Transform)target).LocalPosition = new(values),
        "scale" when count == 3 => static (target, values) => ((Transform)target).LocalScale = new(values),
        "rotation" when count == 3 => static (target, values) => ((Transform)target).LocalEuler = new(values),
        "rotation" when count == 4 => static (target, values) =>
            ((Transform)target).LocalRotation = Quaternion.Normalize(new(values[0], values[1], values[2], values[3])),
        _ => null,
    };

    /// <summary>
    /// Compiles the function for a member of a component that is not a transform. Returns null when the member is missing or does not
    /// consist of this many numbers.
    /// </summary>
    static Action<Component, float[]>? CompileSetter(Type type, string name, int count)
    {
        if (FindMember(type, name) is not { } member) return null;
        var target = Expression.Parameter(typeof(Component));
        var numbers = Expression.Parameter(typeof(float[]));
        var memberType = member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;
        if (ConvertNumbers(memberType, numbers, count) is not { } value) return null;
        var memberOfTarget = Expression.MakeMemberAccess(Expression.Convert(target, member.DeclaringType!), member);
        return Expression.Lambda<Action<Component, float[]>>(Expression.Assign(memberOfTarget, value), target, numbers).Compile();
    }

    /// <summary>
    /// Finds a field or property by its name, also in base types. Only writable members that are public or serialised can be animated.
    /// </summary>
    static MemberInfo? FindMember(Type type, string name)
    {
        for (var current = type; current != typeof(Component) && current is not null; current = current.BaseType)
        {
            var field = current.GetField(name, declaredMembers);
            if (field is { IsInitOnly: false } && (field.IsPublic || field.IsDefined(typeof(SerialisedAttribute)))) return field;
            var property = current.GetProperty(name, declaredMembers);
            if (property is not { CanWrite: true }) continue;
            if (property.SetMethod!.IsPublic || property.IsDefined(typeof(SerialisedAttribute))) return property;
        }
        return null;
    }

    /// <summary>
    /// Returns an expression that converts the numbers to a value of the type, or null when this is impossible. A boolean is true for
    /// numbers above 0.5.
    /// </summary>
    static Expression? ConvertNumbers(Type type, Expression numbers, int count)
    {
        Expression Number(int index) => Expression.ArrayIndex(numbers, Expression.Constant(index));
        if (count > 1)
        {
            // Vectors and colours: find the constructor that takes this many floats.
            var constructor = type.GetConstructor([.. Enumerable.Repeat(typeof(float), count)]);
            if (!type.IsValueType || constructor is null) return null;
            return Expression.New(constructor, Enumerable.Range(0, count).Select(Number));
        }
        if (type == typeof(float)) return Number(0);
        if (type == typeof(bool)) return Expression.GreaterThan(Number(0), Expression.Constant(0.5f));
        if (type != typeof(int) && !type.IsEnum) return null;
        var rounded = Expression.Call(((Func<float, float>)MathF.Round).Method, Number(0));
        return Expression.Convert(rounded, type);
    }
}
