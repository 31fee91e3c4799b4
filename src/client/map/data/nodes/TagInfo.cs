using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>All tags that nodes can have, and the properties for each type of tag.</summary>
public sealed class TagInfo
{
    public List<TypeProperties> typeProperties = [];
    public List<Tag> tags = [];

    public Tag? GetTag(int id) => tags.Find(tag => tag.id == id);
    public TypeProperties? GetTypeProperties(string type) => typeProperties.Find(properties => properties.type == type);
}
