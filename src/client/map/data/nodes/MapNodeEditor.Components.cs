namespace Trelm.Map;

// Access to the decorations and tags of a node, which are kept in components.
public partial struct MapNodeEditor
{
    /// <summary>Adds a decoration to the node.</summary>
    /// <param name="angle">Rotation in steps of 60 degrees.</param>
    /// <param name="allowDuplicated">False to add nothing if the node has the same decoration already.</param>
    public void AddForeground(int fid, int angle, bool allowDuplicated) =>
        GetNodeComponent<ForegroundComponent>(create: true)!.AddForeground(fid, angle, allowDuplicated);

    /// <summary>
    /// Returns the id (x) and the rotation in steps of 60 degrees (y) of each decoration, in the order in which they were added. Returns
    /// null if there never was one.
    /// </summary>
    public readonly List<Int2>? GetForegrounds() => m_components?.Get<ForegroundComponent>(create: false)?.foregrounds;

    public readonly void RemoveForeground(int foregroundId) =>
        m_components?.Get<ForegroundComponent>(create: false)?.RemoveForeground(foregroundId);

    public readonly void RemoveForegroundByIndex(int idx) =>
        m_components?.Get<ForegroundComponent>(create: false)?.RemoveForegroundByIndex(idx);

    public readonly void RemoveAllForegrounds() => ClearForeground();
    public readonly void ClearForeground() => m_components?.Get<ForegroundComponent>(create: false)?.ClearForeground();

    public readonly List<TagInstance>? GetTags() => m_components?.Get<TagComponent>(create: false)?.GetData();

    public void AddTag(Tag tag) => GetNodeComponent<TagComponent>(create: true)!.AddTag(tag);
    public void AddTag(int tagID) => GetNodeComponent<TagComponent>(create: true)!.AddTag(tagID);
    public void AddTag(TagInstance instance) => GetNodeComponent<TagComponent>(create: true)!.AddTag(instance);
    public readonly void RemoveTag(Tag tag) => RemoveTag(tag.id);
    public readonly void RemoveTag(int tagID) => m_components?.Get<TagComponent>(create: false)?.RemoveTag(tagID);
    public readonly void ClearTag() => m_components?.Get<TagComponent>(create: false)?.ClearTag();
}
