using System.Collections.Concurrent;
using System.Globalization;
using System.Linq.Expressions;
using System.Reflection;

namespace Trelm.Engine;

/// <summary>
/// Calls methods of components by their name, for example when a template defines what a button does. The code for a call is compiled when
/// the method is called for the first time, and later calls allocate no memory.
/// </summary>
public static class MethodCalls
{
    const BindingFlags anyMethod = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>The compiled calls of methods without parameters. Null for methods that do not exist.</summary>
    static readonly ConcurrentDictionary<(Type Type, string Method), Action<Component>?> compiledCalls = new();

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
        // A method without parameters has a compiled call, which is faster than the search and the call by reflection below.
        if (arguments.Count == 0 && Find(target.GetType(), method) is { } call)
        {
            call(target);
            return true;
        }
        var found = target.GetType().GetMethods(anyMethod)
            .FirstOrDefault(candidate => candidate.Name == method && candidate.GetParameters().Length == arguments.Count);
        if (found is null) return false;
        var values = found.GetParameters().Select((parameter, i) => Parse(arguments[i], parameter.ParameterType));
        found.Invoke(target, [.. values]);
        return true;
    }

    /// <summary>Converts the text of an argument to the type of the parameter.</summary>
    static object? Parse(string text, Type type) =>
        type.IsEnum ? Enum.Parse(type, text, ignoreCase: true) : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);

    /// <summary>Returns the compiled call of a method without parameters. Null if the type has no such method.</summary>
    static Action<Component>? Find(Type type, string method) => compiledCalls.GetOrAdd((type, method), static key =>
    {
        if (FindMethod(key.Type, key.Method, []) is not { } found) return null;
        // Compile the function target => ((Type)target).Method().
        var target = Expression.Parameter(typeof(Component));
        var call = Expression.Call(Expression.Convert(target, key.Type), found);
        return Expression.Lambda<Action<Component>>(call, target).Compile();
    });

    /// <summary>Returns the compiled call of a method with one parameter of type T. Null if the type has no such method.</summary>
    static Action<Component, T>? Find<T>(Type type, string method) => WithParameter<T>.CompiledCalls.GetOrAdd((type, method), static key =>
    {
        if (FindMethod(key.Type, key.Method, [typeof(T)]) is not { } found) return null;
        // Compile the function (target, value) => ((Type)target).Method(value).
        var target = Expression.Parameter(typeof(Component));
        var value = Expression.Parameter(typeof(T));
        var call = Expression.Call(Expression.Convert(target, key.Type), found, value);
        return Expression.Lambda<Action<Component, T>>(call, target, value).Compile();
    });

    /// <summary>
    /// Returns the method of a component type or of its base types, or null. Each type is searched on its own, because a search in the
    /// derived type doesn't find the private methods of its base types.
    /// </summary>
    static MethodInfo? FindMethod(Type type, string method, Type[] parameters)
    {
        for (var current = type; current is not null && current != typeof(Component); current = current.BaseType)
            if (current.GetMethod(method, anyMethod | BindingFlags.DeclaredOnly, parameters) is { } found) return found;
        return null;
    }

    /// <summary>The compiled calls of methods with one parameter of type T.</summary>
    static class WithParameter<T>
    {
        public static readonly ConcurrentDictionary<(Type Type, string Method), Action<Component, T>?> CompiledCalls = new();
    }
}
