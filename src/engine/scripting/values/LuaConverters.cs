namespace Trelm.Engine;

/// <summary>Chooses the converter for a type. Each type gets only one, see <see cref="LuaConverter{T}.Instance"/>.</summary>
static class LuaConverters
{
    /// <summary>Makes the <see cref="LuaConverter{T}"/> for a type.</summary>
    public static object Make(Type type)
    {
        if (type == typeof(bool)) return new BoolConverter();
        if (type == typeof(string)) return new TextConverter();
        if (type == typeof(byte[])) return new BytesConverter();
        if (type == typeof(object)) return new AnyConverter();
        if (type == typeof(Type)) return new TypeConverter();
        if (type == typeof(long) || type == typeof(ulong)) return Make(typeof(LongConverter<>), type);
        if (type == typeof(Vector2)) return new VectorConverter<Vector2>("2-vector", LuaSlot.NewVector2, LuaSlot.X, LuaSlot.Y);
        if (type == typeof(Vector3)) return new VectorConverter<Vector3>("3-vector", LuaSlot.NewVector3, LuaSlot.X, LuaSlot.Y, LuaSlot.Z);
        if (type == typeof(Vector4))
            return new VectorConverter<Vector4>("4-vector", LuaSlot.NewVector4, LuaSlot.X, LuaSlot.Y, LuaSlot.Z, LuaSlot.W);
        if (type == typeof(Quaternion))
            return new VectorConverter<Quaternion>("quaternion", LuaSlot.NewQuaternion, LuaSlot.X, LuaSlot.Y, LuaSlot.Z, LuaSlot.W);
        if (type == typeof(Color))
            return new VectorConverter<Color>("colour", LuaSlot.NewColor, LuaSlot.R, LuaSlot.G, LuaSlot.B, LuaSlot.A);
        if (type == typeof(Int2)) return new PairConverter();
        if (type.IsPrimitive) return Make(typeof(NumberConverter<>), type);
        if (type.IsEnum) return Make(typeof(EnumConverter<,>), type, type.GetEnumUnderlyingType());
        if (type.IsSubclassOf(typeof(LuaReference))) return Make(typeof(ReferenceConverter<>), type);
        if (type.IsSubclassOf(typeof(Delegate))) return Make(typeof(DelegateConverter<>), type);
        if (type.IsArray) return Make(typeof(ArrayConverter<>), type.GetElementType()!);
        if (type.IsGenericType)
        {
            var definition = type.GetGenericTypeDefinition();
            var arguments = type.GetGenericArguments();
            if (definition == typeof(Nullable<>)) return Make(typeof(NullableConverter<>), arguments);
            var isDictionary =
                definition == typeof(Dictionary<,>) || definition == typeof(IReadOnlyDictionary<,>) || definition == typeof(IDictionary<,>);
            if (isDictionary) return Make(typeof(DictionaryConverter<,,>), [type, .. arguments]);
            var listType = typeof(List<>).MakeGenericType(arguments[0]);
            if (type.IsAssignableFrom(listType)) return Make(typeof(ListConverter<,>), type, arguments[0]);
        }
        return Make(IsPlainData(type) ? typeof(StructConverter<>) : typeof(ObjectConverter<>), type);
    }

    /// <summary>
    /// Returns true when a struct is copied into a Lua table with the same fields. An exposed struct stays an object instead, because
    /// scripts can call its members.
    /// </summary>
    static bool IsPlainData(Type type) =>
        type.IsValueType && !type.IsDefined(typeof(ExposedAttribute), false) && StructConverter<int>.Members(type).Count > 0;

    /// <summary>Makes a converter of a generic class.</summary>
    static object Make(Type converter, params Type[] arguments) => Activator.CreateInstance(converter.MakeGenericType(arguments))!;
}
