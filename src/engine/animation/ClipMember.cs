using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Provides functions that set a member of a component from the numbers of its curves. The function for each member is compiled once.
/// </summary>
static class ClipMember
{
    const BindingFlags any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<(Type, string, int), Action<Component, float[]>?> known = new();

    /// <summary>
    /// Returns the function that sets a member from an array of numbers, or null when the type has no member with this name that consists
    /// of this many numbers.
    /// </summary>
    public static Action<Component, float[]>? Find(Type type, string name, int count) =>
        known.GetOrAdd((type, name, count), static key => Make(key.Item1, key.Item2, key.Item3));

    static Action<Component, float[]>? Make(Type type, string name, int count)
    {
        if (type == typeof(Transform))
        {
            return name.ToLowerInvariant() switch
            {
                "position" when count == 3 => static (target, values) => ((Transform)target).LocalPosition = new(values),
                "scale" when count == 3 => static (target, values) => ((Transform)target).LocalScale = new(values),
                "rotation" when count == 3 => static (target, values) => ((Transform)target).LocalEuler = new(values),
                "rotation" when count == 4 => static (target, values) =>
                    ((Transform)target).LocalRotation = Quaternion.Normalize(new(values[0], values[1], values[2], values[3])),
                _ => null,
            };
        }
        ParameterExpression target = Expression.Parameter(typeof(Component)), numbers = Expression.Parameter(typeof(float[]));
        if (FindMember(type, name) is not { } member || Convert(member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType, numbers, count) is not { } value) return null;
        var place = Expression.MakeMemberAccess(Expression.Convert(target, member.DeclaringType!), member);
        return Expression.Lambda<Action<Component, float[]>>(Expression.Assign(place, value), target, numbers).Compile();
    }

    /// <summary>
    /// Finds a field or property by its name, also in base types. Only writable members that are public or serialised can be animated.
    /// </summary>
    static MemberInfo? FindMember(Type type, string name)
    {
        for (var at = type; at != typeof(Component) && at is not null; at = at.BaseType)
        {
            if (at.GetField(name, any) is { IsInitOnly: false } field && (field.IsPublic || field.IsDefined(typeof(SerialisedAttribute)))) return field;
            if (at.GetProperty(name, any) is { CanWrite: true } property && (property.SetMethod!.IsPublic || property.IsDefined(typeof(SerialisedAttribute)))) return property;
        }
        return null;
    }

    static Expression? Convert(Type type, Expression numbers, int count)
    {
        Expression Number(int index) => Expression.ArrayIndex(numbers, Expression.Constant(index));
        if (count > 1)
        {
            // Vectors and colours: find the constructor that takes this many floats.
            var constructor = type.GetConstructor([.. Enumerable.Repeat(typeof(float), count)]);
            return type.IsValueType && constructor is not null ? Expression.New(constructor, Enumerable.Range(0, count).Select(Number)) : null;
        }
        if (type == typeof(float)) return Number(0);
        if (type == typeof(bool)) return Expression.GreaterThan(Number(0), Expression.Constant(0.5f));
        if (type == typeof(int) || type.IsEnum) return Expression.Convert(Expression.Call(((Func<float, float>)MathF.Round).Method, Number(0)), type);
        return null;
    }
}
