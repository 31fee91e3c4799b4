namespace Trelm.Map;

/// <summary>The tags that map makers have added to a node.</summary>
public sealed class TagComponent : MapNodeComponent
{
    readonly List<TagInstance> tagInstances = [];

    public TagComponent() => type = ComponentType.Tag;

    public override bool isValid => tagInstances.Count > 0;

    public List<TagInstance> GetData() => tagInstances;

    public void AddTag(Tag tag) => AddTag(tag.id);
    public void AddTag(int tagID) => AddTag(new TagInstance(tagID));

    /// <summary>Adds a tag, unless the node already has it.</summary>
    public void AddTag(TagInstance inst)
    {
        if (!tagInstances.Exists(other => other.tagID == inst.tagID)) tagInstances.Add(inst);
    }

    public void RemoveTag(Tag tag) => RemoveTag(tag.id);
    public void RemoveTag(int tagID) => tagInstances.RemoveAll(inst => inst.tagID == tagID);
    public void ClearTag() => tagInstances.Clear();

    public override void Copy(IContainee reference)
    {
        if (reference is TagComponent other) tagInstances.AddRange(other.tagInstances.Select(static inst => new TagInstance(inst)));
    }

    public override void Save(BinaryWriter bw, int version)
    {
        base.Save(bw, version);
        // Before version 2, the number of tags took four bytes.
        if (version >= 2) bw.WriteCount8(tagInstances.Count, "tags on a node");
        else bw.Write(tagInstances.Count);
        foreach (var inst in tagInstances) inst.Save(bw, version);
    }

    /// <summary>Reads the tags of a node. The type of the component was already read.</summary>
    public override void Load(BinaryReader br, int version)
    {
        // Before version 2, the number of tags took four bytes.
        var count = version >= 2 ? br.ReadByte() : br.ReadInt32();
        for (var i = 0; i < count; i++)
        {
            // Load() replaces the id.
            var inst = new TagInstance(-1);
            inst.Load(br, version);
            tagInstances.Add(inst);
        }
    }
}
