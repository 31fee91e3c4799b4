using System.Collections.Concurrent;
using System.Globalization;
using System.Linq.Expressions;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Calls methods of components by their name, as templates and notifications give it. Each method is compiled at its first call, and later
/// calls allocate no memory.
/// </summary>
public static class MethodCalls
{
    const BindingFlags any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly ConcurrentDictionary<(Type, string), Action<Component>?> plain = new();

    static class With<T>
    {
        public static readonly ConcurrentDictionary<(Type, string), Action<Component, T>?> Known = new();
    }

    /// <summary>
    /// Calls a method on all enabled components of an object that have it. A call may destroy other components or the whole object.
    /// </summary>
    public static void Notify(GameObject target, string method)
    {
        foreach (var component in target.Components)
        {
            if (component.IsDestroyed || !component.Enabled) continue;
            // Log the exception of one component, so that the others are still called.
            try { Find(component.GetType(), method)?.Invoke(component); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    /// <inheritdoc cref="Notify(GameObject, string)"/>
    public static void Notify<T>(GameObject target, string method, T value)
    {
        foreach (var component in target.Components)
        {
            if (component.IsDestroyed || !component.Enabled) continue;
            try { Find<T>(component.GetType(), method)?.Invoke(component, value); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    /// <summary>
    /// Calls a method with arguments that are given as text. Returns false if the component has no method with this name and number of
    /// arguments.
    /// </summary>
    public static bool Call(Component target, string method, IReadOnlyList<string> arguments)
    {
        if (arguments.Count == 0 && Find(target.GetType(), method) is { } call)
        {
            call(target);
            return true;
        }
        var found = target.GetType().GetMethods(any).FirstOrDefault(candidate => candidate.Name == method && candidate.GetParameters().Length == arguments.Count);
        found?.Invoke(target, [.. found.GetParameters().Select((parameter, i) => Parse(arguments[i], parameter.ParameterType))]);
        return found is not null;
    }

    static object? Parse(string text, Type type) =>
        type.IsEnum ? Enum.Parse(type, text, ignoreCase: true) : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);

    static Action<Component>? Find(Type type, string method) => plain.GetOrAdd((type, method), static key =>
    {
        if (FindMethod(key.Item1, key.Item2, []) is not { } found) return null;
        var target = Expression.Parameter(typeof(Component));
        return Expression.Lambda<Action<Component>>(Expression.Call(Expression.Convert(target, key.Item1), found), target).Compile();
    });

    static Action<Component, T>? Find<T>(Type type, string method) => With<T>.Known.GetOrAdd((type, method), static key =>
    {
        if (FindMethod(key.Item1, key.Item2, [typeof(T)]) is not { } found) return null;
        ParameterExpression target = Expression.Parameter(typeof(Component)), value = Expression.Parameter(typeof(T));
        return Expression.Lambda<Action<Component, T>>(Expression.Call(Expression.Convert(target, key.Item1), found, value), target, value).Compile();
    });

    /// <summary>
    /// Finds a method in a type or its base types. Searches each of them separately, because this also finds private methods.
    /// </summary>
    static MethodInfo? FindMethod(Type type, string method, Type[] parameters)
    {
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
            if (at.GetMethod(method, any | BindingFlags.DeclaredOnly, parameters) is { } found) return found;
        return null;
    }
}
