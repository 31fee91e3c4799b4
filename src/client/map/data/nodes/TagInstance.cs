using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A tag on a node, with the values that its properties have there.</summary>
public sealed class TagInstance(int id)
{
    public int tagID = id;

    /// <summary>Values by the name of the property, in the order in which they were added.</summary>
    public readonly SerializableDictionary<string, string> properties = [];

    public TagInstance(TagInstance instance) : this(instance.tagID)
    {
        foreach (var (name, value) in instance.properties) properties.Add(name, value);
    }

    /// <summary>Reads the id of the tag and the values of its properties. If a property occurs twice, the first value counts.</summary>
    public void Load(BinaryReader br, int version)
    {
        tagID = br.ReadInt32();
        var count = br.ReadInt32();
        properties.Clear();
        for (var i = 0; i < count; i++)
        {
            var name = br.ReadString();
            var value = br.ReadString();
            if (!properties.TryAdd(name, value)) DebugUtil.LogE($"Type property {name} duplicated!!!!");
        }
    }

    /// <summary>Writes the id of the tag and the values of its properties.</summary>
    public void Save(BinaryWriter bw, int version)
    {
        bw.Write(tagID);
        bw.Write(properties.Count);
        foreach (var (name, value) in properties)
        {
            bw.Write(name);
            bw.Write(value);
        }
    }

    /// <summary>Returns the values as a line of a CSV table, whose columns are the properties of the tag's type.</summary>
    public string ToCSV(TypeProperties tagType) =>
        string.Join(',', tagType.propertyNames.Select(name => properties.GetValueOrDefault(name)));

    public bool IsTypeOf(string type, TagInfo tagInfo) => tagInfo.GetTag(tagID)?.type == type;
}
