using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>Compiles the code that copies the serialised members of a type.</summary>
static class FieldCopier
{
    /// <summary>Returns an action that copies the members of the first object to the second. Both must be of the given type.</summary>
    public static Action<T, T> For<T>(Type type) where T : class
    {
        var members = SerialisedMember.Of(type);
        if (members.Length == 0) return static (_, _) => { };
        // The compiled code looks like this:
        // (from, to) => { var source = (Type)from; var target = (Type)to; target.A = source.A; target.B = Copy(source.B); ... }
        var from = Expression.Parameter(typeof(T));
        var to = Expression.Parameter(typeof(T));
        var source = Expression.Variable(type);
        var target = Expression.Variable(type);
        var body = new List<Expression>
        {
            Expression.Assign(source, Expression.Convert(from, type)),
            Expression.Assign(target, Expression.Convert(to, type)),
        };
        foreach (var member in members)
        {
            var value = Member(source, member.Info);
            body.Add(Expression.Assign(Member(target, member.Info), CopyExpression(value)));
        }
        return Expression.Lambda<Action<T, T>>(Expression.Block([source, target], body), from, to).Compile();

        static Expression Member(Expression owner, MemberInfo info) =>
            info is FieldInfo field ? Expression.Field(owner, field) : Expression.Property(owner, (PropertyInfo)info);
    }

    /// <summary>Returns the expression for a copy of a value. Plain values need no copy.</summary>
    static Expression CopyExpression(Expression value) =>
        IsPlain(value.Type) ? value : Expression.Call(PrepareCopyMethod(value.Type), value);

    /// <summary>Returns the method that copies values of this type, and compiles everything that this method needs.</summary>
    public static MethodInfo PrepareCopyMethod(Type type)
    {
        var copier = typeof(ValueCopier<>).MakeGenericType(type);
        // The static constructor compiles the code. Run it now, so that the first copy doesn't have to wait.
        RuntimeHelpers.RunClassConstructor(copier.TypeHandle);
        return copier.GetMethod(nameof(ValueCopier<>.Copy))!;
    }

    /// <summary>
    /// Returns true when values of this type can simply be assigned to the copy, because they contain no references that would have to be
    /// replaced.
    /// </summary>
    public static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string)) return true;
        // These objects are not copied: the copy refers to the same curve, gradient or delegate as the original.
        if (type == typeof(Curve) || type == typeof(Gradient) || typeof(Delegate).IsAssignableFrom(type)) return true;
        if (!type.IsValueType) return false;
        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        return fields.All(field => IsPlain(field.FieldType));
    }
}
