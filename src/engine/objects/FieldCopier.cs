using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>Compiles, once for each type, the code that copies its serialised members.</summary>
static class FieldCopier
{
    /// <summary>Copies from the first to the second; both must be of the given type.</summary>
    public static Action<T, T> For<T>(Type type) where T : class
    {
        var members = SerialisedMember.Of(type);
        if (members.Length == 0) return static (_, _) => { };
        ParameterExpression from = Expression.Parameter(typeof(T)), to = Expression.Parameter(typeof(T));
        ParameterExpression source = Expression.Variable(type), target = Expression.Variable(type);
        var body = new List<Expression>
        {
            Expression.Assign(source, Expression.Convert(from, type)),
            Expression.Assign(target, Expression.Convert(to, type)),
        };
        foreach (var member in members)
            body.Add(Expression.Assign(Member(target, member.Info), Copied(Member(source, member.Info))));
        return Expression.Lambda<Action<T, T>>(Expression.Block([source, target], body), from, to).Compile();

        static Expression Member(Expression owner, MemberInfo info) =>
            info is FieldInfo field ? Expression.Field(owner, field) : Expression.Property(owner, (PropertyInfo)info);
    }

    /// <summary>The expression for a copy of the value: itself where the type shares or has no inner references.</summary>
    static Expression Copied(Expression value) => IsPlain(value.Type) ? value : Expression.Call(CopyOf(value.Type), value);

    /// <summary>The method that copies a value of the type, with all that it needs: else the first copy would wait for that.</summary>
    public static MethodInfo CopyOf(Type type)
    {
        var copier = typeof(ValueCopier<>).MakeGenericType(type);
        RuntimeHelpers.RunClassConstructor(copier.TypeHandle);
        return copier.GetMethod(nameof(ValueCopier<>.Copy))!;
    }

    public static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string)) return true;
        // curves and gradients are shared by reference
        if (type == typeof(Curve) || type == typeof(Gradient) || typeof(Delegate).IsAssignableFrom(type)) return true;
        return type.IsValueType && type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).All(field => IsPlain(field.FieldType));
    }
}
