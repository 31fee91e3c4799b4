using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// Makes object trees from text. An object's own settings begin with a small letter (active, layer, tag, position, rotation, scale, children, template);
/// every other key is a component by its type's name, with its fields inside.
/// </summary>
sealed class TemplateReader(AssetFile file)
{
    readonly List<(Component Component, JsonElement Fields)> unfilled = [];

    /// <summary>Everything that did not come with an included template: only what did is changed by a second mention.</summary>
    readonly HashSet<GameObject> own = [];

    /// <summary>The included templates: a large file names a few of them thousands of times.</summary>
    readonly Dictionary<string, GameObject> included = [];

    public GameObject ReadTemplate(JsonElement root)
    {
        var result = ReadObject(root, file.Name, parent: null);
        Fill([result]);
        return result;
    }

    public List<GameObject> ReadScene(JsonElement root)
    {
        var roots = new List<GameObject>();
        foreach (var (name, value) in Members(root))
        {
            if (name != "objects") throw file.Fault(value, $"a scene has \"objects\", not \"{name}\"");
            foreach (var (child, settings) in Children(value)) roots.Add(ReadObject(settings, child, parent: null));
        }
        Fill(roots);
        return roots;
    }

    /// <param name="isNew">Nothing of that name came with a template that the parent includes, so there is none to look for.</param>
    GameObject ReadObject(JsonElement settings, string name, GameObject? parent, bool isNew = false)
    {
        var target = !isNew && parent?.Transform.Find(name) is { } known && !own.Contains(known.Object) ? known.Object : Create(settings, name, parent);
        foreach (var (key, value) in Members(settings))
        {
            switch (key)
            {
                case "template": break;
                case "name": target.Name = Read<string>(value)!; break;
                case "active": target.SetActive(Read<bool>(value)); break;
                case "tag": target.Tag = Read<string>(value)!; break;
                case "layer": target.Layer = ReadLayer(value); break;
                case "position": target.Transform.LocalPosition = Read<Vector3>(value); break;
                case "rotation": target.Transform.LocalRotation = Read<Quaternion>(value); break;
                case "scale": target.Transform.LocalScale = Read<Vector3>(value); break;
                case "children":
                    var isEmpty = target.Transform.ChildCount == 0;
                    foreach (var (child, below) in Children(value)) ReadObject(below, child, target, isEmpty && !child.Contains('/'));
                    break;
                default:
                    AddComponents(target, key, value);
                    break;
            }
        }
        return target;
    }

    GameObject Create(JsonElement settings, string name, GameObject? parent)
    {
        if (name.Contains('/')) throw file.Fault(settings, $"there is no object '{name}' to change");
        GameObject result;
        if (settings.ValueKind == JsonValueKind.Object && settings.TryGetProperty("template", out var path))
        {
            result = ObjectCopier.CopyTree(FindTemplate(path));
        }
        else
        {
            result = GameObject.Template(name);
            if (parent != null) result.Layer = parent.Layer;
        }
        result.Name = name;
        own.Add(result);
        if (parent != null) result.Transform.SetParent(parent.Transform, keepWorld: false);
        return result;
    }

    GameObject FindTemplate(JsonElement path)
    {
        var text = Read<string>(path) ?? "";
        if (included.TryGetValue(text, out var known)) return known;
        var found = file.AssetPath(text) is { } full ? Bundle.Find<GameObject>(full) : null;
        return included[text] = found ?? throw file.Fault(path, $"there is no template at '{path}'");
    }

    /// <summary>One component, or several of the same type in a list. What an included template has already is changed.</summary>
    void AddComponents(GameObject target, string typeName, JsonElement value)
    {
        Type type;
        try { type = TypeNames.Find(typeName, typeof(Component)); }
        catch (InvalidDataException exception) { throw file.Fault(value, exception.Message); }

        var present = target.Components.ToArray().Where(component => component.GetType() == type).ToArray();
        var index = 0;
        if (value.ValueKind == JsonValueKind.Array) foreach (var fields in value.EnumerateArray()) Add(fields);
        else Add(value);

        void Add(JsonElement fields)
        {
            var component = index < present.Length ? present[index] : target.Add(type);
            index++;
            component.type.PrepareCopies();
            unfilled.Add((component, fields));
        }
    }

    /// <summary>Fields come last: they may name any object of the file.</summary>
    void Fill(List<GameObject> roots)
    {
        foreach (var (component, fields) in unfilled)
        {
            var values = new ValueReader(file, new(roots, component.Object));
            (component as ISerialised)?.BeforeCopy();
            foreach (var (name, value) in Members(fields))
            {
                if (name == "enabled") component.Enabled = Read<bool>(value);
                else values.ReadMember(component, name, value);
            }
            (component as ISerialised)?.AfterCopy();
        }
    }

    int ReadLayer(JsonElement value)
    {
        var layer = value.ValueKind == JsonValueKind.Number ? Read<int>(value) : Layers.IndexOf(Read<string>(value)!);
        return layer is >= 0 and < 32 ? layer : throw file.Fault(value, $"there is no layer '{value}'");
    }

    T? Read<T>(JsonElement value) => file.Read<T>(value);

    /// <summary>{"Name": {...}, ...}, or [{"name": "Name", ...}, ...] where names repeat.</summary>
    IEnumerable<(string Name, JsonElement Settings)> Children(JsonElement value) =>
        value.ValueKind != JsonValueKind.Array ? Members(value)
        : value.EnumerateArray().Select(child => (child.TryGetProperty("name", out var name) ? Read<string>(name)! : "", child));

    IEnumerable<(string Name, JsonElement Value)> Members(JsonElement value) =>
        value.ValueKind == JsonValueKind.Object ? value.EnumerateObject().Select(member => (member.Name, member.Value))
        : throw file.Fault(value, $"here stands '{value}' and not an object in braces");
}
