using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Text.Json;

namespace Trelm.Engine;

/// <summary>Converts JSON values from content files to the types of the fields that they set.</summary>
/// <param name="file">The file that contains the values.</param>
/// <param name="scope">Finds the objects to which fields refer by name. Null for files that are not templates or scenes.</param>
sealed class ValueReader(AssetFile file, ObjectScope? scope)
{
    /// <summary>The serialised members of each type by their name in files.</summary>
    static readonly ConcurrentDictionary<Type, Dictionary<string, SerialisedMember>> members = new();

    /// <summary>Sets a field or property of an object from its name and value in the file.</summary>
    public void ReadMember(object owner, string name, JsonElement value)
    {
        var membersOfOwner = members.GetOrAdd(owner.GetType(), static type =>
        {
            // Members of the base type come first, so a member of the derived type with the same name replaces them.
            var byName = new Dictionary<string, SerialisedMember>(StringComparer.OrdinalIgnoreCase);
            foreach (var member in SerialisedMember.Of(type)) byName[member.Name] = member;
            return byName;
        });
        if (!membersOfOwner.TryGetValue(name, out var member))
            throw file.Fault(value, $"{owner.GetType().Name} has no '{name}'; it has {string.Join(", ", membersOfOwner.Keys.Order())}");
        member.Set(owner, Read(value, member.Type));
    }

    /// <summary>Converts a JSON value to a type. The most frequent types are checked first.</summary>
    public object? Read(JsonElement value, Type type)
    {
        if (value.ValueKind == JsonValueKind.Null && !type.IsValueType) return null;
        type = Nullable.GetUnderlyingType(type) ?? type;
        try
        {
            if (type == typeof(string)) return value.GetString();
            if (type == typeof(bool)) return value.GetBoolean();
            if (type == typeof(float)) return value.GetSingle();
            // A list for a whole number contains the names of layers. The number is then the mask of these layers.
            if (type == typeof(int)) return value.ValueKind == JsonValueKind.Array ? ReadLayers(value) : value.GetInt32();
            if (type == typeof(Vector2) && value.ValueKind == JsonValueKind.Array && value.GetArrayLength() == 2)
                return new Vector2(value[0].GetSingle(), value[1].GetSingle());
            if (type == typeof(Vector3) && value.ValueKind == JsonValueKind.Array && value.GetArrayLength() == 3)
                return new Vector3(value[0].GetSingle(), value[1].GetSingle(), value[2].GetSingle());
            if (type.IsEnum) return ReadEnum(value, type);
            if (type.IsPrimitive) return Convert.ChangeType(value.GetDouble(), type, CultureInfo.InvariantCulture);
            if (type == typeof(Color) && value.ValueKind == JsonValueKind.String) return ReadColor(value);
            if (type == typeof(Quaternion) && value.GetArrayLength() == 3) return Rotation.Euler((Vector3)Read(value, typeof(Vector3))!);
            if (type == typeof(Curve)) return ReadCurve(value);
            if (type == typeof(Gradient)) return ReadGradient(value);
            if (type.IsArray) return ReadList(value, type.GetElementType()!, asArray: true);
            var isList = type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
            if (isList) return ReadList(value, type.GetGenericArguments()[0], asArray: false);
            if (value.ValueKind == JsonValueKind.String) return ReadReference(value, type);
            if (type.IsValueType && value.ValueKind != JsonValueKind.Object) return ReadTuple(value, type);
            return ReadRecord(value, type);
        }
        catch (Exception exception) when (
            exception is InvalidOperationException or FormatException or OverflowException or ArgumentException or KeyNotFoundException)
        {
            throw file.Fault(value, $"'{value}' is not a valid {type.Name}");
        }
    }

    /// <summary>Reads a constant of an enum, which is written as its name or its number.</summary>
    static object ReadEnum(JsonElement value, Type type)
    {
        if (value.ValueKind == JsonValueKind.Number) return Enum.ToObject(type, value.GetInt64());
        return Enum.Parse(type, value.GetString()!, ignoreCase: true);
    }

    /// <summary>Reads a colour such as "#FF8000".</summary>
    static object ReadColor(JsonElement value) =>
        Color.TryParse(value.GetString(), out var color) ? color : throw new FormatException();

    /// <summary>Reads a list of layer names such as ["UI", "Map"], and returns the mask of these layers.</summary>
    int ReadLayers(JsonElement value)
    {
        var mask = 0;
        foreach (var layer in value.EnumerateArray())
        {
            var index = Layers.IndexOf(layer.GetString()!);
            if (index < 0) throw file.Fault(layer, $"there is no layer '{layer}'");
            mask |= 1 << index;
        }
        return mask;
    }

    /// <summary>Reads a JSON list as an array or a List.</summary>
    object ReadList(JsonElement value, Type itemType, bool asArray)
    {
        var items = Array.CreateInstance(itemType, value.GetArrayLength());
        var index = 0;
        foreach (var element in value.EnumerateArray())
        {
            items.SetValue(Read(element, itemType), index);
            index++;
        }
        if (asArray) return items;
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType), items.Length)!;
        foreach (var item in items) list.Add(item);
        return list;
    }

    /// <summary>
    /// Returns the object to which a text refers: an asset by its path, an object or component of the same file by its name, or an asset
    /// that is built into the engine by its name. A missing asset is logged, and null is returned. A wrong name makes the
    /// whole file invalid.
    /// </summary>
    object? ReadReference(JsonElement value, Type type)
    {
        var text = value.GetString()!;
        if (text == "") return null;
        if (file.AssetPath(text) is { } path)
        {
            if (FindAsset(path, type) is { } asset) return asset;
            // The asset may be in a bundle that is not open. Leave only this field empty, because the rest of the file can still be used.
            Log.Error($"'{file.Path}', {file.Fault(value, $"there is no {type.Name} at '{path}'").Message}");
            return null;
        }
        // "Title:UILabel" is the component UILabel of the object Title. Fields that accept any kind of object need this form.
        var colon = text.IndexOf(':');
        var objectName = colon < 0 ? text : text[..colon];
        if (scope?.Find(objectName) is { } target)
        {
            if (colon >= 0)
            {
                var componentName = text[(colon + 1)..];
                return target.Get(componentName) ?? throw file.Fault(value, $"the object '{target.Name}' has no {componentName}");
            }
            if (type.IsInstanceOfType(target)) return target;
            return target.Get(type) ?? throw file.Fault(value, $"the object '{text}' has no {type.Name}");
        }
        foreach (var importer in Importers.All)
            if (importer.Find(text) is { } builtIn && type.IsInstanceOfType(builtIn)) return builtIn;
        throw file.Fault(value, $"no {type.Name} is named '{text}' in this file or in the engine; paths begin with assets/ or ./");
    }

    /// <summary>Loads the asset at a path. If it has another type, looks for an asset of the wanted type in the same file.</summary>
    static object? FindAsset(string path, Type type)
    {
        var asset = Bundle.Find<EngineObject>(path);
        if (type.IsInstanceOfType(asset)) return asset;
        // Bundle.Find also finds another asset of the file or a component of the template, if it is called with their type.
        return typeof(Bundle).GetMethod(nameof(Bundle.Find))!.MakeGenericMethod(type).Invoke(null, [path]);
    }

    /// <summary>
    /// Makes a struct by passing the numbers of a list such as [1, 2, 3] to its constructor. A single number sets all components of a
    /// vector.
    /// </summary>
    object ReadTuple(JsonElement value, Type type)
    {
        var given = value.ValueKind == JsonValueKind.Array ? value.EnumerateArray().ToArray() : [value];
        var constructor = type.GetConstructors()
            .Where(candidate => Fits(candidate.GetParameters()))
            .MinBy(candidate => candidate.GetParameters().Length) ?? throw new FormatException();
        return constructor.Invoke([.. constructor.GetParameters().Select(ValueOf)]);

        object? ValueOf(ParameterInfo parameter, int index) =>
            index < given.Length ? Read(given[index], parameter.ParameterType) : parameter.DefaultValue;

        bool Fits(ParameterInfo[] parameters)
        {
            if (parameters.Length < given.Length) return false;
            var othersAreOptional = parameters.Skip(given.Length).All(parameter => parameter.HasDefaultValue);
            return othersAreOptional && parameters.All(parameter => CanRead(parameter.ParameterType));
        }

        // Vectors also have constructors that take a shorter vector and a number. Only accept constructors that take nothing but numbers.
        bool CanRead(Type parameterType)
        {
            var isVector = type.Namespace == "System.Numerics";
            return isVector ? parameterType == typeof(float) : !parameterType.IsByRefLike;
        }
    }

    /// <summary>Makes an object from its fields. For engine objects, the field "type" can name a derived type to use instead.</summary>
    object ReadRecord(JsonElement value, Type type)
    {
        var hasTypeName = value.TryGetProperty("type", out var typeName);
        if (hasTypeName && typeof(EngineObject).IsAssignableFrom(type)) type = TypeNames.Find(typeName.GetString()!, type);
        var result = Activator.CreateInstance(type, nonPublic: true)!;
        // Some types are stored in another form than they are used in, for example a dictionary as a list of keys and a list of values.
        // BeforeCopy writes the initial content into the stored members, so that those which the file leaves out keep it. AfterCopy updates
        // the content from the stored members.
        (result as ISerialised)?.BeforeCopy();
        foreach (var member in value.EnumerateObject())
        {
            var isTypeName = result is EngineObject && member.NameEquals("type");
            if (!isTypeName) ReadMember(result, member.Name, member.Value);
        }
        (result as ISerialised)?.AfterCopy();
        return result;
    }

    /// <summary>
    /// Reads a curve, which can be written as [[time, value], ...] for straight lines, as [[time, value, slopeBefore, slopeAfter], ...], as
    /// {"keys": ..., "wrap": "Loop"}, as a single number, or as the path of a curve file.
    /// </summary>
    Curve ReadCurve(JsonElement value)
    {
        if (value.ValueKind == JsonValueKind.String)
        {
            var path = file.AssetPath(value.GetString()!) ?? "";
            return Bundle.Find<CurveAsset>(path)?.Curve ?? throw file.Fault(value, $"there is no curve at '{value}'");
        }
        if (value.ValueKind == JsonValueKind.Number) return Curve.Constant(value.GetSingle());
        if (value.ValueKind == JsonValueKind.Object)
        {
            var wrappedCurve = ReadCurve(value.GetProperty("keys"));
            if (value.TryGetProperty("wrap", out var wrap))
            {
                var wrapMode = (WrapMode)ReadEnum(wrap, typeof(WrapMode));
                wrappedCurve.PreWrap = wrapMode;
                wrappedCurve.PostWrap = wrapMode;
            }
            return wrappedCurve;
        }
        var keys = value.EnumerateArray().Select(key => key.EnumerateArray().Select(number => number.GetSingle()).ToArray()).ToArray();
        if (Array.Exists(keys, key => key.Length is not (2 or 4))) throw new FormatException();
        var curve = Curve.Straight([.. keys.Select(key => (key[0], key[1]))]);
        // All keys are in the curve now, with the slopes of straight lines. A key that has slopes of its own replaces the one at its time.
        foreach (var key in keys)
            if (key is [var time, var level, var slopeBefore, var slopeAfter]) curve.Add(new(time, level, slopeBefore, slopeAfter));
        return curve;
    }

    /// <summary>
    /// Reads a gradient, which is written as ["#RRGGBBAA", ...] for colours at even distances, as [[time, "#RRGGBBAA"], ...], or as an
    /// object with the fields of <see cref="Gradient"/>.
    /// </summary>
    Gradient ReadGradient(JsonElement value)
    {
        if (value.ValueKind == JsonValueKind.Object) return (Gradient)ReadRecord(value, typeof(Gradient));
        var gradient = new Gradient();
        var keys = value.EnumerateArray().ToArray();
        for (var i = 0; i < keys.Length; i++)
        {
            var key = keys[i];
            var hasTime = key.ValueKind == JsonValueKind.Array && key.GetArrayLength() == 2;
            var evenTime = keys.Length < 2 ? 0f : i / (keys.Length - 1f);
            var time = hasTime ? key[0].GetSingle() : evenTime;
            var color = (Color)Read(hasTime ? key[1] : key, typeof(Color))!;
            gradient.Colors.Add(new(color, time));
            gradient.Alphas.Add(new(color.A, time));
        }
        return gradient;
    }
}
