namespace Trelm.Foundation;

public sealed partial class PerformanceTracker
{
    readonly List<TrackerTag?> m_tags = new(8);

    /// <summary>The record that counts a name now.</summary>
    readonly Dictionary<string, TrackerTag> m_currTags = [];

    readonly List<TrackerTag> m_reportTags = new(8);
    readonly List<int> m_removedTags = new(4);
    readonly HashSet<int> m_cachedTags = [];

    /// <summary>Notes what runs, for the next reports.</summary>
    /// <param name="autoRemoveOnNextFrame">For what is over at once.</param>
    public void AddTag(string tag, bool autoRemoveOnNextFrame)
    {
        if (!m_inited) return;
        if (m_currTags.TryGetValue(tag, out var current))
        {
            current.count++;
            return;
        }
        current = Record(tag, add: true);
        current.removeOnNextFrame = autoRemoveOnNextFrame;
        current.count = 1;
        m_currTags.Add(tag, current);
    }

    /// <summary>Notes the end of what ran; the next report still names it.</summary>
    public void RemoveTag(string tag)
    {
        if (m_inited) Record(tag, add: false);
    }

    TrackerTag Record(string name, bool add)
    {
        var tag = TrackerTagPool.Instance.Get();
        tag.name = name;
        tag.hash = name.GetHashCode();
        tag.frameIdx = Clock.Frame;
        tag.add = add;
        tag.removeOnNextFrame = false;
        tag.count = 0;
        m_tags.Add(tag);
        return tag;
    }

    void ForgetTags()
    {
        foreach (var tag in m_tags) TrackerTagPool.Instance.Release(tag!);
        m_tags.Clear();
        m_currTags.Clear();
    }

    void UpdateAutoRemoveTag(int frame)
    {
        for (int i = 0, end = m_tags.Count; i < end; i++)
        {
            if (m_tags[i] is not { removeOnNextFrame: true } tag || tag.frameIdx >= frame) continue;
            tag.removeOnNextFrame = false;
            RemoveTag(tag.name);
        }
    }

    /// <summary>Lists the tags up to a frame, each name once, and lets go of those that have ended.</summary>
    List<TrackerTag> GetReportTags(int frame)
    {
        m_reportTags.Clear();
        m_removedTags.Clear();
        m_cachedTags.Clear();
        for (var i = 0; i < m_tags.Count && m_tags[i]!.frameIdx <= frame; i++)
        {
            var tag = m_tags[i]!;
            if (!tag.add)
            {
                m_removedTags.Add(i);
                continue;
            }
            if (!m_cachedTags.Add(tag.hash)) continue;
            m_reportTags.Add(tag);
            // from now on the name is counted anew
            m_currTags.Remove(tag.name);
        }
        foreach (var position in m_removedTags) Purge(position);
        if (m_removedTags.Count > 0) m_tags.RemoveAll(static tag => tag is null);
        return m_reportTags;
    }

    /// <summary>Gives back a removal record and all of its name before it.</summary>
    void Purge(int position)
    {
        if (m_tags[position] is not { } removal) return;
        var hash = removal.hash;
        for (var i = 0; i <= position; i++)
        {
            if (m_tags[i] is not { } tag || tag.hash != hash) continue;
            if (m_currTags.TryGetValue(tag.name, out var current) && current == tag) m_currTags.Remove(tag.name);
            TrackerTagPool.Instance.Release(tag);
            m_tags[i] = null;
        }
    }

    /// <summary>Something that ran, or the end of it.</summary>
    public sealed class TrackerTag : IReset
    {
        public string name = "";

        /// <summary>Tells names apart.</summary>
        public int hash;

        public int frameIdx;
        public bool removeOnNextFrame;

        /// <summary>False for a removal.</summary>
        public bool add;

        /// <summary>How often it was added.</summary>
        public int count;

        /// <summary>Keeps all: a report is still read after its records went back.</summary>
        public void Reset() { }
    }

    public sealed class TrackerTagPool : ObjectPoolT<TrackerTag, TrackerTagPool>;
}
