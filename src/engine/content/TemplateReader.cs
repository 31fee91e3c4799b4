using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// Makes the objects of a template or scene from JSON. Keys with a small first letter are settings of the object itself: active, layer,
/// tag, position, rotation, scale, children, template. Every other key is the type of a component, with the fields of this component
/// inside.
/// </summary>
sealed class TemplateReader(AssetFile file)
{
    /// <summary>The components that have been made, with the JSON of their fields, which are set at the end.</summary>
    readonly List<(Component Component, JsonElement Fields)> componentsToFill = [];

    /// <summary>
    /// The objects that this file itself describes, unlike those that are copied from an included template. A second description of an own
    /// object makes another object with the same name, while the description of an included object changes it.
    /// </summary>
    readonly HashSet<GameObject> ownObjects = [];

    /// <summary>
    /// The included templates by their path. PERF: A large file can include the same template thousands of times, so each is searched only
    /// once.
    /// </summary>
    readonly Dictionary<string, GameObject> includedTemplates = [];

    /// <summary>Makes the object of a template file.</summary>
    public GameObject ReadTemplate(JsonElement root)
    {
        var result = ReadObject(root, file.Name, parent: null);
        SetFields([result]);
        return result;
    }

    /// <summary>Makes the objects of a scene file.</summary>
    public List<GameObject> ReadScene(JsonElement root)
    {
        var roots = new List<GameObject>();
        foreach (var (name, value) in Members(root))
        {
            if (name != "objects") throw file.Fault(value, $"a scene can only contain \"objects\", not \"{name}\"");
            foreach (var (objectName, settings) in Children(value)) roots.Add(ReadObject(settings, objectName, parent: null));
        }
        SetFields(roots);
        return roots;
    }

    /// <summary>Makes an object from its JSON, or changes the object with this name if it came from an included template.</summary>
    /// <param name="isNew">
    /// True if no included template can contain an object with this name, so that the search for it can be skipped.
    /// </param>
    GameObject ReadObject(JsonElement settings, string name, GameObject? parent, bool isNew = false)
    {
        var includedObject = isNew ? null : FindIncluded(name, parent);
        var target = includedObject ?? Create(settings, name, parent);
        foreach (var (key, value) in Members(settings))
        {
            switch (key)
            {
                case "template": break; // Create has read this setting already.
                case "name": target.Name = Read<string>(value)!; break;
                case "active": target.SetActive(Read<bool>(value)); break;
                case "tag": target.Tag = Read<string>(value)!; break;
                case "layer": target.Layer = ReadLayer(value); break;
                case "position": target.Transform.LocalPosition = Read<Vector3>(value); break;
                case "rotation": target.Transform.LocalRotation = Read<Quaternion>(value); break;
                case "scale": target.Transform.LocalScale = Read<Vector3>(value); break;
                case "children":
                    var hasNoChildren = target.Transform.ChildCount == 0;
                    foreach (var (childName, childSettings) in Children(value))
                        ReadObject(childSettings, childName, target, isNew: hasNoChildren && !childName.Contains('/'));
                    break;
                default:
                    AddComponents(target, key, value);
                    break;
            }
        }
        return target;
    }

    /// <summary>Returns the object with this name or path below the parent if it came from an included template, otherwise null.</summary>
    GameObject? FindIncluded(string name, GameObject? parent)
    {
        var found = parent?.Transform.Find(name);
        return found is not null && !ownObjects.Contains(found.Object) ? found.Object : null;
    }

    /// <summary>
    /// Makes an object below its parent: a copy of the included template if the settings name one, or else an empty object.
    /// </summary>
    GameObject Create(JsonElement settings, string name, GameObject? parent)
    {
        // A path leads to an object of an included template, to change it. ReadObject has searched for that object and not found it.
        if (name.Contains('/')) throw file.Fault(settings, $"no included template contains an object '{name}' to change");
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
        // FindIncluded skips own objects, so another description with the same name creates a second object instead of changing this one.
        ownObjects.Add(result);
        if (parent != null) result.Transform.SetParent(parent.Transform, keepWorld: false);
        return result;
    }

    /// <summary>Returns the template at a path. Throws if there is none.</summary>
    GameObject FindTemplate(JsonElement path)
    {
        var text = Read<string>(path) ?? "";
        if (includedTemplates.TryGetValue(text, out var known)) return known;
        var found = file.AssetPath(text) is { } fullPath ? Bundle.Find<GameObject>(fullPath) : null;
        if (found is null) throw file.Fault(path, $"there is no template at '{path}'");
        includedTemplates[text] = found;
        return found;
    }

    /// <summary>
    /// Adds a component, or several of the same type if the JSON value is a list. Components that came from an included template are
    /// changed instead.
    /// </summary>
    void AddComponents(GameObject target, string typeName, JsonElement value)
    {
        Type type;
        try { type = TypeNames.Find(typeName, typeof(Component)); }
        catch (InvalidDataException exception) { throw file.Fault(value, exception.Message); }

        var existing = target.Components.ToArray().Where(component => component.GetType() == type).ToArray();
        var index = 0;
        if (value.ValueKind == JsonValueKind.Array)
        {
            foreach (var fields in value.EnumerateArray()) AddOrChange(fields);
        }
        else
        {
            AddOrChange(value);
        }

        void AddOrChange(JsonElement fields)
        {
            var component = index < existing.Length ? existing[index] : target.Add(type);
            index++;
            // Templates are made to be copied, so begin to compile the copying of this component type in the background.
            component.type.PrepareCopies();
            componentsToFill.Add((component, fields));
        }
    }

    /// <summary>
    /// Sets the fields of all components. This happens after all objects have been made, because a field can refer to any of them.
    /// </summary>
    void SetFields(List<GameObject> roots)
    {
        foreach (var (component, fields) in componentsToFill)
        {
            var values = new ValueReader(file, new(roots, component.Object));
            // Some components are stored in another form than they are used in, for example a dictionary as a list of keys and a list of
            // values. BeforeCopy writes the current content into the stored members, so that those which the file leaves out keep it.
            // AfterCopy updates the content from the stored members.
            (component as ISerialised)?.BeforeCopy();
            foreach (var (name, value) in Members(fields))
            {
                if (name == "enabled") component.Enabled = Read<bool>(value);
                else values.ReadMember(component, name, value);
            }
            (component as ISerialised)?.AfterCopy();
        }
    }

    /// <summary>Returns the number of a layer, which is written as this number or as its name.</summary>
    int ReadLayer(JsonElement value)
    {
        var layer = value.ValueKind == JsonValueKind.Number ? Read<int>(value) : Layers.IndexOf(Read<string>(value)!);
        return layer is >= 0 and < 32 ? layer : throw file.Fault(value, $"there is no layer '{value}'");
    }

    T? Read<T>(JsonElement value) => file.Read<T>(value);

    /// <summary>
    /// Returns the names and settings of child objects. They are written as {"Name": {...}, ...}. If several children have the same name,
    /// they are written as [{"name": "Name", ...}, ...] instead.
    /// </summary>
    IEnumerable<(string Name, JsonElement Settings)> Children(JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Array) return Members(value);
        return value.EnumerateArray().Select(child => (child.TryGetProperty("name", out var name) ? Read<string>(name)! : "", child));
    }

    /// <summary>Returns the members of a JSON object. Throws if the value is not an object.</summary>
    IEnumerable<(string Name, JsonElement Value)> Members(JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Object) throw file.Fault(value, $"'{value}' was found instead of an object in braces");
        return value.EnumerateObject().Select(member => (member.Name, member.Value));
    }
}
